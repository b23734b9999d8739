import { PlayerInfo } from '../singletons.ts';
import { isOpen } from './features.ts';
import { now } from './now.ts';

/** Time that the player has to wait for the ranking salary, in ms. */
export const SALARY_WORK = 8 * 60 * 60 * 1000;

/** Returns the ms until the salary can be claimed, or undefined if the player hasn't started to earn it. */
export function salaryLeft(): number | undefined {
  const { rankMoneyTime } = PlayerInfo.userData;
  return rankMoneyTime ? Math.max(0, rankMoneyTime + SALARY_WORK - now()) : undefined;
}

/** Returns whether the player can claim the salary or start to earn it. */
export const hasSalaryRedDot = (): boolean => isOpen('salary') && !salaryLeft();
