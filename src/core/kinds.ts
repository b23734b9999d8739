import { ZERO } from './encoding.ts';
import type { ResearchData, ResearchEntry, StarCannonRecord } from './records.ts';

/* Levels: data/cannons.ts tells what they mean. */

export const LAST_ORDINARY = 12;
export const FIRST_STAR = 13;
export const FIRST_GOD = 31;

/** Has stars: a star cannon, a god or a demon. */
export const isStar = (lv: number): boolean => lv >= FIRST_STAR;

/** A god or a demon. */
export const isGod = (lv: number): boolean => lv >= FIRST_GOD;

/** What a cannon with stars has grown. Towers keep something else there. */
export const starDetail = (d: unknown): StarCannonRecord | undefined => d as StarCannonRecord | undefined;

export interface CannonKind {
  type: 1 | 2;
  lv: number;
}

export const idOf = (type: number, lv: number): number => 100 * type + lv;

export const kindOf = (id: number): CannonKind => ({ type: id < 200 ? 1 : 2, lv: id % 100 });

/** Notes a kind of cannon that the player owns; false when he has known it. */
export function addKind(researchData: ResearchData, type: 1 | 2, level: number): boolean {
  const star = isStar(level);
  const kinds: ResearchEntry[] = researchData[`research${star ? 3 : type}`];
  const id = idOf(type, level);
  if (kinds.some((kind) => kind.id === id)) return false;
  kinds.push(star ? { id } : { id, lv: ZERO });
  if (!star) kinds.sort((a, b) => a.id - b.id);
  return true;
}
