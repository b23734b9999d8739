import { afterEach, beforeEach, expect, it, test } from 'vitest';
import { WebSocket } from 'ws';
import { type MatchServer, startServer } from '../../server/server.ts';
import { phone } from './simulatedPhone.ts';

const SPEED = 10;
let server: MatchServer;
let port: number;

beforeEach(async () => {
  server = await startServer({ port: 0, speed: SPEED });
  port = server.port;
});
afterEach(() => server.close());

test('both devices have the same state at every frame, even if one was in the background for ten seconds', async () => {
  const matches = Array.from({ length: 10 }, async (_, index) => {
    const stars = { lv: 1000 * (index + 1) };
    const [one, two] = await Promise.all([
      phone({ port, id: 2 * index + 1, entry: stars }),
      phone({ port, id: 2 * index + 2, entry: stars, hidden: [1200, 1800] }),
    ]);
    const frames = Math.min(one.sums.length, two.sums.length);
    const apart = one.sums.slice(0, frames).findIndex((sum, frame) => sum !== two.sums[frame]);
    return { apart, long: frames > 1800, same: JSON.stringify(one.end) === JSON.stringify(two.end) };
  });
  expect(await Promise.all(matches)).toEqual(Array(10).fill({ apart: -1, long: true, same: true }));
  expect(server.rooms).toBe(0);
});

it.each([
  ['coming', '对方已离开'],
  ['banning', '对方已离开'],
  ['loading', '对方已离开'],
  ['battle', 'won'],
] as const)('nobody waits for a disconnected opponent (phase: %s)', async (breaks, end) => {
  const [gone, left] = await Promise.all([phone({ port, id: 1, breaks }), phone({ port, id: 2, entry: { lv: 2 } })]);
  expect([gone.end, left.won ? 'won' : left.end, server.rooms]).toEqual(['gone', end, 0]);
});

test('a beaten player loses even if their game is hidden and the winner has disconnected', async () => {
  const phones = await Promise.all([1, 2].map((id) => phone({ port, id, breaks: 'end' })));
  const loser = phones.find(({ end }) => end !== 'gone');
  expect([loser?.won, loser?.end]).toEqual([false, expect.objectContaining({ surrendered: false })]);
});

it('the server survives floods, invalid messages and lost connections', async () => {
  const sockets = Array.from({ length: 20 }, () => new WebSocket(`ws://localhost:${port}`));
  await Promise.all(sockets.map((socket) => new Promise((done) => socket.once('open', done))));
  const nonsense = ['', '{', 'null', '[]', '{"action":"__proto__"}', '{"action":"player_ready","msg":{"map":1}}'];
  nonsense.push('{"action":"login","msg":{"id":{"toString":0,"valueOf":0}}}');
  for (const [index, socket] of sockets.entries()) {
    for (let i = 0; i < 500; i++) socket.send(nonsense[i % nonsense.length]);
    socket.send(JSON.stringify({ action: 'login', msg: { id: 'x', name: {} } }));
    socket.send(JSON.stringify({ action: 'player_ready', msg: { lv: 500 } }));
    if (index % 2) socket.terminate();
  }
  const found = await Promise.all([phone({ port, id: 1, breaks: 'battle' }), phone({ port, id: 2 })]);
  expect(found[1].end).toMatchObject({ surrendered: true });
  for (const socket of sockets) socket.terminate();
});
