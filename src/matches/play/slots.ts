import { matchLevel } from '../../core/matchLevel.ts';
import { Global } from '../../singletons.ts';

export type SlotKind = 'skill' | 'tech' | 'helper';

/** Match level that unlocks each slot. */
export const UNLOCK_LEVELS: Readonly<Record<SlotKind, readonly number[]>> = {
  skill: [1, 1, 1, 50],
  tech: [1, 1, 10, 20, 30, 40],
  helper: [50, 60, 70, 80, 90, 100],
};
/** The last skill slot only exists in the pay edition. */
const PAID_SLOT = 3;

export const hasHelpers = (): boolean => matchLevel() >= UNLOCK_LEVELS.helper[0];

/** Returns the text on a locked slot, or an empty text if the slot is unlocked. */
export function lockTextOf(kind: SlotKind, slot: number): string {
  if (kind === 'skill' && slot === PAID_SLOT && !Global.payGame) return '视频版本\n暂未开放';
  const level = UNLOCK_LEVELS[kind][slot];
  return matchLevel() < level ? `${level}级\n解锁` : '';
}
