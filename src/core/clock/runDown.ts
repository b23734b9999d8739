import { PlayerInfo } from '../../singletons.ts';
import { dayAhead, earlier, setEarlier } from '../earlier.ts';
import { now } from '../now.ts';
import type { Period } from '../period.ts';

/** Seconds that the player's record keeps, and that run down to 0. */
const COUNTDOWNS = ['helpFullTime', 'onePaoFreeTime', 'doubleMoney', 'addTimeReduceTime', 'doubleDamageTime'] as const;

/** From so many seconds on the player may not have been away: perhaps the clock is wrong. */
const LONG = 6 * 3600;
const DAY = 24 * 3600 * 1000;

/** A long time that has passed at once, and what was left of each countdown before it. */
interface Skipped extends Period {
  seconds: number[];
}

/** What it has taken from a countdown. */
const taken = ({ start, end, seconds }: Skipped, at: number): number => Math.min(seconds[at], (end - start) / 1000);

/** Up to when they have run: still to come while the clock is behind, and forgotten where no day speaks for it. */
function ranTo(present: number, seconds: number): number {
  const last = Number(PlayerInfo.timeData.ranTo) || 0;
  const isKnown = last > 0 && (last < present + DAY || dayAhead() !== undefined);
  return isKnown ? last : present - 1000 * seconds;
}

/** Whatever the clock shows: only time that hasn't counted yet passes. */
export function runDown(seconds: number): void {
  const { userData, timeData } = PlayerInfo;
  const present = now();
  const skipped = earlier<Skipped>('runDown', { start: 0, end: 0, seconds: [0] });
  // Back in a time that it has skipped, the clock was ahead: from there on nothing has passed yet.
  const first = skipped.findIndex(({ start, end }) => start <= present && present < end);
  const wrong = first < 0 ? [] : skipped.splice(first);
  const start = wrong[0]?.start ?? ranTo(present, seconds);
  const isBehind = start > present;
  // While it is behind, nobody knows how long a pause was: only play and short ones count.
  const passed = isBehind ? (seconds < LONG ? seconds : 0) : Math.round((present - start) / 1000);
  timeData.ranTo = isBehind ? start : start + 1000 * passed;

  const left = COUNTDOWNS.map((name, at) => wrong.reduce((rest, it) => rest + taken(it, at), userData[name] ?? 0));
  // What was bought after a skipped time doesn't run through it.
  const ran = left.map((seconds, at) => wrong[0]?.seconds[at] ?? seconds);
  for (const [at, name] of COUNTDOWNS.entries()) {
    if (left[at]) userData[name] = Math.max(0, left[at] - Math.min(passed, ran[at]));
  }
  if (passed >= LONG && ran.some(Boolean)) skipped.push({ start, end: present, seconds: ran });
  if (wrong.length > 0 || passed >= LONG) setEarlier('runDown', skipped);
}
