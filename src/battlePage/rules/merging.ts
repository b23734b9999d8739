import { isGod, isStar, LAST_ORDINARY, starDetail } from '../../core/cannonKinds.ts';
import { decodeNum, encodeNum, ONE } from '../../core/encoding.ts';
import { newStarCannon } from '../../core/pieces.ts';
import type { GridRecord, PieceDetail } from '../../core/records.ts';
import type { Piece } from './board.ts';

/** Sources of random results and serial numbers. */
export interface RandomSource {
  random(): number;
  nextSerial(): number;
  /** Returns the level of a new star cannon, from 13 to 18. */
  drawStar(type: 1 | 2): number;
}

export interface Merged {
  type: 1 | 2;
  lv: number;
  /** Level before the merge. A star cannon keeps its level. */
  from: number;
  /** Two cannons of level 12 were merged into a star cannon, which has a new serial number. */
  newStar: boolean;
}

/** Maximum number of stars that a cannon can get by merging. The forge doesn't accept cannons with more. */
export const MAX_STARS = 5;

/** Returns the number of stars; 0 for ordinary cannons and towers. */
export function starsOf({ type, record: { lv, d } }: Piece): number {
  return type === 3 || !isStar(lv) ? 0 : Math.max(1, decodeNum(starDetail(d)?.star));
}

/** Returns the strengthening level of a star cannon, counted from 1. */
export const strengthOf = ({ d }: GridRecord): number => Math.max(1, decodeNum(starDetail(d)?.l));

/**
 * Returns whether a star cannon was never strengthened and has no crystals, so that nothing is lost if it is merged
 * into another one.
 */
export function isPlain(detail: PieceDetail): boolean {
  const { l, eq } = starDetail(detail)!;
  return l === ONE && !eq;
}

/**
 * Returns whether stars and upgrades allow a merge; always true for ordinary cannons. The target may have upgrades, but
 * the dragged cannon may not.
 */
function checkHighCompose(
  target: PieceDetail | undefined,
  targetStars: number,
  held: PieceDetail | undefined,
): boolean {
  if (targetStars === 0) return true;
  if (!target || !held || !isPlain(held) || targetStars >= MAX_STARS) return false;
  return starDetail(target)!.star === starDetail(held)!.star;
}

export function canMerge(target: Piece, held: Piece): boolean {
  const { lv, d } = target.record;
  if (target.type !== held.type || target.type === 3 || lv !== held.record.lv || isGod(lv)) return false;
  const stars = starsOf(target);
  return stars === starsOf(held) && checkHighCompose(d, stars, held.record.d);
}

/** Upgrades the target of a merge. The caller has to remove the other piece. */
export function mergeInto({ type, record }: Piece, draws: RandomSource): Merged {
  const line = type as 1 | 2;
  const from = record.lv;
  if (isStar(from)) {
    const detail = starDetail(record.d)!;
    detail.star = encodeNum(Math.min(MAX_STARS, decodeNum(detail.star) + 1));
  } else if (from === LAST_ORDINARY) {
    record.lv = draws.drawStar(line);
    record.d = newStarCannon(record.lv, 1, draws.nextSerial);
  } else {
    record.lv += 1;
  }
  return { type: line, lv: record.lv, from, newStar: from === LAST_ORDINARY };
}
