import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { isRecord } from '../src/core/shape.ts';
import { matchSetup } from '../src/data/matches.ts';
import { checkEntry } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';
import { type Pushes, pushText } from '../src/matches/net/protocol.ts';
import { Clock } from './clock.ts';
import { type Guest, Room, SAME_FAILURE_MS } from './room.ts';

/** Maximum size of a message in bytes. The longest message contains a player's loadout. */
const LONGEST = 8192;
/**
 * Rate limit: messages that a device may send at once, and per second after that. A moving finger sends 60 per second.
 */
const BURST = 1800;
const RATE = 120;
/** Unsent bytes at which a device counts as disconnected. */
const MOST_UNSENT = 1 << 20;
/** Seconds without an answer after which a connection is dead. */
const GONE = 8;
/** WebSocket close code for a shutdown, and milliseconds that clients have to close their connections. */
const GOING_AWAY = 1001;
const FAREWELL = 1000;
/** Maximum difference in stars between two opponents, and by how much it grows per second of waiting. */
const NEAR = 10;
const FARTHER = 5;
/** Number of matches whose frames one CPU core can send on time. */
const MOST_MATCHES = 500;

/** A connected device. It sets its name once, at login; names in later messages are ignored. */
class Client implements Guest {
  readonly socket: WebSocket;
  entry = checkEntry(undefined);
  name = '';
  /** Hash of the rules that the device uses. Old versions of the game send none and can play each other. */
  rules = '';
  id = 0;
  /** The latest room. It still receives reports after the match is over. */
  room: Room | undefined;
  player: PlayerNumber = 1;
  match = '';
  since = 0;
  /** Seconds without an answer to a ping. Only counted outside of matches. */
  silent = 0;
  #left = BURST;
  #unheard = 0;
  #refilled: number;

  constructor(socket: WebSocket, now: number) {
    this.socket = socket;
    this.#refilled = now;
  }

  say(text: string): void {
    if (this.socket.readyState !== this.socket.OPEN) return;
    if (this.socket.bufferedAmount > MOST_UNSENT) this.socket.terminate();
    else this.socket.send(text);
  }

  push<Action extends keyof Pushes>(action: Action, data: Pushes[Action]): void {
    this.say(pushText(action, data));
  }

  get plays(): boolean {
    return this.room !== undefined && !this.room.over;
  }

  /**
   * Applies the rate limit: returns false if a message must be ignored, and disconnects devices that keep exceeding it.
   */
  mayTalk(now: number): boolean {
    this.#left = Math.min(BURST, this.#left + ((now - this.#refilled) * RATE) / 1000);
    this.#refilled = now;
    if (this.#left >= 1) {
      this.#left--;
      return true;
    }
    if (++this.#unheard > BURST) this.socket.terminate();
    return false;
  }
}

export interface MatchServer {
  readonly port: number;
  readonly rooms: number;
  close(): Promise<void>;
}

export interface ServerOptions {
  port: number;
  /** Address to listen on. Default: all addresses of the machine. */
  host?: string;
  /** Once this many matches are running, new players get the computer as their opponent. */
  maxMatches?: number;
  /** Makes time run faster, for tests. */
  speed?: number;
}

/** Starts the server that brings players together and runs their matches. */
export async function startServer({
  port,
  host,
  maxMatches = MOST_MATCHES,
  speed = 1,
}: ServerOptions): Promise<MatchServer> {
  const clock = new Clock(speed);
  const since = Date.now();
  /** Prefix of all match ids of this run. Other servers and earlier runs have other prefixes. */
  const mark = randomUUID();
  /** Loser of each match, by match number: 0 if there is none, undefined while the match is running. */
  const losers: (PlayerNumber | 0 | undefined)[] = [];
  const rooms = new Set<Room>();
  const visitors = new Set<Client>();
  const waiting = new Set<Client>();
  /** Status for load balancers and monitoring: answers every HTTP request with the number of players and matches. */
  const web = createServer((_, answer) => {
    answer.setHeader('Content-Type', 'application/json').setHeader('Cache-Control', 'no-store');
    answer.end(JSON.stringify({ players: visitors.size, matches: rooms.size }));
  });
  const sockets = new WebSocketServer({ server: web, maxPayload: LONGEST });

  /** Stops the frame timer. The timer only runs while there are matches, because it keeps the CPU awake. */
  let stopPumping = (): void => {};
  function pump(): void {
    const now = clock.now();
    for (const room of rooms) room.pump(now);
  }

  /** Pairs waiting players of similar rank. Both must use the same rules, or their devices would get out of sync. */
  function pair(): void {
    const now = clock.now();
    const reach = ({ since }: Client) => NEAR + (FARTHER * (now - since)) / 1000;
    const byRules = ({ rules: a }: Client, { rules: b }: Client) => (a < b ? -1 : Number(a > b));
    const line = [...waiting].sort((a, b) => byRules(a, b) || a.entry.lv - b.entry.lv);
    for (let at = 0; at + 1 < line.length && rooms.size < maxMatches; at++) {
      const [one, two] = [line[at], line[at + 1]];
      if (one.rules !== two.rules) continue;
      if (two.entry.lv - one.entry.lv > Math.max(reach(one), reach(two))) continue;
      at++;
      meet(one, two);
    }
  }

  function meet(...met: [Client, Client]): void {
    // Choose player 1 at random: they ban first and lose a complete tie.
    const [one, two] = Math.random() < 0.5 ? met : met.reverse();
    for (const [visitor, other] of [
      [one, two],
      [two, one],
    ]) {
      waiting.delete(visitor);
      visitor.push('findPlayer', { playerId: other.id });
    }
    const number = losers.push(undefined) - 1;
    const room = new Room(one, two, clock, (loser) => {
      losers[number] = loser ?? 0;
      rooms.delete(room);
      if (rooms.size === 0) stopPumping();
    });
    if (rooms.size === 0) stopPumping = clock.often(pump);
    rooms.add(room);
    for (const [player, visitor] of [
      [1, one],
      [2, two],
    ] as const) {
      visitor.room = room;
      visitor.player = player;
      visitor.match = `${mark}-${number}-${player}-${randomUUID()}`;
    }
  }

  /**
   * Returns how a match has ended for the player with this match id. Asking while it is running means that the player
   * has left it.
   */
  function endOf(match: string): Pick<Pushes['userInfo'], 'left' | 'won'> {
    const [number, player] = match
      .slice(mark.length + 1)
      .split('-')
      .map(Number);
    const loser = losers[number] ?? player;
    return { left: loser === player, won: loser > 0 && loser !== player };
  }

  function hear(visitor: Client, action: string, msg: unknown): void {
    if (action === 'login' && isRecord(msg) && !visitor.id) {
      visitor.id = Math.max(1, Math.floor(Number(msg.id)) || 1);
      visitor.name = String(msg.name).slice(0, 100);
      if (typeof msg.rules === 'string') visitor.rules = msg.rules.slice(0, 100);
      const { match } = msg;
      if (typeof match === 'string' && match.startsWith(mark)) {
        // After changing networks, a device can't close its old connection itself.
        for (const one of visitors) if (one.match === match) one.socket.terminate();
        // Wait before answering: if the network is the cause, the opponent's connection breaks within this time, too.
        clock.after(SAME_FAILURE_MS, () => visitor.push('userInfo', { canEnter: true, since, ...endOf(match) }));
      } else visitor.push('userInfo', { canEnter: true, since, left: false });
    } else if (!visitor.id) return;
    else if (visitor.room && (visitor.plays || action === 'game_end')) {
      if (action === 'player_leaveRoom') visitor.room.leave(visitor.player);
      else visitor.room.hear(visitor.player, action, msg);
    } else if (action === 'player_ready' && !waiting.has(visitor)) {
      visitor.entry = checkEntry({ ...(isRecord(msg) && msg), name: visitor.name }, visitor.id);
      visitor.since = clock.now();
      waiting.add(visitor);
      pair();
    } else if (action === 'player_changeDanJi' && waiting.delete(visitor)) {
      visitor.push('playerChangeDanJi', matchSetup);
    } else if (action === 'player_leaveRoom') waiting.delete(visitor);
  }

  sockets.on('connection', (socket) => {
    const visitor = new Client(socket, clock.now());
    visitors.add(visitor);
    socket.on('message', (data, binary) => {
      if (!visitor.mayTalk(clock.now()) || binary) return;
      try {
        const pack: unknown = JSON.parse(String(data));
        if (isRecord(pack) && typeof pack.action === 'string') hear(visitor, pack.action, pack.msg);
      } catch {
        // Ignore messages that aren't JSON or contain values that can't be converted.
      }
    });
    socket.on('pong', () => {
      visitor.silent = 0;
    });
    // Errors are handled by the `close` event that follows.
    socket.on('error', () => {});
    socket.on('close', () => {
      visitors.delete(visitor);
      waiting.delete(visitor);
      visitor.room?.connectionLost(visitor.player);
    });
  });

  await new Promise<void>((done, fail) => {
    sockets.once('listening', done).once('error', fail);
    web.listen(port, host);
  });
  // If the machine can't accept more connections, keep the existing ones running.
  sockets.on('error', ({ message }) => console.warn(message));

  let looking = clock.after(1000, function look() {
    for (const visitor of visitors) {
      // During a match, the room detects players who have left.
      if (visitor.plays) continue;
      visitor.socket.ping();
      // Remove devices that no longer respond, so that nobody is matched with them.
      if (++visitor.silent <= GONE) continue;
      waiting.delete(visitor);
      visitor.socket.terminate();
    }
    pair();
    looking = clock.after(1000, look);
  });

  const address = sockets.address();
  return {
    port: typeof address === 'object' && address ? address.port : port,
    get rooms() {
      return rooms.size;
    },
    async close() {
      looking();
      for (const room of rooms) room.cancel('服务器维护，本局不计胜负');
      // Close properly, so that the last messages still arrive.
      for (const socket of sockets.clients) socket.close(GOING_AWAY);
      const patience = setTimeout(() => {
        for (const socket of sockets.clients) socket.terminate();
        web.closeAllConnections();
      }, FAREWELL);
      sockets.close();
      await new Promise((done) => web.close(done));
      clearTimeout(patience);
    },
  };
}
