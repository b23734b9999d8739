import type { Gain } from '../core/gains.ts';
import { diamonds, gems, gold, item, towers } from './gains.ts';
import { ITEM } from './itemIds.ts';

/** Rewards for signing in. `week` is for the first seven days; after that `month` repeats. */
export const signInGifts = {
  week: [
    gold(100),
    diamonds(500),
    item(ITEM.scroll, 1),
    gems(2700),
    item(ITEM.matchFragment, 10),
    towers(1),
    item(ITEM.luckyTicket, 10),
  ],
  month: [
    gold(100),
    item(ITEM.bread, 3),
    item(ITEM.hammer, 5),
    item(ITEM.fineBread, 3),
    item(ITEM.fragment, 50),
    item(ITEM.goldenPill, 3),
    item(ITEM.matchFragment, 5),
    item(ITEM.heart, 1),
    diamonds(300),
    item(ITEM.bread, 5),
    item(ITEM.hammer, 8),
    item(ITEM.fineBread, 3),
    item(ITEM.fragment, 60),
    item(ITEM.goldenPill, 1),
    item(ITEM.matchFragment, 10),
    item(ITEM.scroll, 3),
    gold(150),
    item(ITEM.bread, 5),
    item(ITEM.hammer, 10),
    item(ITEM.fineBread, 3),
    item(ITEM.fragment, 70),
    item(ITEM.goldenPill, 1),
    item(ITEM.cannonTicket, 10),
    item(ITEM.heart, 1),
    gold(200),
    item(ITEM.hammer, 15),
    item(ITEM.fineBread, 5),
    item(ITEM.fragment, 80),
    item(ITEM.matchFragment, 20),
    item(ITEM.heart, 1),
  ],
} satisfies Record<string, readonly Gain[]>;
