import { ITEM } from './itemIds.ts';

/** Numbers to draw from, such as item ids or amounts, with their weights. */
export type Weights = Readonly<Record<number, number>>;

/** Rules for some of the places in the mystery shop. No item appears twice. */
export interface MysteryDraw {
  places: number;
  items: Weights;
  /** Number of pieces in an offer. `mysteryAmounts` overrides it for some items. */
  amounts: Weights;
  /** Range of the discounted price, in percent of the normal one. */
  discount: readonly [least: number, most: number];
}

const evenly = (...numbers: readonly number[]): Weights => Object.fromEntries(numbers.map((number) => [number, 1]));

export const mysteryDraws: readonly MysteryDraw[] = [
  {
    places: 1,
    items: evenly(ITEM.runeTicket, ITEM.cannonTicket),
    amounts: evenly(10, 20, 30, 40, 50, 60, 70, 80, 90, 100),
    discount: [30, 80],
  },
  {
    places: 4,
    // Scrolls are the main reason to visit the shop.
    items: {
      [ITEM.renameCard]: 7,
      [ITEM.hammer]: 7,
      [ITEM.silverDew]: 7,
      [ITEM.goldDew]: 7,
      [ITEM.bread]: 7,
      [ITEM.fineBread]: 7,
      [ITEM.doubleGold]: 7,
      [ITEM.washPill]: 7,
      [ITEM.scroll]: 40,
      [ITEM.gemShard]: 7,
      [ITEM.invitation]: 7,
    },
    amounts: { ...evenly(2, 3, 4, 5, 6, 7, 8, 9, 10), 1: 3 },
    discount: [50, 90],
  },
  {
    places: 2,
    items: evenly(ITEM.fineSilverDew, ITEM.fineGoldDew, ITEM.goldenPill),
    amounts: { ...evenly(2, 3, 4, 5), 1: 4 },
    discount: [80, 100],
  },
];

export const mysteryAmounts: Readonly<Record<number, Weights>> = {
  [ITEM.renameCard]: { 1: 1 },
  [ITEM.scroll]: evenly(1, 2, 3, 4, 5),
  [ITEM.gemShard]: { 10: 33, 20: 34, 50: 33 },
  [ITEM.invitation]: evenly(1, 2, 3, 4, 5, 6, 7, 8, 9, 10),
};

/** Fixed discounts for some items, instead of a range. */
export const mysteryDiscounts: Readonly<Record<number, Weights>> = {
  [ITEM.invitation]: { 40: 3, 60: 3, 80: 4 },
};

/** Tickets for the prize wheel, sold for money. */
export const ticketPacks: readonly { yuan: number; num: number }[] = [
  { yuan: 68, num: 10 },
  { yuan: 118, num: 20 },
  { yuan: 198, num: 40 },
  { yuan: 348, num: 75 },
  { yuan: 648, num: 150 },
];

/** Prices of the pet equipment sets in points, from set 1 on, and the rarity of their pieces. */
export const gearSetPrices: readonly number[] = [1000, 1000, 1000, 1000, 1000, 1000, 2500, 1500, 2000];
export const GEAR_SET_QUALITY = 0.9;

/** Time until the offers change, in ms. */
export const MYSTERY_LASTS = 3 * 3600 * 1000;
/** Price for new offers, in diamonds: the first time each day, and the increase with each further time. */
export const MYSTERY_REFRESH = { first: 100, more: 50 };
