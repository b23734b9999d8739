import type { GiftPack, Goods } from '../contracts/store.ts';
import type { Gain } from '../core/gains.ts';
import { item } from './gains.ts';
import { ITEM } from './itemIds.ts';
import { itemConfig } from './items.ts';
import { monthCards } from './monthCards.ts';
import { ticketPacks } from './mysteryShop.ts';

/** What the player gets for a price. */
export interface Sold {
  gives: readonly Gain[];
  /** Text below the goods. */
  note?: string;
}

const bought = (name: string, ...gives: Gain[]): Sold => ({ gives, note: `${name}购买成功` });
const active = (name: string, ...gives: Gain[]): Sold => ({ gives, note: `${name}购买成功，已激活` });
const unnamed = (...gives: Gain[]): Sold => ({ gives });

const chest = bought('超值宝箱', item(ITEM.wishStone, 100), item(ITEM.hammer, 32));
const tickets = (num: number): Sold => bought('抽奖券', item(ITEM.luckyTicket, num));

/** What the store and the events sell for money, by price in yuan. */
export const goods: Readonly<
  Record<Exclude<Goods, 'diamonds' | GiftPack>, Readonly<Record<number, Sold>> & { other?: Sold }>
> = {
  passCard: { other: { gives: [item(ITEM.passCard)], note: '购买成功，可以去进阶战令了' } },
  monthCard: Object.fromEntries(monthCards.map(({ item: id, yuan }) => [yuan, active(itemConfig[id].name, item(id))])),
  mergePack: { 6: active('合成室礼包', item(ITEM.mergePack)) },
  wishChest: {
    68: chest,
    118: chest,
    198: chest,
    648: bought('至尊宝箱', item(ITEM.wishStone, 300), item(ITEM.hammer, 128), item(ITEM.gemShard, 200)),
  },
  points: Object.fromEntries(
    [45, 118, 198, 328, 348, 648].map((yuan) => [yuan, bought('活动积分', item(ITEM.points, yuan))]),
  ),
  tickets: {
    ...Object.fromEntries(ticketPacks.map(({ yuan, num }) => [yuan, tickets(num)])),
    328: tickets(75),
    other: tickets(10),
  },
  fragments: {
    30: unnamed(item(ITEM.matchFragment, 4)),
    118: unnamed(item(ITEM.matchFragment, 15)),
    648: unnamed(item(ITEM.matchFragment, 80)),
  },
  experience: {
    68: unnamed(item(ITEM.matchExperience, 600)),
    328: unnamed(item(ITEM.matchExperience, 3000)),
    other: unnamed(item(ITEM.matchExperience, 200)),
  },
  stones: { 648: unnamed(item(ITEM.exclusiveStone, 60)), other: unnamed(item(ITEM.exclusiveStone, 5)) },
};

/** Chests of the wish event. Each value chest has its own price. The VIP level plus 1 limits the supreme chests. */
export const valueChests: readonly { diamonds?: number; yuan?: number }[] = [
  { diamonds: 1688 },
  { diamonds: 9888 },
  { yuan: 68 },
  { yuan: 118 },
  { yuan: 198 },
];
export const SUPREME_CHEST = 648;

/** Layers of the exclusive-stone event. They are sold once each and in order: first for points, then for yuan. */
export const stoneLayers: readonly { points?: number; yuan?: number }[] = [
  { points: 38 },
  { points: 48 },
  { points: 58 },
  { yuan: 6 },
  { yuan: 30 },
  { yuan: 45 },
];

/** Daily limits for packs of fragments, by price, and the fields in which purchases are counted. */
export const dailyFragments = {
  30: { count: 'todyBuyExp30', most: 1 },
  118: { count: 'todyBuyExp118', most: 2 },
} as const;

/** Diamonds for each yuan, and the additional ones in larger packs. */
export const DIAMONDS_PER_YUAN = 10;
export const moreDiamonds: Readonly<Record<number, number>> = {
  12: 10,
  30: 18,
  45: 25,
  68: 35,
  118: 60,
  198: 120,
  328: 200,
  348: 210,
  648: 388,
};
