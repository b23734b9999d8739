import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { type MatchServer, startServer } from '../../server/server.ts';
import { matchRoads } from '../../src/data/matches.ts';
import { sanitizeRoad } from '../../src/matches/core/entry.ts';
import type { Pushes } from '../../src/matches/net/protocol.ts';
import { ServerConnection } from '../../src/matches/net/serverConnection.ts';
import { open, phone, rules } from './simulatedPhone.ts';

let server: MatchServer;
beforeEach(async () => {
  server = await startServer({ port: 0, speed: 10 });
});
afterEach(() => server.close());

type Send = (action: string, msg?: unknown) => void;
/** Connects a client that can send anything. It continues as far as the battle by itself. */
function client(does: Record<string, (send: Send, data: never) => void> = {}, options = {}, build: unknown = rules) {
  const socket = new WebSocket(`ws://localhost:${server.port}`, options);
  const received: string[] = [];
  const send: Send = (action, msg = '') => socket.readyState === 1 && socket.send(JSON.stringify({ action, msg }));
  const usual: typeof does = {
    userInfo: () => send('player_ready', {}),
    gameBanPick: () => send('gameBPLoaded'),
    gameStart: () => send('gameLoaded'),
  };
  socket.on('error', () => {});
  socket.on('close', () => received.push('closed'));
  socket.on('open', () => send('login', { id: 9, name: 'x', rules: build }));
  socket.on('message', (text) => {
    const { action, msg } = JSON.parse(String(text));
    received.push(action);
    (does[action] ?? usual[action])?.(send, msg.data as never);
  });
  return { send, received, disconnect: () => socket.terminate() };
}

it('a road that leaves the field is not accepted', () => {
  const road1 = [1, 2, 3, 4, 5, 6]
    .map((y) => ({ x: 0, y }))
    .concat(
      [1, 2, 3, 4, 5].map((x) => ({ x, y: 6 })),
      { x: 5, y: 5 },
    );
  expect(sanitizeRoad({ road1 })).toBe(matchRoads[0]);
});

it('a player who falsely reports a victory loses', async () => {
  let me = 0;
  let told = false;
  client({
    gameBanPick(send, { index }: { index: number }) {
      me = index + 1;
      send('gameBPLoaded');
    },
    gameUpdate(send) {
      if (!told) send('game_end', { player: 3 - me });
      told = true;
    },
  });
  expect(await phone({ port: server.port, id: 1 })).toMatchObject({ won: true, end: { surrendered: true } });
});

it('matches that are out of sync are logged, even if the second report comes late', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  let first: Send;
  const does = {
    gameBanPick(send: Send, { index }: { index: number }) {
      if (index === 0) first = send;
      send('gameBPLoaded');
    },
    gameUpdate: (send: Send) => send === first && send('game_end', { player: 1, m: 'a' }),
    gameEnd: (send: Send) => send('game_end', { player: 1, m: 'b' }),
  };
  client(does);
  client(does);
  await expect
    .poll(() => warn.mock.calls, { timeout: 10_000 })
    .toEqual([['Two devices are out of sync: their checksums differ']]);
  warn.mockRestore();
});

it('only players with the same build are matched, even if others are between them in the queue', async () => {
  const seek = (build: unknown, lv: number) =>
    client({ userInfo: (send: Send) => send('player_ready', { lv }) }, {}, build);
  const otherBuild = seek('b', 2);
  const old = seek(null, 3);
  await expect.poll(() => [otherBuild.received, old.received]).toEqual([['userInfo'], ['userInfo']]);
  for (const { received } of [seek('a', 1), seek('a', 4)]) await expect.poll(() => received).toContain('findPlayer');
  const older = seek({ a: 1 }, 5);
  for (const { received } of [old, older]) await expect.poll(() => received).toContain('findPlayer');
  otherBuild.send('player_changeDanJi');
  await expect.poll(() => otherBuild.received).toEqual(['userInfo', 'playerChangeDanJi']);
});

it('a full server matches nobody, and reports how full it is', async () => {
  await server.close();
  server = await startServer({ port: 0, speed: 10, maxMatches: 1 });
  const full = async () => (await fetch(`http://localhost:${server.port}`)).json();
  const first = [client(), client()];
  for (const { received } of first) await expect.poll(() => received).toContain('findPlayer');
  const next = [client(), client(), client()];
  await expect.poll(full).toEqual({ players: 5, matches: 1 });
  await expect.poll(() => next.map(({ received }) => received)).toEqual(Array(3).fill(['userInfo']));
  next[0].send('player_changeDanJi');
  await expect.poll(() => next[0].received).toEqual(['userInfo', 'playerChangeDanJi']);
  first[0].send('player_leaveRoom');
  for (const { received } of next.slice(1)) await expect.poll(() => received).toContain('findPlayer');
});

it('a server that stops informs both players of a match', async () => {
  const players = [client(), client()];
  for (const { received } of players) await expect.poll(() => received, { timeout: 20_000 }).toContain('gameUpdate');
  await server.close();
  for (const { received } of players) await expect.poll(() => received.slice(-2)).toEqual(['errorOut', 'closed']);
});

it.each([
  ['one connection has broken', 1, ['left', 'won', 'cancelled']],
  ['both connections have broken at once', 2, ['cancelled', 'cancelled', 'cancelled']],
  [
    'both devices have changed networks, and their old connections are still open',
    0,
    ['cancelled', 'cancelled', 'cancelled'],
  ],
])('a player who missed the end of a match can ask for the result: %s', async (_, broken, ends) => {
  const matchIds: (string | undefined)[] = [];
  const players = [0, 1].map((index) =>
    client({
      gameStart(send, { match }: Pushes['gameStart']) {
        matchIds[index] = match;
        send('gameLoaded');
      },
    }),
  );
  for (const { received } of players) await expect.poll(() => received, { timeout: 20_000 }).toContain('gameUpdate');
  for (const { disconnect } of players.slice(0, broken)) disconnect();
  await expect.poll(() => server.rooms).toBe(broken ? 0 : 1);
  // Wait long enough for the next broken connection to count as a separate event.
  await new Promise((done) => setTimeout(done, 200));
  const answers = [...matchIds, 'of another server'].map(
    (about) =>
      new Promise((done) => {
        const asks = () => connection.send('login', { id: 0, name: '', match: about });
        const connection = new ServerConnection(open, `ws://localhost:${server.port}`, 0, asks, () => done('lost'));
        connection.handlers.userInfo = ({ left, won }) => done(won ? 'won' : left ? 'left' : 'cancelled');
      }),
  );
  expect(await Promise.all(answers)).toEqual(ends);
});

it('no player counts as gone after the server itself was suspended', async () => {
  const { received } = client();
  client();
  await expect.poll(() => received, { timeout: 20_000 }).toContain('gameUpdate');
  const now = performance.now.bind(performance);
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() + 4000);
  const before = received.length;
  await expect.poll(() => received.length).toBeGreaterThan(before + 60);
  expect(received).not.toContain('gameEnd');
  clock.mockRestore();
});

it.each([
  ['means a defeat if the opponent is still connected', true, 'gameEnd'],
  ['cancels the match if the opponent is silent, too', false, 'errorOut'],
])('a long silence of a player %s', async (_, isThere, end) => {
  const { received, send } = client();
  client();
  await expect.poll(() => received, { timeout: 20_000 }).toContain('gameUpdate');
  const talk = setInterval(() => isThere && send('game_report', {}), 100);
  await expect.poll(() => received, { timeout: 20_000 }).toContain(end);
  clearInterval(talk);
});

it('a match that no player ends is cancelled', async () => {
  await server.close();
  server = await startServer({ port: 0, speed: 50 });
  const [one, two] = [client(), client()];
  await expect.poll(() => one.received, { timeout: 20_000 }).toContain('gameUpdate');
  const talk = setInterval(() => {
    for (const { send } of [one, two]) send('game_report', {});
  }, 20);
  await expect.poll(() => server.rooms, { timeout: 30_000 }).toBe(0);
  clearInterval(talk);
}, 40_000);

it('a client that floods the server is disconnected', async () => {
  const { send, received } = client({ userInfo() {} });
  await expect.poll(() => received).toEqual(['userInfo']);
  for (let i = 0; i < 10_000; i++) send('game_report', {});
  await expect.poll(() => received).toEqual(['userInfo', 'closed']);
});

it('a disconnected player is not matched', async () => {
  const { received } = client({}, { autoPong: false });
  await expect.poll(() => received, { timeout: 20_000 }).toEqual(['userInfo', 'closed']);
  // The next player has to wait for another opponent.
  const next = client();
  const third = client();
  for (const one of [next, third]) await expect.poll(() => one.received, { timeout: 20_000 }).toContain('findPlayer');
});
