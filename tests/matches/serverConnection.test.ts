import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'vite';
import { afterEach, expect, it, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { startServer } from '../../server/server.ts';
import { resetClock, runTick } from '../../src/engine/clock.ts';
import { OnlineReferee } from '../../src/matches/net/onlineReferee.ts';
import type { Requests } from '../../src/matches/net/protocol.ts';
import { rulesHash } from '../../src/matches/net/rulesHash.ts';
import { addressOf, ServerConnection, type Socket } from '../../src/matches/net/serverConnection.ts';

afterEach(resetClock);

function openConnection() {
  const sent: string[] = [];
  const socket = { readyState: 1, send: (text: string) => sent.push(text), close() {} } as unknown as Socket;
  const connection = new ServerConnection(
    () => socket,
    'x',
    1,
    () => {},
    () => {},
  );
  return { socket, connection, sent };
}

test.each([
  ['play.example', 'wss://play.example:3002'],
  ['play.example:443', 'wss://play.example:443'],
  ['play.example/matches', 'wss://play.example/matches'],
  ['wss://play.example/matches', 'wss://play.example/matches'],
  ['ws://localhost:3002', 'ws://localhost:3002'],
])('the server setting %s connects to %s', (server, address) => {
  expect(addressOf(server)).toBe(address);
});

it('a silent connection counts as lost', () => {
  const { socket, connection } = openConnection();
  const online = new OnlineReferee(connection, { index: 0, name1: '', name2: '', lv1: 1, lv2: 1, zs1: [], zs2: [] });
  const ends: unknown[] = [];
  const tell = (end: unknown) => ends.push(end);
  online.listener = {
    bansChanged() {},
    countdown() {},
    battleStarts() {},
    frameArrived() {},
    ended: tell,
    cancelled: tell,
  };
  const seconds = (count: number) => {
    for (let i = 0; i < 60 * count; i++) runTick(() => {});
  };
  seconds(20);
  socket.onmessage!({ data: '{}' });
  seconds(20);
  expect(ends).toEqual([]);
  seconds(60);
  expect(ends).toEqual(['您掉线了']);
});

it('an answer is passed to its request, a refusal is only logged', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { socket, connection, sent } = openConnection();
  const answers: unknown[] = [];
  for (const name of ['a', 'b']) connection.send('gameLoaded', '', (answer) => answers.push([name, answer]));
  const [first, second] = sent.map((text) => JSON.parse(text).requestId);
  const say = (requestId: number, msg: object) => socket.onmessage!({ data: JSON.stringify({ requestId, msg }) });
  say(second, { state: 1, data: 5 });
  say(first, { state: 0, msg: 'no' });
  for (const requestId of [first, second]) say(requestId, { state: 1 });
  expect([answers, warn.mock.calls]).toEqual([[['b', { state: 1, data: 5 }]], [['[request error]: no']]]);
  warn.mockRestore();
});

/**
 * Lets two players meet on the server at this port. Player 1 reports a result as soon as the battle begins. Returns the
 * result that the server sends to each player.
 */
function playMatch(port: number, report: Partial<Requests['game_end']>): Promise<unknown[]> {
  const open = (address: string) => new WebSocket(address) as unknown as Socket;
  const play = (id: number) =>
    new Promise((done) => {
      let player = 0;
      const login = () => connection.send('login', { id, name: '', rules: rulesHash });
      const connection = new ServerConnection(open, `ws://localhost:${port}`, id, login, () => done('lost'));
      connection.handlers = {
        userInfo: () => connection.send('player_ready', {} as Requests['player_ready']),
        gameBanPick({ index }) {
          player = index + 1;
          connection.send('gameBPLoaded', '');
        },
        waitBP: () => connection.send('playerBanPickOk', ''),
        gameStart: () => connection.send('gameLoaded', ''),
        gameUpdate: () => player === 1 && connection.send('game_end', report as Requests['game_end']),
        gameEnd: done,
      };
    });
  return Promise.all([play(1), play(2)]);
}

it('two players meet on the match server, and one surrenders', async () => {
  const server = await startServer({ port: 0 });
  const surrender = { player: 1, isRenshu: true } as const;
  expect(await playMatch(server.port, surrender)).toEqual([surrender, surrender]);
  await server.close();
});

it('the built server runs without packages, and replays a match to check a false victory', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'server-'));
  await build({ configFile: 'server/vite.config.ts', logLevel: 'error', build: { outDir: folder } });
  const server = spawn(process.execPath, ['server.mjs'], { cwd: folder, env: { PORT: '0' } });
  onTestFinished(async () => {
    server.kill();
    await rm(folder, { recursive: true });
  });
  const [message] = await once(server.stdout, 'data');
  const defeat = { player: 1, taopao: true, showEnd: true };
  expect(await playMatch(Number(/\d+/.exec(message)), { player: 2 })).toEqual([defeat, defeat]);
  server.kill();
  expect(await once(server, 'exit')).toEqual([0, null]);
});
