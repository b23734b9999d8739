import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { MatchServer } from '../../server/server.ts';
import { matchRoads, matchSetup } from '../../src/data/matches.ts';
import { after, every, resetClock } from '../../src/engine/clock.ts';
import { sanitizeRoad } from '../../src/matches/core/entry.ts';
import type { Pushes } from '../../src/matches/net/protocol.ts';
import { rulesHash } from '../../src/matches/net/rulesHash.ts';
import { ServerConnection } from '../../src/matches/net/serverConnection.ts';
import { phone } from './simulatedPhone.ts';
import { connect, openerFor, passTime, startTestServer, timePassesFor, timePassesUntil } from './testServer.ts';

let server: MatchServer;
beforeEach(async () => {
  server = await startTestServer();
});
afterEach(async () => {
  await server.close();
  vi.useRealTimers();
  resetClock();
});

type Send = (action: string, msg?: unknown) => void;
type Replies = Record<string, (send: Send, data: never) => void>;

/** Connects a client that can send anything. It continues as far as the battle by itself. */
function client(replies: Replies = {}, { rules = 'a' as unknown, socket = connect(server) } = {}) {
  const received: string[] = [];
  const send: Send = (action, msg = '') => socket.readyState === 1 && socket.send(JSON.stringify({ action, msg }));
  const usual: Replies = {
    userInfo: () => send('player_ready', {}),
    gameBanPick: () => send('gameBPLoaded'),
    gameStart: () => send('gameLoaded'),
  };
  socket.on('error', () => {});
  socket.on('close', () => received.push('closed'));
  socket.on('open', () => send('login', { id: 9, name: 'x', rules }));
  socket.on('message', (text) => {
    const { action, msg } = JSON.parse(String(text));
    received.push(action);
    (replies[action] ?? usual[action])?.(send, msg.data as never);
  });
  return { send, received, disconnect: () => socket.terminate() };
}

/** Lets time pass until all clients have received a message. */
const allReceive = (clients: readonly { received: string[] }[], action: string) =>
  timePassesUntil(() => clients.every(({ received }) => received.includes(action)));

it.each([
  ['leaves the field', '01 02 03 04 05 06 16 26 36 46 56 55'],
  ['returns to the start', '01 00 01 02 12 22 23 24 34 44 54 55'],
])('a road that %s is not accepted', (_, cells) => {
  const road1 = cells.split(' ').map(([x, y]) => ({ x: Number(x), y: Number(y) }));
  expect(sanitizeRoad({ road1 })).toBe(matchRoads[0]);
});

it('a player who falsely reports a victory loses', async () => {
  let me = 0;
  let hasReported = false;
  const replies = {
    gameBanPick(send: Send, { index }: { index: number }) {
      me = index + 1;
      send('gameBPLoaded');
    },
    gameUpdate(send: Send) {
      if (!hasReported) send('game_end', { player: 3 - me });
      hasReported = true;
    },
  };
  client(replies, { rules: rulesHash });
  const opponent = phone({ server, id: 1 });
  await timePassesUntil(() => hasReported);
  await passTime(5);
  // Now the server replays the match. The clock stands still meanwhile.
  expect(await opponent).toMatchObject({ won: true, end: { surrendered: true } });
});

it('matches that are out of sync are logged, even if the second report comes late', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  let first: Send;
  const replies = {
    gameBanPick(send: Send, { index }: { index: number }) {
      if (index === 0) first = send;
      send('gameBPLoaded');
    },
    gameUpdate: (send: Send) => send === first && send('game_end', { player: 1, m: 'a' }),
    gameEnd: (send: Send) => send('game_end', { player: 1, m: 'b' }),
  };
  const players = [client(replies), client(replies)];
  await allReceive(players, 'gameEnd');
  await passTime(1);
  expect(warn.mock.calls).toEqual([['Two devices are out of sync: their checksums differ']]);
  warn.mockRestore();
});

it('only players with the same build are matched, even if others are between them in the queue', async () => {
  const seek = (build: unknown, lv: number) =>
    client({ userInfo: (send: Send) => send('player_ready', { lv }) }, { rules: build });
  const otherBuild = seek('b', 2);
  const old = seek(null, 3);
  await passTime(5);
  expect([otherBuild.received, old.received]).toEqual([['userInfo'], ['userInfo']]);
  await allReceive([seek('a', 1), seek('a', 4)], 'findPlayer');
  await allReceive([old, seek({ a: 1 }, 5)], 'findPlayer');
  otherBuild.send('player_changeDanJi');
  await passTime(5);
  expect(otherBuild.received).toEqual(['userInfo', 'playerChangeDanJi']);
});

it('two players get their battle although a third one keeps leaving before it and joins again', async () => {
  const annoy = () => {
    const { disconnect } = client({
      gameBanPick() {
        disconnect();
        after(0.05, annoy);
      },
    });
  };
  /** Looks for an opponent, like a game that needs a second to search again. Resolves when the battle begins. */
  const play = (search: string) =>
    new Promise((begun) => {
      const seek = () => {
        const { disconnect } = client({
          userInfo: (send) => send('player_ready', { search }),
          playerLeaveRoom() {
            disconnect();
            after(1, seek);
          },
          gameUpdate: begun,
        });
      };
      seek();
    });
  annoy();
  const first = play('a');
  await passTime(3);
  let seconds = 0;
  const stopClock = every(1, () => seconds++);
  await timePassesFor(first, play('b'));
  stopClock();
  // The bans and the countdown take 19 seconds of this.
  expect(seconds).toBeLessThan(26);
});

it('a full server matches nobody, and reports how full it is', async () => {
  await server.close();
  server = await startTestServer(1);
  const first = [client(), client()];
  await allReceive(first, 'findPlayer');
  const next = [client(), client(), client()];
  await passTime(5);
  expect(next.map(({ received }) => received)).toEqual(Array(3).fill(['userInfo']));
  const status = await fetch(`http://localhost:${server.port}`);
  expect(await status.json()).toEqual({ players: 5, matches: 1 });
  next[0].send('player_changeDanJi');
  await allReceive([next[0]], 'playerChangeDanJi');
  first[0].send('player_leaveRoom');
  await allReceive(next.slice(1), 'findPlayer');
});

it('a server that stops informs both players of a match', async () => {
  const players = [client(), client()];
  await allReceive(players, 'gameUpdate');
  await server.close();
  await allReceive(players, 'closed');
  for (const { received } of players) expect(received.slice(-2)).toEqual(['errorOut', 'closed']);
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
  await allReceive(players, 'gameUpdate');
  for (const { disconnect } of players.slice(0, broken)) disconnect();
  // Wait long enough for the next broken connection to count as a separate event.
  await passTime(2);
  expect(server.rooms).toBe(broken ? 0 : 1);
  const answers = [...matchIds, 'of another server'].map(
    (match) =>
      new Promise((done) => {
        const ask = () => connection.send('login', { id: 0, name: '', match });
        const connection = new ServerConnection(openerFor(server), '', 0, ask, () => done('lost'));
        connection.handlers.userInfo = ({ left, won }) => done(won ? 'won' : left ? 'left' : 'cancelled');
      }),
  );
  expect(await timePassesFor(...answers)).toEqual(ends);
});

it('no player counts as gone after the server itself was suspended', async () => {
  const players = [client(), client()];
  await allReceive(players, 'gameUpdate');
  const now = performance.now.bind(performance);
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => now() + 40_000);
  const before = players[0].received.length;
  await passTime(2);
  expect(players[0].received.slice(before)).toEqual(Array(players[0].received.length - before).fill('gameUpdate'));
  expect(players[0].received.length).toBeGreaterThan(before + 60);
  clock.mockRestore();
});

it.each([
  ['means a defeat if the opponent is still connected', true, 'gameEnd'],
  ['cancels the match if the opponent is silent, too', false, 'errorOut'],
])('a long silence of a player %s', async (_, isThere, end) => {
  const [player, opponent] = [client(), client()];
  await allReceive([player, opponent], 'gameUpdate');
  const reports = setInterval(() => isThere && player.send('game_report', {}), 1000);
  await passTime(25);
  expect(server.rooms).toBe(1);
  await passTime(10);
  expect([player.received.at(-1), opponent.received.at(-1), server.rooms]).toEqual([end, end, 0]);
  clearInterval(reports);
});

it('a match that no player ends is cancelled', async () => {
  const players = [client(), client()];
  await allReceive(players, 'gameUpdate');
  const reports = setInterval(() => {
    for (const { send } of players) send('game_report', {});
  }, 1000);
  await passTime(matchSetup.timeLimit);
  expect(server.rooms).toBe(1);
  await passTime(60);
  expect(players.map(({ received }) => received.at(-1))).toEqual(['errorOut', 'errorOut']);
  clearInterval(reports);
});

it('a client that floods the server is disconnected', async () => {
  const { send, received } = client({ userInfo() {} });
  await passTime(1);
  expect(received).toEqual(['userInfo']);
  for (let i = 0; i < 10_000; i++) send('game_report', {});
  await passTime(1);
  expect(received).toEqual(['userInfo', 'closed']);
});

it('a disconnected player is not matched', async () => {
  const { received } = client({}, { socket: connect(server, { autoPong: false }) });
  await passTime(15);
  expect(received).toEqual(['userInfo', 'closed']);
  // The next player has to wait for another opponent.
  const next = client();
  await passTime(1);
  expect(next.received).toEqual(['userInfo']);
  await allReceive([next, client()], 'findPlayer');
});
