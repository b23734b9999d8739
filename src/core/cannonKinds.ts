import { ZERO } from './encoding.ts';
import type { MapRecord, ResearchData, ResearchEntry, StarCannonRecord } from './records.ts';

/* Cannon levels. data/cannons.ts explains their ranges. */

export const LAST_ORDINARY = 12;
export const FIRST_STAR = 13;
export const FIRST_GOD = 31;

/** Returns whether cannons of this level have stars: star cannons, gods and demons do. */
export const isStar = (lv: number): boolean => lv >= FIRST_STAR;

/** Returns whether this level is a god (light cannons) or a demon (shadow cannons). */
export const isGod = (lv: number): boolean => lv >= FIRST_GOD;

/** Returns whether a cannon may be placed. Each god and each demon can be on the field only once. */
export function isShenMoCanSet({ type, lv }: { type: number; lv: number }, map: readonly MapRecord[]): boolean {
  return !isGod(lv) || !map.some((record) => record.type === type && record.lv === lv);
}

/** Casts the `d` of a piece. Only call it for cannons with stars: the `d` of towers is a different record. */
export const starDetail = (d: unknown): StarCannonRecord | undefined => d as StarCannonRecord | undefined;

export interface CannonKind {
  type: 1 | 2;
  lv: number;
}

export const cannonId = (type: number, lv: number): number => 100 * type + lv;

export const kindOf = (id: number): CannonKind => ({ type: id < 200 ? 1 : 2, lv: id % 100 });

/** Stores that the player owns a kind of cannon. Returns false if it was known before. */
export function addKind(researchData: ResearchData, type: 1 | 2, level: number): boolean {
  const star = isStar(level);
  const kinds: ResearchEntry[] = researchData[`research${star ? 3 : type}`];
  const id = cannonId(type, level);
  if (kinds.some((kind) => kind.id === id)) return false;
  kinds.push(star ? { id } : { id, lv: ZERO });
  if (!star) kinds.sort((a, b) => a.id - b.id);
  return true;
}
