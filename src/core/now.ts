import { host } from '../host/index.ts';
import { hasLostDate } from './clock/days.ts';

/** Difference between two clocks that needs no correction, in ms. */
const TOLERANCE = 5000;

/** Difference between the server's time and the device clock, in ms. Stays 0 while the device clock is right. */
let correction = 0;

/** Time at which `performance.now()` was 0, in ms since 1970. */
let origin = Date.now() - performance.now();

/** Returns the time without looking at the device clock, so that changes of that clock have no effect until `readTime`. */
const pageTime = (): number => Math.round(origin + performance.now());

let clock = pageTime;

/** Current time in ms since 1970. All other code takes the time from here and never from the device clock. */
export const now = (): number => clock();

/** Replaces the time, for tests. */
export function useNow(fn: () => number = pageTime): void {
  clock = fn;
}

function setTime(serverTime?: number): void {
  const device = Date.now();
  const isKnown = serverTime !== undefined && !hasLostDate(serverTime);
  if (isKnown && Math.abs(serverTime - device - correction) > TOLERANCE) correction = serverTime - device;
  origin = device + correction - performance.now();
}

/**
 * Sets the time by the server and calls back after at most 2 seconds. If the server doesn't answer, the device clock
 * counts, with the last known correction.
 */
export function readTime(done: () => void): void {
  if (!host.serverTime) {
    setTime();
    done();
    return;
  }
  void host.serverTime().then((serverTime) => {
    setTime(serverTime);
    done();
  });
}

/** Whether the device clock was changed, or the device has slept, since the time was last read. */
export const hasClockJumped = (): boolean => Math.abs(Date.now() + correction - pageTime()) > TOLERANCE;
