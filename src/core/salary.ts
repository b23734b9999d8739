import { PlayerInfo } from '../singletons.ts';
import { isOpen } from './features.ts';
import { now } from './now.ts';

/** So long one works for the salary of a place in the ranking. */
export const SALARY_WORK = 8 * 60 * 60 * 1000;

/** Ms until it can be taken; nothing while nobody works for it. */
export function salaryLeft(): number | undefined {
  const { rankMoneyTime } = PlayerInfo.userData;
  return rankMoneyTime ? Math.max(0, rankMoneyTime + SALARY_WORK - now()) : undefined;
}

/** There is something to take or to start. */
export const salaryCalls = (): boolean => isOpen('salary') && !salaryLeft();
