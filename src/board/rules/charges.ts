import type { UserData } from '../../core/records.ts';

/** Building charges come back by themselves: the refill steps 20 times a second while it runs. */
export interface Refill {
  time: number;
  running: boolean;
}

export const REFILL_STEP = 0.05;

/** Steps until the next charge in rainbow time. */
export const RAINBOW_STEPS = 5;

/** Steps until the next charge at other times. */
export const refillSteps = (seconds: number): number => Math.round(seconds / REFILL_STEP);

/** True when a charge has come. Charges in hand may stand above the limit; the refill rests there. */
export function stepRefill(refill: Refill, user: Pick<UserData, 'addNum'>, limit: number, steps: number): boolean {
  const due = refill.time >= steps;
  refill.time = due ? 0 : refill.time + 1;
  if (!due) return false;
  user.addNum += 1;
  refill.running = user.addNum < limit;
  return true;
}

/** The clocks of the free build and the free merge count in tenths of a second. */
export interface FreeClock {
  elapsed: number;
  period: number;
}

const FREE_PERIOD = 20;

/** Runes shorten the period, in seconds; what has elapsed stays. */
export const freeClock = (shorter: number, elapsed = 0): FreeClock => ({
  elapsed,
  period: Math.round(10 * (FREE_PERIOD - shorter)),
});

/** True when the period is over; the next one starts at once. */
export function stepFreeClock(clock: FreeClock): boolean {
  clock.elapsed += 1;
  if (clock.elapsed < clock.period) return false;
  clock.elapsed = 0;
  return true;
}
