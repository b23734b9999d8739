import type { UserData } from '../../core/records.ts';

/** The refill of building charges. It takes 20 steps per second while it runs. */
export interface Refill {
  time: number;
  running: boolean;
}

/** Duration of a refill step, in seconds. */
export const REFILL_STEP = 0.05;

/** Steps until the next charge in rainbow time. */
export const RAINBOW_STEPS = 5;

/** Converts the refill time at other times from seconds to steps. */
export const refillSteps = (seconds: number): number => Math.round(seconds / REFILL_STEP);

/**
 * Runs a step of the refill. Returns true when it has added a charge. It stops at the limit; other sources can add
 * charges beyond that.
 */
export function stepRefill(refill: Refill, user: Pick<UserData, 'addNum'>, limit: number, steps: number): boolean {
  const due = refill.time >= steps;
  refill.time = due ? 0 : refill.time + 1;
  if (!due) return false;
  user.addNum += 1;
  refill.running = user.addNum < limit;
  return true;
}

/** Timer of the free builds or free merges, in tenths of a second. */
export interface FreeClock {
  elapsed: number;
  period: number;
}

const FREE_PERIOD = 20;

/** Creates a timer. Its period is `shorter` by the seconds that runes give. */
export const freeClock = (shorter: number, elapsed = 0): FreeClock => ({
  elapsed,
  period: Math.round(10 * (FREE_PERIOD - shorter)),
});

/** Advances the timer by a tenth of a second. Returns true at the end of a period; then the next one starts. */
export function stepFreeClock(clock: FreeClock): boolean {
  clock.elapsed += 1;
  if (clock.elapsed < clock.period) return false;
  clock.elapsed = 0;
  return true;
}
