import { randomUUID } from 'node:crypto';
import { createServer } from 'node:http';
import { type WebSocket, WebSocketServer } from 'ws';
import { isRecord } from '../src/core/shape.ts';
import { matchSetup } from '../src/data/matches.ts';
import { checkEntry } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';
import { type Pushes, pushText } from '../src/matches/net/protocol.ts';
import { Clock } from './clock.ts';
import { type Guest, Room, TOGETHER } from './room.ts';

/** A message with an entry is the longest. */
const LONGEST = 8192;
/** Messages that a phone may send at once, and in a second from then on. A finger moves sixty times. */
const BURST = 1800;
const RATE = 120;
/** Who can't receive so much any more isn't there. */
const MOST_UNSENT = 1 << 20;
/** Seconds after which a line that doesn't answer is dead. */
const GONE = 8;
/** What a line hears at its end, and the ms in which it may answer. */
const GOING_AWAY = 1001;
const FAREWELL = 1000;
/** Players of about the same rank meet; the longer one waits, the farther he looks. */
const NEAR = 10;
const FARTHER = 5;
/** A core sends the frames of so many in time. */
const MOST_MATCHES = 500;

/** A phone. It says its name once; what it says of itself later isn't believed. */
class Visitor implements Guest {
  readonly socket: WebSocket;
  entry = checkEntry(undefined);
  name = '';
  /** Mark of those that he plays by. Pages older than such marks say none: they fit each other. */
  rules = '';
  id = 0;
  /** The last one: it also listens to what comes late. */
  room: Room | undefined;
  player: PlayerNumber = 1;
  match = '';
  since = 0;
  /** Seconds outside a match for which his line hasn't answered. */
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

  /** Whoever says too much isn't listened to. Whoever goes on all the same takes the time of all matches, and has to go. */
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
  /** Where it listens; without it at every address of the machine. */
  host?: string;
  /** From so many on whoever comes meets the computer. */
  maxMatches?: number;
  /** Faster than real time, for tests. */
  speed?: number;
}

/** Brings players together and runs their matches. */
export async function startServer({
  port,
  host,
  maxMatches = MOST_MATCHES,
  speed = 1,
}: ServerOptions): Promise<MatchServer> {
  const clock = new Clock(speed);
  const since = Date.now();
  /** The marks of its matches begin with it: a server beside this one, or before it, has another. */
  const mark = randomUUID();
  /** Who has lost each match, by its number; 0 where nobody has. */
  const losers: (PlayerNumber | 0 | undefined)[] = [];
  const rooms = new Set<Room>();
  const visitors = new Set<Visitor>();
  const waiting = new Set<Visitor>();
  /** Whoever asks without a match in mind, such as a balancer, hears that the server lives and how full it is. */
  const web = createServer((_, answer) => {
    answer.setHeader('Content-Type', 'application/json').setHeader('Cache-Control', 'no-store');
    answer.end(JSON.stringify({ players: visitors.size, matches: rooms.size }));
  });
  const sockets = new WebSocketServer({ server: web, maxPayload: LONGEST });

  /** Only while there are matches: it keeps the machine awake. */
  let stopPumping = (): void => {};
  function pump(): void {
    const now = clock.now();
    for (const room of rooms) room.pump(now);
  }

  /** Only phones that play by the same rules see the same match. */
  function pair(): void {
    const now = clock.now();
    const reach = ({ since }: Visitor) => NEAR + (FARTHER * (now - since)) / 1000;
    const byRules = ({ rules: a }: Visitor, { rules: b }: Visitor) => (a < b ? -1 : Number(a > b));
    const line = [...waiting].sort((a, b) => byRules(a, b) || a.entry.lv - b.entry.lv);
    for (let at = 0; at + 1 < line.length && rooms.size < maxMatches; at++) {
      const [one, two] = [line[at], line[at + 1]];
      if (one.rules !== two.rules) continue;
      if (two.entry.lv - one.entry.lv > Math.max(reach(one), reach(two))) continue;
      at++;
      meet(one, two);
    }
  }

  function meet(...met: [Visitor, Visitor]): void {
    // The first player bans first, and loses a full tie.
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

  /** How a match has ended for the phone that has this mark of it. Who asks while it runs has left it. */
  function endOf(match: string): Pick<Pushes['userInfo'], 'left' | 'won'> {
    const [number, player] = match
      .slice(mark.length + 1)
      .split('-')
      .map(Number);
    const loser = losers[number] ?? player;
    return { left: loser === player, won: loser > 0 && loser !== player };
  }

  function hear(visitor: Visitor, action: string, msg: unknown): void {
    if (action === 'login' && isRecord(msg) && !visitor.id) {
      visitor.id = Math.max(1, Math.floor(Number(msg.id)) || 1);
      visitor.name = String(msg.name).slice(0, 100);
      if (typeof msg.rules === 'string') visitor.rules = msg.rules.slice(0, 100);
      const { match } = msg;
      if (typeof match === 'string' && match.startsWith(mark)) {
        // A phone that has changed its network couldn't close the line that it had.
        for (const one of visitors) if (one.match === match) one.socket.terminate();
        // By then both lines of it have broken, if something on their way has gone.
        clock.after(TOGETHER, () => visitor.push('userInfo', { canEnter: true, since, ...endOf(match) }));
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
    const visitor = new Visitor(socket, clock.now());
    visitors.add(visitor);
    socket.on('message', (data, binary) => {
      if (!visitor.mayTalk(clock.now()) || binary) return;
      try {
        const pack: unknown = JSON.parse(String(data));
        if (isRecord(pack) && typeof pack.action === 'string') hear(visitor, pack.action, pack.msg);
      } catch {
        // No JSON, or something in it can't become the text or number that it should be.
      }
    });
    socket.on('pong', () => {
      visitor.silent = 0;
    });
    // A broken line ends in a close as well.
    socket.on('error', () => {});
    socket.on('close', () => {
      visitors.delete(visitor);
      waiting.delete(visitor);
      visitor.room?.lineBreaks(visitor.player);
    });
  });

  await new Promise<void>((done, fail) => {
    sockets.once('listening', done).once('error', fail);
    web.listen(port, host);
  });
  // When a machine can take no more lines, those that stand go on.
  sockets.on('error', ({ message }) => console.warn(message));

  let looking = clock.after(1000, function look() {
    for (const visitor of visitors) {
      // A match hears by itself who has gone.
      if (visitor.plays) continue;
      visitor.socket.ping();
      // Nobody shall meet a phone that went without a word.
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
      // Their last word must still arrive.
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
