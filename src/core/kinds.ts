import { ZERO } from './encoding.ts';
import type { ResearchData, ResearchEntry } from './records.ts';

export interface CannonKind {
  type: 1 | 2;
  lv: number;
}

export const kindOf = (id: number): CannonKind => ({ type: id < 200 ? 1 : 2, lv: id % 100 });

/** Notes a kind of cannon that the player owns; false when he has known it. */
export function addKind(researchData: ResearchData, type: 1 | 2, level: number): boolean {
  const star = level > 12;
  const kinds: ResearchEntry[] = researchData[`research${star ? 3 : type}`];
  const id = 100 * type + level;
  if (kinds.some((kind) => kind.id === id)) return false;
  kinds.push(star ? { id } : { id, lv: ZERO });
  if (!star) kinds.sort((a, b) => a.id - b.id);
  return true;
}
