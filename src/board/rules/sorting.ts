import { decodeNum } from '../../core/encoding.ts';
import { starDetail } from '../../core/kinds.ts';
import type { BoxData, PieceType, TowerRecord } from '../../core/records.ts';
import type { Board, Piece } from './board.ts';

/** Higher comes first: with a detail, then stars or score, then strengthening; the others by level. */
function rank({ type, record: { lv, d } }: Piece): [detailed: number, worth: number, strengthened: number] {
  if (!d) return [0, lv, 0];
  if (type === 3) return [1, (d as TowerRecord).n ?? -1, 0];
  const { star, l } = starDetail(d)!;
  return [1, decodeNum(star), decodeNum(l)];
}

/** In place; equals keep their order. */
export function sortBoxs(pieces: Piece[]): Piece[] {
  const ranks = new Map(pieces.map((piece) => [piece, rank(piece)]));
  return pieces.sort((a, b) => {
    const [first, second] = [ranks.get(a)!, ranks.get(b)!];
    return second[0] - first[0] || second[1] - first[1] || second[2] - first[2];
  });
}

/** What the sort button does to the lists. */
export function sortGrid({ grid }: Board): void {
  for (const [type, list] of Object.entries(grid)) {
    const sorted = sortBoxs(list.map((record) => ({ type: Number(type) as PieceType, record })));
    list.splice(0, list.length, ...sorted.map(({ record }) => record));
  }
}

/** The highest cannons first, whatever their stars: those that were forged anew find their place. */
export function sortByLevel({ haveBoxType1, haveBoxType2 }: BoxData): void {
  for (const list of [haveBoxType1, haveBoxType2]) list.sort((a, b) => b.lv - a.lv);
}
