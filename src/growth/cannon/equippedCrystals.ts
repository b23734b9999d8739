import { addBagItemById, useBagItemById } from '../../core/bag.ts';
import { equipStrToList } from '../../core/crystals.ts';
import { allPieces } from '../../core/pieces.ts';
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
  const current = equippedCrystals(cannon);
  const changes = CRYSTALS.map((kind, slot) => ({ kind, oldGrade: current[slot], newGrade: next[slot] })).filter(
    ({ oldGrade, newGrade }) => oldGrade !== newGrade,
  );
  if (changes.length === 0) return false;
  const owned = allPieces(PlayerInfo.boxData).some(({ record }) => record.d === cannon);
  if (!owned || changes.some(({ kind, newGrade }) => newGrade !== undefined && heldCrystals(kind, newGrade) < 1)) {
    tip('数据错误，请尝试重启');
    return false;
  }
  for (const { kind, oldGrade, newGrade } of changes) {
    if (oldGrade !== undefined) addBagItemById('equips', kind, 1, `a${oldGrade}`);
    if (newGrade !== undefined) useBagItemById('equips', kind, 1, `a${newGrade}`);
  }
  if (next.some((grade) => grade !== undefined)) cannon.eq = next.map((grade) => grade ?? 'n').join('_');
  else delete cannon.eq;
  PlayerInfo.saveUserData('boxData');
  const onField = boxsMap.getPaoById(cannon.i);
  if (onField) boxsMap.updateStoneOrResearchBuffById(onField.id);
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
  equippedCrystals(cannon).map((current, slot) => {
    const [best] = heldGrades(kindOfSlot(slot));
    return best === undefined || best <= (current ?? -1) ? current : best;
  });

export const equipBest = (cannon: StarCannonRecord): boolean => changeCrystals(cannon, bestGrades(cannon));
