import type { Socket } from 'node:net';
import { duplexPair } from 'node:stream';
import { vi } from 'vitest';
import { type ClientOptions, WebSocket } from 'ws';
import { type MatchServer, startServer } from '../../server/server.ts';
import { runTick, TICKS_PER_SECOND } from '../../src/engine/clock.ts';
import type { Socket as GameSocket, OpenSocket } from '../../src/matches/net/serverConnection.ts';

/** Seconds that `timePassesUntil` waits. No match takes longer. */
const MAX_SECONDS = 600;

/**
 * Starts the match server with a clock that stands still, except in `passTime` and `timePassesUntil`. Call
 * `vi.useRealTimers` at the end of the test.
 */
export function startTestServer(maxMatches?: number): Promise<MatchServer> {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'performance'] });
  return startServer({ port: 0, maxMatches });
}

/** Opens a WebSocket to the server without a network, so that its messages need no time. */
export function connect({ http }: MatchServer, options?: ClientOptions): WebSocket {
  const createConnection = () => {
    const [here, there] = duplexPair();
    here.once('close', () => there.destroy());
    there.once('close', () => here.destroy());
    http.emit('connection', there);
    return here as Socket;
  };
  return new WebSocket('ws://server', { ...options, createConnection });
}

/** Opens connections to the server for the game's own client. */
export const openerFor =
  (server: MatchServer): OpenSocket =>
  () =>
    connect(server) as unknown as GameSocket;

/** Advances the clocks of the server and the game by one tick, and delivers all messages. */
async function passTick(): Promise<void> {
  vi.advanceTimersByTime(1000 / TICKS_PER_SECOND);
  runTick(() => {});
  await new Promise((done) => setImmediate(done));
}

export async function passTime(seconds: number): Promise<void> {
  for (let i = 0; i < TICKS_PER_SECOND * seconds; i++) await passTick();
}

/** Lets time pass until the condition is met. */
export async function timePassesUntil(isMet: () => boolean): Promise<void> {
  for (let i = 0; !isMet(); i++) {
    if (i > TICKS_PER_SECOND * MAX_SECONDS) throw new Error(`This has not happened within ${MAX_SECONDS} s: ${isMet}`);
    await passTick();
  }
}

/** Lets time pass until all promises are resolved. */
export async function timePassesFor<T>(...promises: Promise<T>[]): Promise<T[]> {
  let results: T[] | undefined;
  void Promise.all(promises).then((all) => {
    results = all;
  });
  await timePassesUntil(() => results !== undefined);
  return results!;
}
