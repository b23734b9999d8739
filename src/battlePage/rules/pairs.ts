import { FIRST_STAR, LAST_ORDINARY } from '../../core/cannonKinds.ts';
import { type Board, listWith, type Piece, removeFromGrid } from './board.ts';
import { canMerge, isPlain, type Merged, mergeInto, type RandomSource } from './merging.ts';

export interface PairOptions {
  /** The player has allowed automatic merges of star cannons. */
  stars: boolean;
  /** The connection works. Without it, no new star cannons are created. */
  online: boolean;
}

export interface Pair {
  target: Piece;
  mover: Piece;
}

/** Returns whether a piece can be used in an automatic merge. */
function canMergeAutomatically({ record: { lv, d } }: Piece, { stars, online }: PairOptions): boolean {
  if (!stars) return lv < LAST_ORDINARY && !d;
  return d ? isPlain(d) : lv !== LAST_ORDINARY || online;
}

/** Returns the next pair to merge on the current tab. `free` contains the available pieces in reading order. */
export function choosePair(free: readonly Piece[], options: PairOptions): Pair | undefined {
  const pieces = free.filter((piece) => canMergeAutomatically(piece, options));
  for (const [index, target] of pieces.entries()) {
    const mover = pieces.find((other, later) => later > index && canMerge(target, other));
    if (mover) return { target, mover };
  }
  return undefined;
}

/** Returns the next pair to merge on a hidden tab: the last one in its list. */
export function chooseHiddenPair({ grid }: Board, type: 1 | 2, options: PairOptions): Pair | undefined {
  const pieces = (grid[type] ?? []).map((record): Piece => ({ type, record }));
  const free = pieces.filter((piece) => canMergeAutomatically(piece, options));
  for (let index = free.length - 2; index >= 0; index--) {
    const mover = free.findLast((other, at) => at > index && canMerge(free[index], other));
    if (mover) return { target: free[index], mover };
  }
  return undefined;
}

/** Returns the random sources for merges on hidden tabs, where every star cannon is equally likely. */
export const evenDraws = (draws: RandomSource): RandomSource => ({
  ...draws,
  drawStar: () => FIRST_STAR + Math.floor(6 * draws.random()),
});

/** Merges a pair. Does nothing if one of the pieces was removed or changed in the meantime. */
export function mergePair(board: Board, { target, mover }: Pair, draws: RandomSource): Merged | undefined {
  if (!listWith(board, target.record) || !canMerge(target, mover) || !removeFromGrid(board, mover.record))
    return undefined;
  return mergeInto(target, draws);
}
