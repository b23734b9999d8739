import { host } from '../host/index.ts';
import { hasLostDate } from './clock/days.ts';

/** Difference between two clocks that needs no correction, in ms. */
const TOLERANCE = 5000;

/** Longest wait for the server's answer while the game is running, in ms. */
const TIMEOUT = 2000;

/** Difference between the server's time and the device clock, in ms. Stays 0 while the device clock is right. */
let correction = 0;

/** Time at which `performance.now()` was 0, in ms since 1970. */
let origin = Date.now() - performance.now();

/**
 * Returns the time without looking at the device clock, so that changes of that clock have no effect until `readTime`.
 */
const pageTime = (): number => Math.round(origin + performance.now());

let clock = pageTime;

/**
 * Returns the current time in ms since 1970. All other code takes the time from here and never from the device clock.
 */
export const now = (): number => clock();

/** Replaces the time, for tests. */
export function useNow(fn: () => number = pageTime): void {
  clock = fn;
}

/**
 * Returns the time according to the device clock. That clock is either still wrong by `correction`, or it has been set
 * right since. Of these two times, the one that skips less is returned: skipped time can end boosts and seasons for
 * good.
 */
function deviceTime(): number {
  const device = Date.now();
  const isPossible = (time: number) => time >= pageTime() - TOLERANCE;
  const possible = [device + correction, device].filter(isPossible);
  return possible.length > 0 ? Math.min(...possible) : device + correction;
}

function setTime(serverTime?: number): void {
  const isKnown = serverTime !== undefined && !hasLostDate(serverTime);
  const difference = (isKnown ? serverTime : deviceTime()) - Date.now();
  if (Math.abs(difference - correction) > TOLERANCE) correction = difference;
  origin = Date.now() + correction - performance.now();
}

/**
 * Sets the time by the server and calls back after at most `timeout` ms. If the server doesn't answer, the device clock
 * counts, with the last known correction.
 */
export function readTime(done: () => void, timeout = TIMEOUT): void {
  if (!host.serverTime) {
    setTime();
    done();
    return;
  }
  void host.serverTime(timeout).then((serverTime) => {
    setTime(serverTime);
    done();
  });
}

/** Returns whether the device clock was changed, or the device has slept, since the time was last read. */
export const hasClockJumped = (): boolean => Math.abs(Date.now() + correction - pageTime()) > TOLERANCE;
