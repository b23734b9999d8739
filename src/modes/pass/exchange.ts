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
export type Ware = keyof typeof zhanlingDuihuanConfig;
export const BOXES = ['zhuque', 'xuanwu', 'qinglong', 'baihu'] as const;
export const ITEMS = [ITEM.hammer, ITEM.silverDew, ITEM.goldDew] as const;

export const isBox = (ware: Ware): boolean => zhanlingDuihuanConfig[ware].gifts.length > 1;
export const boughtOf = (ware: Ware): number => season().duihuan[ware] ?? 0;
export const leftOf = (ware: Ware): number => Math.max(0, zhanlingDuihuanConfig[ware].limite - boughtOf(ware));
export const priceOf = (ware: Ware, count: number): Cost & { num: number } => ({
  kind: 'item',
  id: ITEM.passCoin,
  num: zhanlingDuihuanConfig[ware].need * count,
});

/** Returns how many of the next `count` boxes are guaranteed to contain the top prize. */
const sureAmong = (bought: number, count: number): number =>
  Math.floor((bought + count) / SURE_AFTER) - Math.floor(bought / SURE_AFTER);

/** Returns the seconds that a purchase adds to the online-time achievement. */
const timeFor = (count: number): number => (count > 20 ? 200 : count > 10 ? 120 : count > 2 ? 100 : 60);

/** Buys `count` wares and grants their contents. Returns undefined if the limit is reached or coins are missing. */
export function exchange(ware: Ware, count: number): ItemGain[] | undefined {
  if (count < 1 || count > leftOf(ware) || !spend(priceOf(ware, count))) return undefined;
  const { gifts } = zhanlingDuihuanConfig[ware];
  const bought = boughtOf(ware);
  const sure = sureAmong(bought, count);
  const drawn = Array.from({ length: count }, (_, at) => gifts[at < sure || !isBox(ware) ? 0 : pick(BOX_ODDS)]);
  season().duihuan[ware] = bought + count;
  PlayerInfo.userData.achievement.onLine += timeFor(count);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return grant(mergeGains(drawn));
}

const told = ({ id, num }: ItemGain): string => `${itemConfig[id].name}*${num}`;

/** Returns the text about the guaranteed top prize of a box. */
export const promiseOf = (ware: Ware): string =>
  `${ware === 'zhuque' ? '每' : ''}满${SURE_AFTER}次必得${told(zhanlingDuihuanConfig[ware].gifts[0])}`;

/** Returns the description of a ware; for boxes, with the odds of each prize. */
export function contentsOf(ware: Ware): string {
  const { name, gifts } = zhanlingDuihuanConfig[ware];
  if (!isBox(ware)) return `兑换可获得${name}*${gifts[0].num}`;
  const chances = gifts.map((pack, at) => `${percent(BOX_ODDS[at])}${told(pack)}`);
  // Three prizes per line, so that no entry is split between two lines.
  const lines = [chances.slice(0, 3), chances.slice(3)].map((line) => line.join('、'));
  return `打开可随机获得以下奖励之一：\n${lines.join('、\n')}。`;
}
