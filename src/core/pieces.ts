import { isGod, isStar } from './cannonKinds.ts';
import { encodeNum, ONE } from './encoding.ts';
import type { BoxData, GridRecord, MapRecord, PieceType, StarCannonRecord, TowerRecord } from './records.ts';
import { isRecord } from './shape.ts';

/** Returns all cannons and towers of the player with their types. Old ones get their serial numbers in this order. */
export function allPieces(boxData: BoxData): { type: PieceType; record: GridRecord | MapRecord }[] {
  const onGrid = (type: PieceType, list: GridRecord[]) => list.map((record) => ({ type, record }));
  return [
    ...boxData.mapBox.map((record) => ({ type: record.type, record })),
    ...onGrid(1, boxData.haveBoxType1),
    ...onGrid(2, boxData.haveBoxType2),
    ...onGrid(3, boxData.haveBoxType3),
  ];
}

/**
 * Returns the number of light or shadow cannons on their tab of the merge grid. Gods and demons have their own tab.
 */
export const cannonsOnTab = ({ haveBoxType1, haveBoxType2 }: BoxData, type: 1 | 2): number =>
  (type === 1 ? haveBoxType1 : haveBoxType2).filter(({ lv }) => !isGod(lv)).length;

/** Returns the number of cannons on the fuller tab, for callers that don't know yet which type they will add. */
export const cannonsOnFullerTab = (boxData: BoxData): number =>
  Math.max(cannonsOnTab(boxData, 1), cannonsOnTab(boxData, 2));

/** Creates the detail record of a cannon above level 12. Gods and demons always start with five stars. */
export function newStarCannon(lv: number, stars: number, nextSerial: () => number): StarCannonRecord {
  const detail = { i: nextSerial(), l: ONE };
  return isGod(lv)
    ? { ...detail, star: encodeNum(5), tf: encodeNum(0.1) }
    : { ...detail, star: encodeNum(stars > 0 ? stars : 1) };
}

/**
 * Converts a piece from an old save. These kept the stars, a god's talent or a tower's details in `star`, and the
 * strengthening level in the research record. Pieces that already have `d` stay unchanged.
 */
export function repairPiece(
  type: PieceType,
  record: GridRecord | MapRecord,
  nextSerial: () => number,
  strengthened = 1,
): void {
  if (isRecord(record.d) || (type !== 3 && !isStar(record.lv))) return;
  const old = record.star;
  if (type === 3) {
    if (isRecord(old)) record.d = old as unknown as TowerRecord;
  } else {
    const detail = newStarCannon(record.lv, Number(old), nextSerial);
    detail.l = encodeNum(Math.max(1, strengthened));
    if (detail.tf && Number(old) > 0) detail.tf = encodeNum(Number(old));
    record.d = detail;
  }
  delete record.star;
  delete record.hs;
}
