/** What may be drawn, by its number, with its weight. */
export type Weights = Readonly<Record<number, number>>;

/** Places of the mystery shop that are filled alike. No item comes twice. */
export interface MysteryDraw {
  places: number;
  items: Weights;
  /** So many at once; some items have amounts of their own. */
  amounts: Weights;
  /** The share of the price that is left to pay, in percent. */
  discount: readonly [least: number, most: number];
}

const evenly = (...numbers: readonly number[]): Weights => Object.fromEntries(numbers.map((number) => [number, 1]));

export const mysteryDraws: readonly MysteryDraw[] = [
  {
    places: 1,
    items: evenly(1007, 1008),
    amounts: evenly(10, 20, 30, 40, 50, 60, 70, 80, 90, 100),
    discount: [30, 80],
  },
  {
    places: 4,
    // Scrolls are what players come for.
    items: {
      1001: 7,
      1002: 7,
      1003: 7,
      1005: 7,
      1011: 7,
      1012: 7,
      1013: 7,
      1018: 7,
      1028: 40,
      1033: 7,
      1039: 7,
    },
    amounts: { ...evenly(2, 3, 4, 5, 6, 7, 8, 9, 10), 1: 3 },
    discount: [50, 90],
  },
  {
    places: 2,
    items: evenly(1004, 1006, 1009),
    amounts: { ...evenly(2, 3, 4, 5), 1: 4 },
    discount: [80, 100],
  },
];

export const mysteryAmounts: Readonly<Record<number, Weights>> = {
  1001: { 1: 1 },
  1028: evenly(1, 2, 3, 4, 5),
  1033: { 10: 33, 20: 34, 50: 33 },
  1039: evenly(1, 2, 3, 4, 5, 6, 7, 8, 9, 10),
};

/** Only some discounts, in place of those between two bounds. */
export const mysteryDiscounts: Readonly<Record<number, Weights>> = {
  1039: { 40: 3, 60: 3, 80: 4 },
};

/** Tickets for the wheel, for money. */
export const ticketPacks: readonly { yuan: number; num: number }[] = [
  { yuan: 68, num: 10 },
  { yuan: 118, num: 20 },
  { yuan: 198, num: 40 },
  { yuan: 348, num: 75 },
  { yuan: 648, num: 150 },
];

/** What the sets of pet equipment cost in points, from the first set on, and how good their pieces are. */
export const gearSetPrices: readonly number[] = [1000, 1000, 1000, 1000, 1000, 1000, 2500, 1500, 2000];
export const GEAR_SET_QUALITY = 0.9;

/** In ms. */
export const MYSTERY_LASTS = 3 * 3600 * 1000;
/** In diamonds: the first new list that a player asks for on a day, and how much more each further one costs. */
export const MYSTERY_REFRESH = { first: 100, more: 50 };
