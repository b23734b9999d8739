import { random } from '../core/chance.ts';
import type { Gain } from '../core/gains.ts';
import { UNLOCK } from '../data/board.ts';
import { shareNeedNum } from '../data/quests.ts';
import { PlayerInfo } from '../singletons.ts';

export type Goal = keyof typeof shareNeedNum;
export const GOALS = Object.keys(shareNeedNum) as Goal[];

interface GoalState {
  progress: number;
  /** Its gift waits. */
  reached: boolean;
  taken: boolean;
}

export function goalState(goal: Goal): GoalState {
  const { num, done } = PlayerInfo.shareData[goal] ?? { num: 0, done: 0 };
  const { need } = shareNeedNum[goal];
  return { progress: Math.min(num, need), reached: !done && num >= need, taken: Boolean(done) };
}

/** The player may still share today, or friends have reached a goal. */
export const sharingWaits = (): boolean =>
  !PlayerInfo.userData.todyShared || GOALS.some((goal) => goalState(goal).reached);

/** Either line, as far as the player has got to know both. */
const anyLine = (): 1 | 2 => (PlayerInfo.userData.bestStage + 1 >= UNLOCK.shadow && random() < 0.5 ? 2 : 1);

const DAILY_LEVEL = 10;
const STAR_LEVELS = { from: 13, count: 6 };

/** Marks the gift for today's share as taken and tells what it is. */
export function claimDaily(): Gain[] {
  const { userData } = PlayerInfo;
  if (!userData.todyShared || userData.todyShareGiftGet) return [];
  userData.todyShareGiftGet = true;
  PlayerInfo.saveUserData('userData');
  return [{ kind: 'cannon', id: 100 * anyLine() + DAILY_LEVEL, num: 1 }];
}

/** Marks a goal that friends have reached as taken and tells what it pays. */
export function claimGoal(goal: Goal): Gain[] {
  if (!goalState(goal).reached) return [];
  PlayerInfo.shareData[goal].done = 1;
  PlayerInfo.saveUserData('shareData');
  const pay = shareNeedNum[goal];
  if ('gain' in pay) return [pay.gain];
  const level = STAR_LEVELS.from + Math.floor(STAR_LEVELS.count * random());
  return [{ kind: 'cannon', id: 100 * anyLine() + level, num: 1, star: pay.star }];
}
