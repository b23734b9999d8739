import { afterEach, expect, test, vi } from 'vitest';
import { pageServerTime } from '../../src/host/serverTime.ts';

const NOON = 'Wed, 10 Jun 2026 12:00:00 GMT';

afterEach(() => void vi.unstubAllGlobals());

test.each<[headers: Record<string, string>, time: number | undefined]>([
  [{ Date: NOON }, Date.parse(NOON)],
  [{ Date: NOON, Age: '3600' }, undefined],
  [{ Date: 'soon' }, undefined],
  [{}, undefined],
])('the headers %o tell the time %s', async (headers, time) => {
  vi.stubGlobal('location', { href: 'https://game.example/' });
  vi.stubGlobal('fetch', async () => new Response(null, { headers }));
  const told = await pageServerTime(2000);
  expect(told && Math.round(told / 1000)).toBe(time && time / 1000);
});
