import { UNLOCK } from '../data/board.ts';
import { PlayerInfo } from '../singletons.ts';

export type FeatureName = keyof typeof UNLOCK;

export const isOpen = (feature: FeatureName): boolean => PlayerInfo.userData.bestStage + 1 >= UNLOCK[feature];

/** What a button says, or answers, until its feature is there; nothing from then on. */
export const lockedText = (feature: FeatureName): string | undefined =>
  isOpen(feature) ? undefined : `第${UNLOCK[feature]}关解锁`;
