import { isStar, kindOf } from '../core/cannonKinds.ts';
import type { Gain } from '../core/gains.ts';
import type { EventGift } from '../data/events.ts';
import { gold, graded, item, towers } from '../data/gains.ts';
import { CRYSTALS, ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import { Main } from '../singletons.ts';

/** Smaller ids are cannons. */
const FIRST_ITEM = 300;
/** Items that have grades: crystals and the book of orbs. */
const GRADED: readonly number[] = [...CRYSTALS, ITEM.book];

/** Returns undefined for an unknown item or cannon. */
function gainOf({ giftId, giftCount, giftLevel }: EventGift): Gain | undefined {
  const [id, num, level] = [Number(giftId), Number(giftCount), Number(giftLevel ?? 0)];
  switch (giftId) {
    case 'diamond':
    case 'gem':
      return { kind: giftId, num };
    case 'money':
      return level === -1 ? gold(10 * num) : { kind: 'gold', num: { value: num, unit: level } };
    case 'suiPian':
      return item(ITEM.fragment, num);
    case 'talou':
      return towers(num);
  }
  if (id < FIRST_ITEM) {
    if (!Main.getAttrById(id)) return undefined;
    return { kind: 'cannon', id, num, ...(isStar(kindOf(id).lv) && { star: Math.max(1, level) }) };
  }
  if (!itemConfig[id]) return undefined;
  return GRADED.includes(id) ? graded(id, num, level) : item(id, num);
}

/** Converts the gifts of an event table. Gifts that the game doesn't know are left out. */
export const gainsOf = (gifts: readonly EventGift[]): Gain[] => gifts.flatMap((gift) => gainOf(gift) ?? []);
