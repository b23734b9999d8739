import type { Gain } from '../core/gains.ts';
import type { EventGift } from '../data/events.ts';
import { gold, item } from '../data/gains.ts';
import { itemConfig } from '../data/items.ts';
import { Main } from '../singletons.ts';

/** Crystals and the book of orbs come in grades. */
const GRADED: readonly number[] = [4101, 4102, 4103, 4104, 4201];
const FRAGMENTS = 1010;
/** From this level on cannons have stars. */
const FIRST_STAR = 13;

function read({ giftId, giftCount, giftLevel }: EventGift): Gain | undefined {
  const [id, num, level] = [Number(giftId), Number(giftCount), Number(giftLevel ?? 0)];
  switch (giftId) {
    case 'diamond':
    case 'gem':
      return { kind: giftId, num };
    case 'money':
      return level === -1 ? gold(10 * num) : { kind: 'gold', num: { value: num, unit: level } };
    case 'suiPian':
      return item(FRAGMENTS, num);
    case 'talou':
      return { kind: 'tower', num };
  }
  if (id < 300) {
    if (!Main.getAttrById(id)) return undefined;
    return { kind: 'cannon', id, num, ...(id % 100 >= FIRST_STAR && { star: Math.max(1, level) }) };
  }
  if (!itemConfig[id]) return undefined;
  return { kind: 'item', id, num, ...(GRADED.includes(id) && { lv: `a${level}` }) };
}

/** What a table promises. What the game doesn't know is left out. */
export const gainsOf = (gifts: readonly EventGift[]): Gain[] => gifts.flatMap((gift) => read(gift) ?? []);
