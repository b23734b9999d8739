import { decodeNum, encodeNum } from '../core/encoding.ts';
import type { UserData } from '../core/records.ts';

type Stages = Pick<UserData, 'stage' | 'bestStage' | 'stageM'>;

/** Each fifth stage, counted from 1, is a boss's. */
export const isBossStage = (shown: number): boolean => shown % 5 === 0;

/** Every change starts from the stored texts: the plain numbers beside them are for reading. */
export function readStages(user: Stages): void {
  if (user.stageM) [user.stage, user.bestStage] = [decodeNum(user.stageM[0]), decodeNum(user.stageM[1])];
}

export function keepStages(user: Stages): void {
  user.stageM = [encodeNum(user.stage), encodeNum(user.bestStage)];
}

/** A gift waits with each boss that the player hasn't beaten yet. */
export const holdsGift = (shown: number, bestStage: number): boolean => isBossStage(shown) && bestStage < shown;
