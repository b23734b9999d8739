import { decodeNum, encodeNum } from '../core/encoding.ts';
import type { UserData } from '../core/records.ts';

type Stages = Pick<UserData, 'stage' | 'bestStage' | 'stageM'>;

/** Returns whether a stage, counted from 1, has a boss. */
export const isBossStage = (shown: number): boolean => shown % 5 === 0;

/** Restores both stages from their encoded copies, which are the valid ones. Call this before changing a stage. */
export function restoreStages(user: Stages): void {
  if (user.stageM) [user.stage, user.bestStage] = [decodeNum(user.stageM[0]), decodeNum(user.stageM[1])];
}

export function encodeStages(user: Stages): void {
  user.stageM = [encodeNum(user.stage), encodeNum(user.bestStage)];
}

/** Returns whether the stage has a boss that the player hasn't beaten yet. The first win brings a gift. */
export const hasGift = (shown: number, bestStage: number): boolean => isBossStage(shown) && bestStage < shown;
