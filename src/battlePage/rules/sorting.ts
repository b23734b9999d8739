import { starDetail } from '../../core/cannonKinds.ts';
import { decodeNum } from '../../core/encoding.ts';
import type { BoxData, PieceType, TowerRecord } from '../../core/records.ts';
import type { Board, Piece } from './board.ts';

/**
 * Returns the sort key. Higher ones come first: star cannons by stars and strengthening level, towers by score, then
 * ordinary cannons by level.
 */
function sortKey({ type, record: { lv, d } }: Piece): [detailed: number, worth: number, strengthened: number] {
  if (!d) return [0, lv, 0];
  if (type === 3) return [1, (d as TowerRecord).n ?? -1, 0];
  const { star, l } = starDetail(d)!;
  return [1, decodeNum(star), decodeNum(l)];
}

/** Sorts the pieces in place. Equal ones keep their order. */
export function sortBoxs(pieces: Piece[]): Piece[] {
  const ranks = new Map(pieces.map((piece) => [piece, sortKey(piece)]));
  return pieces.sort((a, b) => {
    const [first, second] = [ranks.get(a)!, ranks.get(b)!];
    return second[0] - first[0] || second[1] - first[1] || second[2] - first[2];
  });
}

/** Sorts all lists of the grid. Used by the sort button. */
export function sortGrid({ grid }: Board): void {
  for (const [type, list] of Object.entries(grid)) {
    const sorted = sortBoxs(list.map((record) => ({ type: Number(type) as PieceType, record })));
    list.splice(0, list.length, ...sorted.map(({ record }) => record));
  }
}

/**
 * Sorts the player's cannons by level, the highest first, so that cannons changed in the forge are in the right place.
 */
export function sortByLevel({ haveBoxType1, haveBoxType2 }: BoxData): void {
  for (const list of [haveBoxType1, haveBoxType2]) list.sort((a, b) => b.lv - a.lv);
}
