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

export const isBox = (offer: Offer): boolean => zhanlingDuihuanConfig[offer].gifts.length > 1;
export const boughtCount = (offer: Offer): number => season().duihuan[offer] ?? 0;
export const remainingCount = (offer: Offer): number =>
  Math.max(0, zhanlingDuihuanConfig[offer].limite - boughtCount(offer));
export const priceOf = (offer: Offer, count: number): Cost & { num: number } => ({
  kind: 'item',
  id: ITEM.passCoin,
  num: zhanlingDuihuanConfig[offer].need * count,
});

/** Returns how many of the next `count` boxes contain the top prize for sure: every `SURE_AFTER`th box does. */
const guaranteedAmong = (bought: number, count: number): number =>
  Math.floor((bought + count) / SURE_AFTER) - Math.floor(bought / SURE_AFTER);

/** Returns the seconds that a purchase adds to the online-time achievement. */
function onlineSecondsFor(count: number): number {
  if (count > 20) return 200;
  if (count > 10) return 120;
  return count > 2 ? 100 : 60;
}

/**
 * Buys an offer `count` times and grants the contents. Returns undefined if the limit is reached or coins are missing.
 */
export function exchange(offer: Offer, count: number): ItemGain[] | undefined {
  if (count < 1 || count > remainingCount(offer) || !spend(priceOf(offer, count))) return undefined;
  const { gifts } = zhanlingDuihuanConfig[offer];
  const bought = boughtCount(offer);
  const topPrizes = isBox(offer) ? guaranteedAmong(bought, count) : count;
  const drawn = Array.from({ length: count }, (_, index) => gifts[index < topPrizes ? 0 : pick(BOX_ODDS)]);
  season().duihuan[offer] = bought + count;
  PlayerInfo.userData.achievement.onLine += onlineSecondsFor(count);
  PlayerInfo.saveUserData('userData');
  Main.netSaveData(true);
  return grant(mergeGains(drawn));
}

const amountText = ({ id, num }: ItemGain): string => `${itemConfig[id].name}*${num}`;

/** Returns the text about the guaranteed top prize of a box. */
export const guaranteeText = (offer: Offer): string =>
  `${offer === 'zhuque' ? '每' : ''}满${SURE_AFTER}次必得${amountText(zhanlingDuihuanConfig[offer].gifts[0])}`;

/** Returns the description of an offer. For boxes it contains the odds of each prize. */
export function descriptionOf(offer: Offer): string {
  const { name, gifts } = zhanlingDuihuanConfig[offer];
  if (!isBox(offer)) return `兑换可获得${name}*${gifts[0].num}`;
  const chances = gifts.map((pack, index) => `${percent(BOX_ODDS[index])}${amountText(pack)}`);
  // Three prizes per line, so that no entry is split between two lines.
  const lines = [chances.slice(0, 3), chances.slice(3)].map((line) => line.join('、'));
  return `打开可随机获得以下奖励之一：\n${lines.join('、\n')}。`;
}
