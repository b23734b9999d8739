import { encodeNum, ONE } from './encoding.ts';
import { isGod, isStar } from './kinds.ts';
import type { BoxData, GridRecord, MapRecord, PieceType, StarCannonRecord, TowerRecord } from './records.ts';
import { isRecord } from './shape.ts';

/** The player's own cannons and towers with their types, in the order in which old ones get their serial numbers. */
export function ownPieces(boxData: BoxData): { type: PieceType; record: GridRecord | MapRecord }[] {
  const onGrid = (type: PieceType, list: GridRecord[]) => list.map((record) => ({ type, record }));
  return [
    ...boxData.mapBox.map((record) => ({ type: record.type, record })),
    ...onGrid(1, boxData.haveBoxType1),
    ...onGrid(2, boxData.haveBoxType2),
    ...onGrid(3, boxData.haveBoxType3),
  ];
}

/** How many light or shadow cannons wait on their tab. Gods and demons have a tab of their own. */
export const cannonsOnTab = ({ haveBoxType1, haveBoxType2 }: BoxData, type: 1 | 2): number =>
  (type === 1 ? haveBoxType1 : haveBoxType2).filter(({ lv }) => !isGod(lv)).length;

/** The fuller of both tabs, for whoever doesn't know yet which cannons will come. */
export const fullerTab = (boxData: BoxData): number => Math.max(cannonsOnTab(boxData, 1), cannonsOnTab(boxData, 2));

/** What a cannon above level 12 starts with; gods and demons have five stars, whatever is asked for. */
export function newStarCannon(lv: number, stars: number, nextSerial: () => number): StarCannonRecord {
  const detail = { i: nextSerial(), l: ONE };
  return isGod(lv)
    ? { ...detail, star: encodeNum(5), tf: encodeNum(0.1) }
    : { ...detail, star: encodeNum(stars > 0 ? stars : 1) };
}

/**
 * Old saves kept the stars, a god's talent or a tower's whole detail in `star`, and the strengthen level with the
 * kind. Pieces that have their detail are left alone.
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
