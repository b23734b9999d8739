import { afterEach, expect, it } from 'vitest';
import { resetClock, runTick } from '../../src/engine/clock.ts';
import { Line, type Socket } from '../../src/matches/net/line.ts';
import { Online } from '../../src/matches/net/online.ts';

afterEach(resetClock);

it('notices a line that says nothing any more', () => {
  const socket = { readyState: 1, send() {}, close() {} } as unknown as Socket;
  const line = new Line(
    () => socket,
    'x',
    1,
    () => {},
    () => {},
  );
  const online = new Online(line, { index: 0, name1: '', name2: '', lv1: 1, lv2: 1, zs1: [], zs2: [] });
  const told: unknown[] = [];
  const tell = (what: unknown) => told.push(what);
  online.listener = { bans() {}, count() {}, begins() {}, frame() {}, ends: tell, breaks: tell };
  const seconds = (count: number) => {
    for (let i = 0; i < 60 * count; i++) runTick(() => {});
  };
  seconds(20);
  socket.onmessage!({ data: '{}' });
  seconds(20);
  expect(told).toEqual([]);
  seconds(60);
  expect(told).toEqual(['您掉线了']);
});
