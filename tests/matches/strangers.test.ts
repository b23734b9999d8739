import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { type MatchServer, startServer } from '../../server/server.ts';
import { matchRoads } from '../../src/data/matches.ts';
import { sanitizeRoad } from '../../src/matches/core/entry.ts';
import type { Pushes } from '../../src/matches/net/protocol.ts';
import { ServerConnection } from '../../src/matches/net/serverConnection.ts';
import { open, phone, rules } from './phones.ts';

let server: MatchServer;
beforeEach(async () => {
  server = await startServer({ port: 0, speed: 10 });
});
afterEach(() => server.close());

type Say = (action: string, msg?: unknown) => void;
/** Connects a client that can send anything. It continues as far as the battle by itself. */
function stranger(does: Record<string, (say: Say, data: never) => void> = {}, options = {}, build: unknown = rules) {
  const socket = new WebSocket(`ws://localhost:${server.port}`, options);
  const heard: string[] = [];
  const say: Say = (action, msg = '') => socket.readyState === 1 && socket.send(JSON.stringify({ action, msg }));
  const usual: typeof does = {
    userInfo: () => say('player_ready', {}),
    gameBanPick: () => say('gameBPLoaded'),
    gameStart: () => say('gameLoaded'),
  };
  socket.on('error', () => {});
  socket.on('close', () => heard.push('closed'));
  socket.on('open', () => say('login', { id: 9, name: 'x', rules: build }));
  socket.on('message', (text) => {
    const { action, msg } = JSON.parse(String(text));
    heard.push(action);
    (does[action] ?? usual[action])?.(say, msg.data as never);
  });
  return { say, heard, hangUp: () => socket.terminate() };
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
  stranger({
    gameBanPick(say, { index }: { index: number }) {
      me = index + 1;
      say('gameBPLoaded');
    },
    gameUpdate(say) {
      if (!told) say('game_end', { player: 3 - me });
      told = true;
    },
  });
  expect(await phone({ port: server.port, id: 1 })).toMatchObject({ won: true, end: { surrendered: true } });
});

it('matches that are out of sync are logged, even if the second report comes late', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  let first: Say;
  const does = {
    gameBanPick(say: Say, { index }: { index: number }) {
      if (index === 0) first = say;
      say('gameBPLoaded');
    },
    gameUpdate: (say: Say) => say === first && say('game_end', { player: 1, m: 'a' }),
    gameEnd: (say: Say) => say('game_end', { player: 1, m: 'b' }),
  };
  stranger(does);
  stranger(does);
  await expect
    .poll(() => warn.mock.calls, { timeout: 10_000 })
    .toEqual([['Two devices are out of sync: their checksums differ']]);
  warn.mockRestore();
});

it('only players with the same build are matched, even if others are between them in the queue', async () => {
  const seek = (build: unknown, lv: number) =>
    stranger({ userInfo: (say: Say) => say('player_ready', { lv }) }, {}, build);
  const strange = seek('b', 2);
  const old = seek(null, 3);
  await expect.poll(() => [strange.heard, old.heard]).toEqual([['userInfo'], ['userInfo']]);
  for (const { heard } of [seek('a', 1), seek('a', 4)]) await expect.poll(() => heard).toContain('findPlayer');
  const older = seek({ a: 1 }, 5);
  for (const { heard } of [old, older]) await expect.poll(() => heard).toContain('findPlayer');
  strange.say('player_changeDanJi');
  await expect.poll(() => strange.heard).toEqual(['userInfo', 'playerChangeDanJi']);
});

it('a full server matches nobody, and reports how full it is', async () => {
  await server.close();
  server = await startServer({ port: 0, speed: 10, maxMatches: 1 });
  const full = async () => (await fetch(`http://localhost:${server.port}`)).json();
  const first = [stranger(), stranger()];
  for (const { heard } of first) await expect.poll(() => heard).toContain('findPlayer');
  const next = [stranger(), stranger(), stranger()];
  await expect.poll(full).toEqual({ players: 5, matches: 1 });
  await expect.poll(() => next.map(({ heard }) => heard)).toEqual(Array(3).fill(['userInfo']));
  next[0].say('player_changeDanJi');
  await expect.poll(() => next[0].heard).toEqual(['userInfo', 'playerChangeDanJi']);
  first[0].say('player_leaveRoom');
  for (const { heard } of next.slice(1)) await expect.poll(() => heard).toContain('findPlayer');
});

it('a server that stops informs both players of a match', async () => {
  const players = [stranger(), stranger()];
  for (const { heard } of players) await expect.poll(() => heard, { timeout: 20_000 }).toContain('gameUpdate');
  await server.close();
  for (const { heard } of players) await expect.poll(() => heard.slice(-2)).toEqual(['errorOut', 'closed']);
});

it.each([
  ['one line has broken', 1, ['left', 'won', 'cancelled']],
  ['both lines have broken at once', 2, ['cancelled', 'cancelled', 'cancelled']],
  ['both phones have another network, and their old lines still stand', 0, ['cancelled', 'cancelled', 'cancelled']],
])('a player who missed the end of a match can ask for the result: %s', async (_, broken, ends) => {
  const marks: (string | undefined)[] = [];
  const players = [0, 1].map((index) =>
    stranger({
      gameStart(say, { match }: Pushes['gameStart']) {
        marks[index] = match;
        say('gameLoaded');
      },
    }),
  );
  for (const { heard } of players) await expect.poll(() => heard, { timeout: 20_000 }).toContain('gameUpdate');
  for (const { hangUp } of players.slice(0, broken)) hangUp();
  await expect.poll(() => server.rooms).toBe(broken ? 0 : 1);
  // Wait long enough for the next broken connection to count as a separate event.
  await new Promise((done) => setTimeout(done, 200));
  const answers = [...marks, 'of another server'].map(
    (about) =>
      new Promise((done) => {
        const asks = () => line.send('login', { id: 0, name: '', match: about });
        const line = new ServerConnection(open, `ws://localhost:${server.port}`, 0, asks, () => done('lost'));
        line.handlers.userInfo = ({ left, won }) => done(won ? 'won' : left ? 'left' : 'cancelled');
      }),
  );
  expect(await Promise.all(answers)).toEqual(ends);
});

it('no player counts as gone after the server itself was suspended', async () => {
  const { heard } = stranger();
  stranger();
  await expect.poll(() => heard, { timeout: 20_000 }).toContain('gameUpdate');
  const now = performance.now.bind(performance);
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() + 4000);
  const before = heard.length;
  await expect.poll(() => heard.length).toBeGreaterThan(before + 60);
  expect(heard).not.toContain('gameEnd');
  clock.mockRestore();
});

it.each([
  ['loses a match where the other one is there', true, 'gameEnd'],
  ['calls it off where he is silent, too', false, 'errorOut'],
])('a long silence %s', async (_, isThere, end) => {
  const { heard, say } = stranger();
  stranger();
  await expect.poll(() => heard, { timeout: 20_000 }).toContain('gameUpdate');
  const talk = setInterval(() => isThere && say('game_report', {}), 100);
  await expect.poll(() => heard, { timeout: 20_000 }).toContain(end);
  clearInterval(talk);
});

it('a match that no player ends is cancelled', async () => {
  await server.close();
  server = await startServer({ port: 0, speed: 50 });
  const [one, two] = [stranger(), stranger()];
  await expect.poll(() => one.heard, { timeout: 20_000 }).toContain('gameUpdate');
  const talk = setInterval(() => {
    for (const { say } of [one, two]) say('game_report', {});
  }, 20);
  await expect.poll(() => server.rooms, { timeout: 30_000 }).toBe(0);
  clearInterval(talk);
}, 40_000);

it('a client that floods the server is disconnected', async () => {
  const { say, heard } = stranger({ userInfo() {} });
  await expect.poll(() => heard).toEqual(['userInfo']);
  for (let i = 0; i < 10_000; i++) say('game_report', {});
  await expect.poll(() => heard).toEqual(['userInfo', 'closed']);
});

it('a disconnected player is not matched', async () => {
  const { heard } = stranger({}, { autoPong: false });
  await expect.poll(() => heard, { timeout: 20_000 }).toEqual(['userInfo', 'closed']);
  // The next player has to wait for another opponent.
  const next = stranger();
  const third = stranger();
  for (const one of [next, third]) await expect.poll(() => one.heard, { timeout: 20_000 }).toContain('findPlayer');
});
