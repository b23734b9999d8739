import { afterEach, beforeEach, expect, it, test, vi } from 'vitest';
import type { MatchServer } from '../../server/server.ts';
import { resetClock } from '../../src/engine/clock.ts';
import { phone } from './simulatedPhone.ts';
import { connect, passTime, startTestServer, timePassesFor } from './testServer.ts';

/** Number of matches to simulate. A fault in a single kind of cannon shows in about two of three matches. */
const MATCHES = 5;
/** Simulating them on two devices each takes ten seconds, and much longer on a busy machine. */
const SIMULATION_TIMEOUT = 400_000;

let server: MatchServer;

beforeEach(async () => {
  server = await startTestServer();
});
afterEach(async () => {
  await server.close();
  vi.useRealTimers();
  resetClock();
});

test(
  'both devices have the same state at every frame, even if one was in the background for ten seconds',
  async () => {
    const phones = Array.from({ length: MATCHES }, (_, index) => {
      const entry = { lv: 1000 * (index + 1) };
      return [
        phone({ server, id: 2 * index + 1, entry }),
        phone({ server, id: 2 * index + 2, entry, hidden: [1200, 1800] }),
      ];
    });
    const results = await timePassesFor(...phones.map((pair) => Promise.all(pair)));
    const matches = results.map(([one, two]) => {
      const frames = Math.min(one.sums.length, two.sums.length);
      const apart = one.sums.slice(0, frames).findIndex((sum, frame) => sum !== two.sums[frame]);
      return { apart, long: frames > 1800, same: JSON.stringify(one.end) === JSON.stringify(two.end) };
    });
    expect(matches).toEqual(Array(MATCHES).fill({ apart: -1, long: true, same: true }));
    expect(server.rooms).toBe(0);
  },
  SIMULATION_TIMEOUT,
);

it.each([
  ['entering', '对方已离开'],
  ['banning', '对方已离开'],
  ['loading', '对方已离开'],
  ['battle', 'won'],
] as const)('nobody waits for a disconnected opponent (phase: %s)', async (breaks, end) => {
  const opponent = phone({ server, id: 1 });
  await timePassesFor(phone({ server, id: 2, breaks }));
  await passTime(0.1);
  expect(server.rooms).toBe(0);
  const result = await opponent;
  expect(result.won ? 'won' : result.end).toBe(end);
});

test('a beaten player loses even if their game is hidden and the winner has disconnected', async () => {
  const phones = [1, 2].map((id) => phone({ server, id, breaks: 'end' }));
  await timePassesFor(Promise.race(phones));
  await passTime(5);
  // Now the server replays the match. The clock stands still meanwhile.
  const loser = (await Promise.all(phones)).find(({ end }) => end !== 'gone');
  expect([loser?.won, loser?.end]).toEqual([false, expect.objectContaining({ surrendered: false })]);
});

it('the server survives floods, invalid messages and lost connections', async () => {
  const sockets = Array.from({ length: 20 }, () => connect(server));
  await Promise.all(sockets.map((socket) => new Promise((done) => socket.once('open', done))));
  const nonsense = ['', '{', 'null', '[]', '{"action":"__proto__"}', '{"action":"player_ready","msg":{"map":1}}'];
  nonsense.push('{"action":"login","msg":{"id":{"toString":0,"valueOf":0}}}');
  for (const [index, socket] of sockets.entries()) {
    for (let i = 0; i < 500; i++) socket.send(nonsense[i % nonsense.length]);
    socket.send(JSON.stringify({ action: 'login', msg: { id: 'x', name: {} } }));
    socket.send(JSON.stringify({ action: 'player_ready', msg: { lv: 500 } }));
    if (index % 2) socket.terminate();
  }
  const found = await timePassesFor(phone({ server, id: 1, breaks: 'battle' }), phone({ server, id: 2 }));
  expect(found[1].end).toMatchObject({ surrendered: true });
  for (const socket of sockets) socket.terminate();
});
