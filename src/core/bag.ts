import type { BagKind } from '../contracts/global.ts';
import { ITEM } from '../data/itemIds.ts';
import { PlayerInfo } from '../singletons.ts';
import { increment } from './counters.ts';
import { decodeNum, encodeNum } from './encoding.ts';
import type { BagEntry, PetEquip } from './records.ts';

type BagItem = BagEntry | PetEquip;
export type PetEquipId = (typeof ITEM)['collar' | 'helmet' | 'bracelet'];

export const isPetEquip = (id: number): boolean => id >= ITEM.collar && id <= ITEM.bracelet;

/** Returns the list that contains an item. Its id determines the list; `kind` is only used for unknown ids. */
function listFor(kind: BagKind, id: number): BagItem[] {
  const { bag } = PlayerInfo.userData;
  if (id < 2000) return bag.items;
  if (id < 3000) return bag.boxs;
  return id > 4000 && id < 5000 ? bag.equips : bag[kind];
}

/**
 * Returns the index of an item's entry. Crystals and books have one for each grade. Old saves contain some ids as
 * strings.
 */
function entryIndex(list: readonly BagItem[], id: number, grade: string | undefined): number {
  if (isPetEquip(id)) return -1;
  const graded = id > 4000 && id < 5000;
  return list.findIndex((entry) => Number(entry.id) === id && (!graded || (entry as BagEntry).lv === grade));
}

/** Returns all owned pieces of a kind of pet equipment, or the entry with the count of any other item. */
export function getBagItemById(kind: 'equips', id: PetEquipId): PetEquip[];
export function getBagItemById(kind: BagKind, id: number, grade?: string): Pick<BagEntry, 'num'> | null;
export function getBagItemById(kind: BagKind, id: number, grade?: string): BagItem[] | Pick<BagEntry, 'num'> | null {
  if (id === ITEM.fragment) return { num: PlayerInfo.userData.suiPian };
  const list = listFor(kind, id);
  if (isPetEquip(id)) return list.filter((piece) => Number(piece.id) === id);
  return (list[entryIndex(list, id, grade)] as BagEntry | undefined) ?? null;
}

/** Returns how many of an item the player has. Crystals and books are counted by grade. */
export const itemCount = (id: number, grade?: string): number => decodeNum(getBagItemById('items', id, grade)?.num);

/**
 * Adds an item. For pet equipment `grade` is the piece itself, for crystals and books it is the grade. Returns 0 if
 * `id` is missing.
 */
export function addBagItemById(kind: BagKind, id: number, count = 1, grade?: string | PetEquip | null): 0 | 1 {
  if (!id) return 0;
  PlayerInfo.saveUserData('userData');
  if (id === ITEM.fragment) {
    increment(PlayerInfo.userData, 'suiPian', count);
    return 1;
  }
  const list = listFor(kind, id);
  if (isPetEquip(id)) {
    list.push(grade as PetEquip);
    return 1;
  }
  const lv = typeof grade === 'string' ? grade : undefined;
  const entry = list[entryIndex(list, id, lv)] as BagEntry | undefined;
  if (entry) increment(entry, 'num', count);
  else list.push({ id, num: encodeNum(count), ...(lv && { lv }) });
  return 1;
}

/**
 * Removes items. Returns 1 if some are left, -1 if those were the last, and 0 if there were none. Callers have to check
 * first whether there are enough.
 */
export function useBagItemById(kind: BagKind, id: number, count?: number, grade?: string): -1 | 0 | 1 {
  const list = listFor(kind, id);
  const index = entryIndex(list, id, grade);
  if (index < 0) return 0;
  const removed = count || 1;
  PlayerInfo.saveUserData('userData');
  if (id === ITEM.points) PlayerInfo.userData.costjf += removed;
  if (increment(list[index] as BagEntry, 'num', -removed) > 0) return 1;
  list.splice(index, 1);
  return -1;
}
