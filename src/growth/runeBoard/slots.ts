import { isOpen, shownBestStage } from '../../core/features.ts';
import { getStoneListByType } from '../../core/growth.ts';
import { stoneUnLockNum } from '../../data/stages.ts';
import { PlayerInfo } from '../../singletons.ts';
import { updateInsertedStoneAttr } from '../runes.ts';
import { canBuyRune } from './chests.ts';

/** Codes of slots without a rune. `next` is the locked slot that unlocks next and displays its stage. */
export const SLOT = { locked: -2, next: -1, empty: -3 } as const;

export type Place = readonly [row: number, column: number];

/** The slots of battle, idle and salary runes, each in the order in which they unlock. */
export const SLOTS: readonly (readonly Place[])[] = [
  [
    [2, 1],
    [1, 1],
    [0, 1],
    [0, 0],
    [1, 0],
    [2, 0],
    [3, 0],
    [4, 0],
  ],
  [
    [1, 2],
    [1, 3],
    [2, 3],
    [3, 3],
  ],
  [
    [2, 2],
    [3, 1],
    [3, 2],
    [4, 2],
    [5, 0],
  ],
];

/** Class of the two slots that never unlock. */
const UNUSED = 3;

/** Returns the class of runes that fits into a slot. */
export function kindOf([row, column]: Place): number {
  const kind = SLOTS.findIndex((slots) => slots.some(([y, x]) => y === row && x === column));
  return kind < 0 ? UNUSED : kind;
}

/** Returns the id of the rune in a slot, or one of the codes in `SLOT`. */
export const codeOf = ([row, column]: Place): number => PlayerInfo.stoneData.stoneUsed[row][column];

/** Unlocks all slots up to the player's best stage, including slots that are still locked in old saves. */
export function unlockSlots(): void {
  const { stoneUsed } = PlayerInfo.stoneData;
  const stage = shownBestStage();
  let changed = false;
  for (const slots of SLOTS) {
    // The first locked slot of each class displays its stage, the others don't.
    let lockedCode: number = SLOT.next;
    for (const [row, column] of slots) {
      const code = stoneUsed[row][column];
      if (code >= 0 || code === SLOT.empty) continue;
      const isUnlocked = stage >= stoneUnLockNum[row][column];
      const newCode = isUnlocked ? SLOT.empty : lockedCode;
      if (!isUnlocked) lockedCode = SLOT.locked;
      changed ||= newCode !== code;
      stoneUsed[row][column] = newCode;
    }
  }
  if (changed) PlayerInfo.saveUserData('stoneData');
}

export const isInserted = (rune: number): boolean => PlayerInfo.stoneData.stoneUsed.some((row) => row.includes(rune));

/** Returns the ids of all runes of a class that the player has ever drawn. */
export const ownedRunes = (kind: number): number[] =>
  getStoneListByType(kind)
    .filter(({ num, lv }) => num > 0 || lv > 0)
    .map(({ id }) => id);

/** Places a rune in a slot. If it is already in another slot, that slot becomes empty. */
export function insertRune(rune: number, [row, column]: Place): void {
  const { stoneUsed } = PlayerInfo.stoneData;
  for (const codes of stoneUsed) {
    const index = codes.indexOf(rune);
    if (index >= 0) codes[index] = SLOT.empty;
  }
  stoneUsed[row][column] = rune;
  PlayerInfo.saveUserData('stoneData');
  updateInsertedStoneAttr();
}

/** Returns whether a slot is empty and the player has a rune for it or can draw one. */
export function hasFillableSlot(): boolean {
  if (!isOpen('runes')) return false;
  return SLOTS.some(
    (slots, kind) =>
      slots.some((place) => codeOf(place) === SLOT.empty) &&
      (canBuyRune() || ownedRunes(kind).some((rune) => !isInserted(rune))),
  );
}
