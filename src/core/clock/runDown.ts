import { PlayerInfo } from '../../singletons.ts';
import { keep, recall } from '../earlier.ts';
import { now } from '../now.ts';
import type { Period } from '../period.ts';

/** Seconds that the player's record keeps, and that run down to 0. */
const COUNTDOWNS = ['helpFullTime', 'onePaoFreeTime', 'doubleMoney', 'addTimeReduceTime', 'doubleDamageTime'] as const;

/** From so many seconds on the player may not have been away: perhaps the clock is ahead. */
const LONG = 6 * 3600;

/** What was left when a long time had passed. */
interface Left extends Period {
  seconds: number[];
}

/** What a countdown has now that a clock is set back which had run it down. Whatever has been added since stays. */
function restored(left: number, before: number, { start, end }: Period): number {
  const added = left - Math.max(0, before - (end - start) / 1000);
  return before + Math.max(0, added) - Math.round((now() - start) / 1000);
}

export function runDown(seconds: number): void {
  const { userData } = PlayerInfo;
  const end = now();
  const left: Left = { start: end - 1000 * seconds, end, seconds: COUNTDOWNS.map((name) => userData[name] ?? 0) };
  if (seconds >= LONG && left.seconds.some(Boolean)) keep('runDown', left);
  const wrong =
    seconds === 0 && userData.earlier.runDown
      ? recall('runDown', left, (it) => it.start <= end && end < it.end)
      : undefined;
  for (const [at, name] of COUNTDOWNS.entries()) {
    const rest = wrong ? restored(left.seconds[at], wrong.seconds[at], wrong) : left.seconds[at] - seconds;
    if (left.seconds[at] || wrong?.seconds[at]) userData[name] = Math.max(0, rest);
  }
}
