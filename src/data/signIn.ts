import type { Gain } from '../core/gains.ts';
import { diamonds, gems, gold, item, towers } from './gains.ts';

/** What signing in pays: the first week once, then the month again and again. */
export const signInGifts = {
  week: [gold(100), diamonds(500), item(1028, 1), gems(2700), item(1025, 10), towers(1), item(1021, 10)],
  month: [
    gold(100),
    item(1011, 3),
    item(1002, 5),
    item(1012, 3),
    item(1010, 50),
    item(1009, 3),
    item(1025, 5),
    item(1015, 1),
    diamonds(300),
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
} satisfies Record<string, readonly Gain[]>;
