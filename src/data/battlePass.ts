import { type ItemGain, item } from './gains.ts';

export const zhanlingQuest = {
  kill: { name: '击杀怪物', need: 100, picture: 'monster/00' },
  /** Minutes; the counter holds seconds. */
  online: { name: '在线', need: 10, picture: 'icon/clock' },
  stage: { name: '成功闯关', need: 10, picture: 'icon/map' },
  compose: { name: '合成炮台', need: 50, picture: 'icon/hammer' },
  rainbow: { name: '开启彩虹模式', need: 2, picture: 'icon/party' },
  lvUp: { name: '升级炮台', need: 50, picture: 'icon/research' },
} as const;

/** Experience for each time that a quest is done. */
export const QUEST_EXP = 200;

/** What the first levels give, item by item with its number: the basic reward, then one or two advanced ones. */
const FIRST_LEVELS: readonly (readonly number[])[] = [
  [1016, 20, 1009, 1, 1015, 1],
  [1016, 10, 1002, 1],
  [1016, 10, 1007, 2],
  [1007, 1, 1013, 1],
  [1016, 10, 1010, 30, 1016, 10],
  [2001, 1, 1011, 2],
  [1016, 10, 1004, 1],
  [1007, 1, 2002, 1],
  [1016, 10, 1011, 1],
  [1003, 1, 1016, 10, 2003, 1],
  [1011, 2, 1005, 1],
  [1016, 10, 1010, 20],
  [1005, 1, 1013, 1],
  [1002, 1, 1021, 2],
  [1016, 10, 1006, 1, 1016, 10],
  [1007, 1, 1009, 1],
  [1010, 10, 1021, 2],
  [1016, 10, 1011, 1],
  [1008, 1, 1005, 1],
  [1016, 10, 1016, 10, 1010, 50],
  [2003, 1, 1002, 1],
  [1011, 1, 2001, 1],
  [1009, 1, 1003, 2],
  [1005, 1, 1008, 5],
  [1016, 10, 1016, 10, 1006, 1],
  [2002, 1, 1009, 1],
  [1011, 1, 1004, 1],
  [1003, 1, 2003, 1],
  [1005, 1, 1010, 20],
  [1016, 10, 1016, 10, 1012, 1],
  [1002, 1, 1011, 2],
  [1003, 1, 2002, 1],
  [1005, 1, 1009, 1],
  [1008, 3, 1007, 3],
  [1016, 10, 1016, 10, 1010, 30],
  [1016, 10, 2001, 1],
  [1011, 2, 2003, 1],
  [1010, 30, 1005, 1],
  [1009, 1, 1002, 1],
  [1016, 10, 1016, 10, 1002, 1],
  [2001, 1, 1010, 20],
  [1012, 1, 2002, 1],
  [2002, 1, 1004, 2],
  [1007, 10, 1016, 10],
  [1016, 10, 1016, 10, 1010, 50],
  [2001, 1, 1002, 1],
  [1002, 1, 2003, 1],
  [2002, 1, 1012, 1],
  [1004, 1, 1009, 1],
  [1016, 10, 1016, 10, 1015, 2],
  [2001, 1, 1016, 5],
  [1010, 30, 1016, 5],
  [2003, 1, 1016, 5],
  [1012, 1, 1016, 5],
];

export const TOP_LEVEL = 300;
const COIN = 1016;

/** The rewards of a level, from 1 on. */
export function passRewards(level: number): { basic: ItemGain; advanced: readonly ItemGain[] } {
  const first = FIRST_LEVELS[level - 1];
  if (!first) {
    // Every other level gives more; the order turns round at level 200.
    const more = level % 2 === (level < 200 ? 1 : 0);
    return { basic: item(COIN, 5), advanced: [item(COIN, more ? 10 : 5)] };
  }
  const [id, num, ...rest] = first;
  const advanced: ItemGain[] = [];
  for (let at = 0; at < rest.length; at += 2) advanced.push(item(rest[at], rest[at + 1]));
  return { basic: item(id, num), advanced };
}

/** Chances of the things in a box; the first one is its top prize. */
export const BOX_ODDS = [0.01898, 0.30102, 0.3, 0.18, 0.1, 0.1] as const;
/** As often as this many boxes have been opened, the top prize is certain. */
export const SURE_AFTER = 50;

interface Exchange {
  name: string;
  /** In coins of the pass. */
  need: number;
  /** In a season. */
  limite: number;
  /** One of them, or the only one there is. */
  gifts: readonly ItemGain[];
}

const box = (name: string, limite: number, top: ItemGain, tickets: number): Exchange => ({
  name,
  need: 10,
  limite,
  gifts: [top, item(2001), item(tickets), item(COIN, 10), item(1003), item(1005)],
});

/** What the coins of the pass buy. */
export const zhanlingDuihuanConfig = {
  zhuque: box('朱雀礼包', 100, item(1015, 2), 1008),
  xuanwu: box('玄武礼包', 50, item(1002, 40), 1007),
  qinglong: box('青龙礼包', 50, item(1006, 10), 1007),
  baihu: box('白虎礼包', 50, item(1004, 20), 1008),
  1002: { name: '玄铁锤', need: 20, limite: 10, gifts: [item(1002)] },
  1003: { name: '银仙露', need: 20, limite: 10, gifts: [item(1003)] },
  1005: { name: '金仙露', need: 40, limite: 10, gifts: [item(1005)] },
} satisfies Record<string, Exchange>;
