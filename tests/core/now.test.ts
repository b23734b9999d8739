/*
 * Checks that the game's time stays right while the device clock is wrong, jumps or is corrected.
 * The timers are faked, so the device clock can be moved without any time elapsing. The host
 * answers with the shared `serverTime`, which a test therefore sets before it awaits `read()`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { hasClockJumped, now, readTime, useNow } from '../../src/core/now.ts';
import { headlessHost } from '../../src/host/headless.ts';
import { useHost } from '../../src/host/index.ts';

const NOON = Date.UTC(2026, 5, 10, 12);
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Answer of the page's server. Undefined if it doesn't answer. */
let serverTime: number | undefined;

beforeEach(() => {
  vi.useFakeTimers({ now: NOON });
  useNow();
  useHost({ ...headlessHost(), serverTime: async () => serverTime });
});
// The server agrees with the device clock in this last answer, so no correction learned in one
// test reaches the next. It has to be read while the timers are still faked.
afterEach(async () => {
  serverTime = Date.now();
  await read();
  vi.useRealTimers();
});

const read = () => new Promise<void>((done) => readTime(done));
const setDeviceClock = (ms: number) => vi.setSystemTime(ms);

test.each([40 * DAY, -40 * DAY])('a device clock with an error of %i ms has no effect', async (error) => {
  setDeviceClock(NOON + error);
  serverTime = NOON;
  await read();
  expect(now()).toBe(NOON);
  vi.advanceTimersByTime(HOUR);
  expect([now(), hasClockJumped()]).toEqual([NOON + HOUR, false]);
  setDeviceClock(NOON);
  expect([now(), hasClockJumped()]).toEqual([NOON + HOUR, true]);
});

test('a date before the first release is not accepted from a server', async () => {
  serverTime = 0;
  await read();
  expect(now()).toBe(NOON);
});

// Setting the clock without advancing the timers imitates sleep. In the last row the device clock
// starts at 0 (NOON - NOON) and wakes at NOON + HOUR.
test.each([
  ['was ahead and is still', 40 * DAY, 40 * DAY],
  ['was behind and is still', -40 * DAY, -40 * DAY],
  ['was ahead and has been set right', 40 * DAY, 0],
  ['was behind and has been set right', -40 * DAY, 0],
  ['has lost its date and found it again', -NOON, 0],
])('without an answer after an hour of sleep, the time is right if the device clock %s', async (_, before, after) => {
  setDeviceClock(NOON + before);
  serverTime = NOON;
  await read();
  serverTime = undefined;
  setDeviceClock(NOON + HOUR + after);
  await read();
  expect([now(), hasClockJumped()]).toEqual([NOON + HOUR, false]);
});

test('the device clock is used as it is if no server has ever answered', async () => {
  serverTime = undefined;
  for (const time of [NOON + DAY, NOON - DAY]) {
    setDeviceClock(time);
    await read();
    expect(now()).toBe(time);
  }
});
