import type { GiftRecord } from '../core/gains.ts';
import { ITEM } from './itemIds.ts';

const item = (id: number, num: number): GiftRecord => ({ type: 7, gift: { id, num } });
/** In gold units of the stage. */
const gold = (num: number): GiftRecord => ({ type: 0, num });

/** What signing in pays: the first week once, then the month again and again. */
export const signInGifts = {
  week: [
    gold(100),
    { type: 1, num: 500 },
    item(ITEM.scroll, 1),
    { type: 2, num: 2700 },
    item(ITEM.matchFragment, 10),
    { type: 6, gift: { num: 1 } },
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
    { type: 1, num: 300 },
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
} satisfies Record<string, readonly GiftRecord[]>;
