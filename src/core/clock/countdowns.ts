import { PlayerInfo } from '../../singletons.ts';

/** Countdowns of the player's record, in seconds. */
const COUNTDOWNS = ['helpFullTime', 'onePaoFreeTime', 'doubleMoney', 'addTimeReduceTime', 'doubleDamageTime'] as const;

/** Subtracts the seconds that have passed from every countdown. */
export function reduceCountdowns(seconds: number): void {
  const { userData } = PlayerInfo;
  for (const name of COUNTDOWNS) if (userData[name]) userData[name] = Math.max(0, userData[name] - seconds);
}
