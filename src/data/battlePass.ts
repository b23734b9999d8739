import { type ItemGain, item } from './gains.ts';
import { ITEM } from './itemIds.ts';

export const zhanlingQuest = {
  kill: { name: '击杀怪物', need: 100, picture: 'monster/00' },
  /** In minutes. The counter itself is in seconds. */
  online: { name: '在线', need: 10, picture: 'icon/clock' },
  stage: { name: '成功闯关', need: 10, picture: 'icon/map' },
  compose: { name: '合成炮台', need: 50, picture: 'icon/hammer' },
  rainbow: { name: '开启彩虹模式', need: 2, picture: 'icon/party' },
  lvUp: { name: '升级炮台', need: 50, picture: 'icon/research' },
} as const;

/** Experience for each completion of a quest. */
export const QUEST_EXP = 200;

/** Rewards of the first levels as pairs of item id and number: the basic reward, then one or two advanced ones. */
const FIRST_LEVELS: readonly (readonly number[])[] = [
  [ITEM.passCoin, 20, ITEM.goldenPill, 1, ITEM.heart, 1],
  [ITEM.passCoin, 10, ITEM.hammer, 1],
  [ITEM.passCoin, 10, ITEM.runeTicket, 2],
  [ITEM.runeTicket, 1, ITEM.doubleGold, 1],
  [ITEM.passCoin, 10, ITEM.fragment, 30, ITEM.passCoin, 10],
  [ITEM.goldChest, 1, ITEM.bread, 2],
  [ITEM.passCoin, 10, ITEM.fineSilverDew, 1],
  [ITEM.runeTicket, 1, ITEM.silverPassChest, 1],
  [ITEM.passCoin, 10, ITEM.bread, 1],
  [ITEM.silverDew, 1, ITEM.passCoin, 10, ITEM.goldPassChest, 1],
  [ITEM.bread, 2, ITEM.goldDew, 1],
  [ITEM.passCoin, 10, ITEM.fragment, 20],
  [ITEM.goldDew, 1, ITEM.doubleGold, 1],
  [ITEM.hammer, 1, ITEM.luckyTicket, 2],
  [ITEM.passCoin, 10, ITEM.fineGoldDew, 1, ITEM.passCoin, 10],
  [ITEM.runeTicket, 1, ITEM.goldenPill, 1],
  [ITEM.fragment, 10, ITEM.luckyTicket, 2],
  [ITEM.passCoin, 10, ITEM.bread, 1],
  [ITEM.cannonTicket, 1, ITEM.goldDew, 1],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.fragment, 50],
  [ITEM.goldPassChest, 1, ITEM.hammer, 1],
  [ITEM.bread, 1, ITEM.goldChest, 1],
  [ITEM.goldenPill, 1, ITEM.silverDew, 2],
  [ITEM.goldDew, 1, ITEM.cannonTicket, 5],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.fineGoldDew, 1],
  [ITEM.silverPassChest, 1, ITEM.goldenPill, 1],
  [ITEM.bread, 1, ITEM.fineSilverDew, 1],
  [ITEM.silverDew, 1, ITEM.goldPassChest, 1],
  [ITEM.goldDew, 1, ITEM.fragment, 20],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.fineBread, 1],
  [ITEM.hammer, 1, ITEM.bread, 2],
  [ITEM.silverDew, 1, ITEM.silverPassChest, 1],
  [ITEM.goldDew, 1, ITEM.goldenPill, 1],
  [ITEM.cannonTicket, 3, ITEM.runeTicket, 3],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.fragment, 30],
  [ITEM.passCoin, 10, ITEM.goldChest, 1],
  [ITEM.bread, 2, ITEM.goldPassChest, 1],
  [ITEM.fragment, 30, ITEM.goldDew, 1],
  [ITEM.goldenPill, 1, ITEM.hammer, 1],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.hammer, 1],
  [ITEM.goldChest, 1, ITEM.fragment, 20],
  [ITEM.fineBread, 1, ITEM.silverPassChest, 1],
  [ITEM.silverPassChest, 1, ITEM.fineSilverDew, 2],
  [ITEM.runeTicket, 10, ITEM.passCoin, 10],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.fragment, 50],
  [ITEM.goldChest, 1, ITEM.hammer, 1],
  [ITEM.hammer, 1, ITEM.goldPassChest, 1],
  [ITEM.silverPassChest, 1, ITEM.fineBread, 1],
  [ITEM.fineSilverDew, 1, ITEM.goldenPill, 1],
  [ITEM.passCoin, 10, ITEM.passCoin, 10, ITEM.heart, 2],
  [ITEM.goldChest, 1, ITEM.passCoin, 5],
  [ITEM.fragment, 30, ITEM.passCoin, 5],
  [ITEM.goldPassChest, 1, ITEM.passCoin, 5],
  [ITEM.fineBread, 1, ITEM.passCoin, 5],
];

export const TOP_LEVEL = 300;

/** Returns the rewards of a level, counted from 1. */
export function passRewards(level: number): { basic: ItemGain; advanced: readonly ItemGain[] } {
  const first = FIRST_LEVELS[level - 1];
  if (!first) {
    // Odd levels give more, from level 200 on even ones.
    const more = level % 2 === (level < 200 ? 1 : 0);
    return { basic: item(ITEM.passCoin, 5), advanced: [item(ITEM.passCoin, more ? 10 : 5)] };
  }
  const [id, num, ...rest] = first;
  const advanced: ItemGain[] = [];
  for (let at = 0; at < rest.length; at += 2) advanced.push(item(rest[at], rest[at + 1]));
  return { basic: item(id, num), advanced };
}

/** Probabilities of the prizes in a box. The first one is the top prize. */
export const BOX_ODDS = [0.01898, 0.30102, 0.3, 0.18, 0.1, 0.1] as const;
/** Number of opened boxes after which the top prize is guaranteed. */
export const SURE_AFTER = 50;

interface Exchange {
  name: string;
  /** Price in pass coins. */
  need: number;
  /** Limit for a season. */
  limite: number;
  /** The item that is sold, or the possible contents of a box. */
  gifts: readonly ItemGain[];
}

const box = (name: string, limite: number, top: ItemGain, tickets: number): Exchange => ({
  name,
  need: 10,
  limite,
  gifts: [top, item(ITEM.goldChest), item(tickets), item(ITEM.passCoin, 10), item(ITEM.silverDew), item(ITEM.goldDew)],
});

/** What players can buy with pass coins. */
export const zhanlingDuihuanConfig = {
  zhuque: box('朱雀礼包', 100, item(ITEM.heart, 2), ITEM.cannonTicket),
  xuanwu: box('玄武礼包', 50, item(ITEM.hammer, 40), ITEM.runeTicket),
  qinglong: box('青龙礼包', 50, item(ITEM.fineGoldDew, 10), ITEM.runeTicket),
  baihu: box('白虎礼包', 50, item(ITEM.fineSilverDew, 20), ITEM.cannonTicket),
  [ITEM.hammer]: { name: '玄铁锤', need: 20, limite: 10, gifts: [item(ITEM.hammer)] },
  [ITEM.silverDew]: { name: '银仙露', need: 20, limite: 10, gifts: [item(ITEM.silverDew)] },
  [ITEM.goldDew]: { name: '金仙露', need: 40, limite: 10, gifts: [item(ITEM.goldDew)] },
} satisfies Record<string, Exchange>;
