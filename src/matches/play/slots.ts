import { matchLevel } from '../../core/matchLevel.ts';
import { Global } from '../../singletons.ts';

export type SlotKind = 'skill' | 'tech' | 'helper';

/** From which level on each slot is open. */
export const OPEN_FROM: Readonly<Record<SlotKind, readonly number[]>> = {
  skill: [1, 1, 1, 50],
  tech: [1, 1, 10, 20, 30, 40],
  helper: [50, 60, 70, 80, 90, 100],
};
/** The last slot for skills is there only in the edition with levels for money. */
const PAID_SLOT = 3;

export const hasHelpers = (): boolean => matchLevel() >= OPEN_FROM.helper[0];

/** What a slot says while it is locked. */
export function lockOf(kind: SlotKind, slot: number): string {
  if (kind === 'skill' && slot === PAID_SLOT && !Global.payGame) return '视频版本\n暂未开放';
  const level = OPEN_FROM[kind][slot];
  return matchLevel() < level ? `${level}级\n解锁` : '';
}
