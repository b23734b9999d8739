import { addBagItemById, useBagItemById } from '../../core/bag.ts';
import { equipStrToList } from '../../core/crystals.ts';
import { ownPieces } from '../../core/pieces.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { CRYSTALS } from '../../data/itemIds.ts';
import { boxsMap, PlayerInfo } from '../../singletons.ts';
import { heldCrystals, MAX_GRADE } from '../library/merging.ts';

export const kindOfSlot = (slot: number): number => CRYSTALS[0] + slot;
export const slotOf = (kind: number): number => kind - CRYSTALS[0];

/** Crystal grade in each slot; undefined for an empty slot. */
type CrystalGrades = readonly (number | undefined)[];

export function equippedCrystals({ eq }: StarCannonRecord): CrystalGrades {
  const list = equipStrToList(eq);
  return CRYSTALS.map((kind) => list.find(({ id }) => id === kind)?.lv);
}

/** Returns the grades of this crystal kind that are in the bag, highest first. */
export const heldGrades = (kind: number): number[] =>
  Array.from({ length: MAX_GRADE + 1 }, (_, index) => MAX_GRADE - index).filter(
    (grade) => heldCrystals(kind, grade) > 0,
  );

/**
 * Changes the crystals of a cannon. Replaced crystals return to the bag, new ones are taken from it. If one of them is
 * missing, nothing changes. Returns whether something has changed.
 */
function changeCrystals(cannon: StarCannonRecord, next: CrystalGrades): boolean {
  const worn = equippedCrystals(cannon);
  const changes = CRYSTALS.map((kind, slot) => ({ kind, old: worn[slot], grade: next[slot] })).filter(
    ({ old, grade }) => old !== grade,
  );
  if (changes.length === 0) return false;
  const owned = ownPieces(PlayerInfo.boxData).some(({ record }) => record.d === cannon);
  if (!owned || changes.some(({ kind, grade }) => grade !== undefined && heldCrystals(kind, grade) < 1)) {
    tip('数据错误，请尝试重启');
    return false;
  }
  for (const { kind, old, grade } of changes) {
    if (old !== undefined) addBagItemById('equips', kind, 1, `a${old}`);
    if (grade !== undefined) useBagItemById('equips', kind, 1, `a${grade}`);
  }
  if (next.some((grade) => grade !== undefined)) cannon.eq = next.map((grade) => grade ?? 'n').join('_');
  else delete cannon.eq;
  PlayerInfo.saveUserData('boxData');
  const cell = boxsMap.getPaoById(cannon.i);
  if (cell) boxsMap.updateStoneOrResearchBuffById(cell.id);
  return true;
}

/* These functions return true if the cannon's crystals have changed. */

export const equipCrystal = (cannon: StarCannonRecord, slot: number, grade: number | undefined): boolean =>
  changeCrystals(cannon, equippedCrystals(cannon).with(slot, grade));

export const unequipCrystal = (cannon: StarCannonRecord, slot: number): boolean =>
  equipCrystal(cannon, slot, undefined);

export function unequipAll(cannon: StarCannonRecord): boolean {
  if (equippedCrystals(cannon).every((grade) => grade === undefined)) tip('该炮台未设置任何装备');
  return changeCrystals(
    cannon,
    CRYSTALS.map(() => undefined),
  );
}

/** Returns the highest grade available for each slot, from the bag or already equipped. */
const bestGrades = (cannon: StarCannonRecord): CrystalGrades =>
  equippedCrystals(cannon).map((worn, slot) => {
    const [best] = heldGrades(kindOfSlot(slot));
    return best === undefined || best <= (worn ?? -1) ? worn : best;
  });

export const equipBest = (cannon: StarCannonRecord): boolean => changeCrystals(cannon, bestGrades(cannon));
