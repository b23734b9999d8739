import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { pageServerTime } from '../../src/host/serverTime.ts';

const NOON = 'Wed, 10 Jun 2026 12:00:00 GMT';

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('location', { href: 'https://game.example/' });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[headers: Record<string, string>, time: number | undefined]>([
  [{ Date: NOON }, Date.parse(NOON)],
  [{ Date: NOON, Age: '3600' }, undefined],
  [{ Date: 'soon' }, undefined],
  [{}, undefined],
])('the headers %o tell the time %s', async (headers, time) => {
  vi.stubGlobal('fetch', async () => new Response(null, { headers }));
  expect(await pageServerTime(2000)).toBe(time);
});

test('an answer that is handled long after the request tells no time', async () => {
  vi.stubGlobal('fetch', async () => {
    vi.setSystemTime(Date.now() + 3000);
    return new Response(null, { headers: { Date: NOON } });
  });
  expect(await pageServerTime(2000)).toBeUndefined();
});
