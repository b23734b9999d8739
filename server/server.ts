import { createServer, type Server } from 'node:http';
import { WebSocketServer } from 'ws';
import { isRecord } from '../src/core/shape.ts';
import { matchSetup } from '../src/data/matches.ts';
import { sanitizeEntry } from '../src/matches/core/entry.ts';
import { Client } from './client.ts';
import { Matchmaker } from './matchmaker.ts';
import { SAME_FAILURE_MS } from './room.ts';

/** Maximum size of a message in bytes. The longest message contains a player's loadout. */
const MAX_MESSAGE_SIZE = 8192;
/** Seconds without an answer after which a connection is dead. */
const MAX_SILENCE = 8;
/** WebSocket close code for a shutdown, and milliseconds that clients have to close their connections. */
const GOING_AWAY = 1001;
const CLOSE_TIMEOUT = 1000;
/** Number of matches whose frames one CPU core can send on time. */
const MAX_MATCHES = 500;

export interface MatchServer {
  readonly port: number;
  /** Accepts the connections. Tests pass it streams in memory. */
  readonly http: Server;
  /** Number of running matches. */
  readonly rooms: number;
  close(): Promise<void>;
}

export interface ServerOptions {
  port: number;
  /** Address to listen on. Default: all addresses of the machine. */
  host?: string;
  /** Once this many matches are running, new players get the computer as their opponent. */
  maxMatches?: number;
}

/** Starts the server that brings players together and runs their matches. */
export async function startServer({ port, host, maxMatches = MAX_MATCHES }: ServerOptions): Promise<MatchServer> {
  const since = Date.now();
  const clients = new Set<Client>();
  const matchmaker = new Matchmaker(maxMatches);
  /** Status for load balancers and monitoring: answers every HTTP request with the number of players and matches. */
  const http = createServer((_, response) => {
    response.setHeader('Content-Type', 'application/json').setHeader('Cache-Control', 'no-store');
    response.end(JSON.stringify({ players: clients.size, matches: matchmaker.matchCount }));
  });
  const sockets = new WebSocketServer({ server: http, maxPayload: MAX_MESSAGE_SIZE });

  function logIn(client: Client, { id, name, rules, match }: Record<string, unknown>): void {
    client.id = Math.max(1, Math.floor(Number(id)) || 1);
    client.name = String(name).slice(0, 100);
    if (typeof rules === 'string') client.rules = rules.slice(0, 100);
    if (!matchmaker.isKnownMatch(match)) {
      client.push('userInfo', { canEnter: true, since, left: false });
      return;
    }
    // After changing networks, a device can't close its old connection itself.
    for (const { matchId, socket } of clients) if (matchId === match) socket.terminate();
    // Wait before answering: if the network is the cause, the opponent's connection breaks within this time, too.
    setTimeout(
      () => client.push('userInfo', { canEnter: true, since, ...matchmaker.resultOf(match) }),
      SAME_FAILURE_MS,
    );
  }

  function receive(client: Client, action: string, msg: unknown): void {
    const { room, player } = client;
    if (!client.id) {
      if (action === 'login' && isRecord(msg)) logIn(client, msg);
    } else if (room && (client.isPlaying || action === 'game_end')) {
      if (action === 'player_leaveRoom') room.leave(player);
      else room.receive(player, action, msg);
    } else if (action === 'player_ready' && !matchmaker.isWaiting(client)) {
      const request = isRecord(msg) ? msg : {};
      client.entry = sanitizeEntry({ ...request, name: client.name }, client.id);
      client.search = typeof request.search === 'string' ? request.search.slice(0, 100) : '';
      matchmaker.join(client);
    } else if (action === 'player_changeDanJi') {
      if (matchmaker.leave(client)) client.push('playerChangeDanJi', matchSetup);
    } else if (action === 'player_leaveRoom') matchmaker.leave(client);
  }

  sockets.on('connection', (socket) => {
    const client = new Client(socket);
    clients.add(client);
    socket.on('message', (data, isBinary) => {
      if (!client.allowMessage() || isBinary) return;
      try {
        const message: unknown = JSON.parse(String(data));
        if (isRecord(message) && typeof message.action === 'string') receive(client, message.action, message.msg);
      } catch {
        // Ignore messages that aren't JSON or contain values that can't be converted.
      }
    });
    socket.on('pong', () => {
      client.secondsSilent = 0;
    });
    // Errors are handled by the `close` event that follows.
    socket.on('error', () => {});
    socket.on('close', () => {
      clients.delete(client);
      matchmaker.leave(client);
      client.room?.connectionLost(client.player);
    });
  });

  await new Promise<void>((resolve, reject) => {
    sockets.once('listening', resolve).once('error', reject);
    http.listen(port, host);
  });
  // If the machine can't accept more connections, keep the existing ones running.
  sockets.on('error', ({ message }) => console.warn(message));

  /** Removes devices that no longer respond, so that nobody is matched with them. */
  function checkConnections(): void {
    for (const client of clients) {
      // During a match, the room detects players who have left.
      if (client.isPlaying) continue;
      client.socket.ping();
      if (++client.secondsSilent <= MAX_SILENCE) continue;
      matchmaker.leave(client);
      client.socket.terminate();
    }
  }

  const everySecond = setInterval(() => {
    checkConnections();
    matchmaker.pairClients();
  }, 1000);

  const address = sockets.address();
  return {
    port: typeof address === 'object' && address ? address.port : port,
    http,
    get rooms() {
      return matchmaker.matchCount;
    },
    async close() {
      clearInterval(everySecond);
      matchmaker.cancelMatches('服务器维护，本局不计胜负');
      // Close properly, so that the last messages still arrive.
      for (const socket of sockets.clients) socket.close(GOING_AWAY);
      const timeout = setTimeout(() => {
        for (const socket of sockets.clients) socket.terminate();
        http.closeAllConnections();
      }, CLOSE_TIMEOUT);
      sockets.close();
      await new Promise((resolve) => http.close(resolve));
      clearTimeout(timeout);
    },
  };
}
