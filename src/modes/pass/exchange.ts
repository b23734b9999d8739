import { pick } from '../../core/chance.ts';
import { type Cost, spend } from '../../core/costs.ts';
import { grant, mergeGains } from '../../core/gains.ts';
import { percent } from '../../core/percent.ts';
import { BOX_ODDS, SURE_AFTER, zhanlingDuihuanConfig } from '../../data/battlePass.ts';
import type { ItemGain } from '../../data/gains.ts';
import { ITEM } from '../../data/itemIds.ts';
import { itemConfig } from '../../data/items.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { season } from './levels.ts';

/** Something that players buy with the coins of the battle pass: a box with a random prize, or an item. */
export type Offer = keyof typeof zhanlingDuihuanConfig;
export const BOX_OFFERS = ['zhuque', 'xuanwu', 'qinglong', 'baihu'] as const;
export const ITEM_OFFERS = [ITEM.hammer, ITEM.silverDew, ITEM.goldDew] as const;

export const isBox = (ware: Offer): boolean => zhanlingDuihuanConfig[ware].gifts.length > 1;
export const boughtCount = (ware: Offer): number => season().duihuan[ware] ?? 0;
export const remainingCount = (ware: Offer): number =>
  Math.max(0, zhanlingDuihuanConfig[ware].limite - boughtCount(ware));
export const priceOf = (ware: Offer, count: number): Cost & { num: number } => ({
  kind: 'item',
  id: ITEM.passCoin,
  num: zhanlingDuihuanConfig[ware].need * count,
});

/** Returns how many of the next `count` boxes are guaranteed to contain the top prize. */
const guaranteedAmong = (bought: number, count: number): number =>
  Math.floor((bought + count) / SURE_AFTER) - Math.floor(bought / SURE_AFTER);

/** Returns the seconds that a purchase adds to the online-time achievement. */
const onlineSecondsFor = (count: number): number => (count > 20 ? 200 : count > 10 ? 120 : count > 2 ? 100 : 60);

/** Buys `count` wares and grants their contents. Returns undefined if the limit is reached or coins are missing. */
export function exchange(ware: Offer, count: number): ItemGain[] | undefined {
  if (count < 1 || count > remainingCount(ware) || !spend(priceOf(ware, count))) return undefined;
  const { gifts } = zhanlingDuihuanConfig[ware];
  const bought = boughtCount(ware);
  const sure = guaranteedAmong(bought, count);
  const drawn = Array.from({ length: count }, (_, index) => gifts[index < sure || !isBox(ware) ? 0 : pick(BOX_ODDS)]);
  season().duihuan[ware] = bought + count;
  PlayerInfo.userData.achievement.onLine += onlineSecondsFor(count);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return grant(mergeGains(drawn));
}

const amountText = ({ id, num }: ItemGain): string => `${itemConfig[id].name}*${num}`;

/** Returns the text about the guaranteed top prize of a box. */
export const guaranteeText = (ware: Offer): string =>
  `${ware === 'zhuque' ? '每' : ''}满${SURE_AFTER}次必得${amountText(zhanlingDuihuanConfig[ware].gifts[0])}`;

/** Returns the description of a ware; for boxes, with the odds of each prize. */
export function descriptionOf(ware: Offer): string {
  const { name, gifts } = zhanlingDuihuanConfig[ware];
  if (!isBox(ware)) return `兑换可获得${name}*${gifts[0].num}`;
  const chances = gifts.map((pack, index) => `${percent(BOX_ODDS[index])}${amountText(pack)}`);
  // Three prizes per line, so that no entry is split between two lines.
  const lines = [chances.slice(0, 3), chances.slice(3)].map((line) => line.join('、'));
  return `打开可随机获得以下奖励之一：\n${lines.join('、\n')}。`;
}
