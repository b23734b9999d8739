import type { GiftRecord } from '../core/gains.ts';

const item = (id: number, num: number): GiftRecord => ({ type: 7, gift: { id, num } });
/** In gold units of the stage. */
const gold = (num: number): GiftRecord => ({ type: 0, num });

/** What signing in pays: the first week once, then the month again and again. */
export const signInGifts = {
  week: [
    gold(100),
    { type: 1, num: 500 },
    item(1028, 1),
    { type: 2, num: 2700 },
    item(1025, 10),
    { type: 6, gift: { num: 1 } },
    item(1021, 10),
  ],
  month: [
    gold(100),
    item(1011, 3),
    item(1002, 5),
    item(1012, 3),
    item(1010, 50),
    item(1009, 3),
    item(1025, 5),
    item(1015, 1),
    { type: 1, num: 300 },
    item(1011, 5),
    item(1002, 8),
    item(1012, 3),
    item(1010, 60),
    item(1009, 1),
    item(1025, 10),
    item(1028, 3),
    gold(150),
    item(1011, 5),
    item(1002, 10),
    item(1012, 3),
    item(1010, 70),
    item(1009, 1),
    item(1008, 10),
    item(1015, 1),
    gold(200),
    item(1002, 15),
    item(1012, 5),
    item(1010, 80),
    item(1025, 20),
    item(1015, 1),
  ],
} satisfies Record<string, readonly GiftRecord[]>;
