import { randomUUID } from 'node:crypto';
import type { PlayerNumber } from '../src/matches/core/frame.ts';
import type { Pushes } from '../src/matches/net/protocol.ts';
import type { Client } from './client.ts';
import { Room } from './room.ts';

/** Maximum difference in stars between two opponents, and by how much it grows per second of waiting. */
const MAX_DIFFERENCE = 10;
const DIFFERENCE_GROWTH = 5;
/**
 * For `ALERT_TIME` after a player has left a match before its battle, only players who have waited for `MIN_WAIT` are
 * paired. Both are in milliseconds. Otherwise a player who keeps leaving and joining again would meet every new player
 * first, and nobody could play. The server doesn't try to recognise that player: many players share an address, and a
 * client can send any account id.
 */
const ALERT_TIME = 5000;
const MIN_WAIT = 1500;
/** Milliseconds for which a player whose opponent has left can return to their place in the queue. */
const RETURN_TIMEOUT = 10_000;

/** Orders clients by their rules and then by rank, so that possible opponents are next to each other. */
function compareClients(a: Client, b: Client): number {
  if (a.rules !== b.rules) return a.rules < b.rules ? -1 : 1;
  return a.entry.lv - b.entry.lv;
}

/** Pairs waiting players, runs their matches and remembers the results. */
export class Matchmaker {
  readonly #maxMatches: number;
  readonly #waiting = new Set<Client>();
  /** Places in the queue of players whose opponents have left before the battle, by search id. */
  readonly #places = new Map<string, { waitingSince: number; timeout: NodeJS.Timeout }>();
  /** When a player last left a match before its battle. */
  #lastLeftAt = Number.NEGATIVE_INFINITY;
  readonly #rooms = new Set<Room>();
  /** Prefix of all match ids of this run. Other servers and earlier runs have other prefixes. */
  readonly #idPrefix = randomUUID();
  /** Loser of each match, by match number: 0 if there is none, undefined while the match is running. */
  readonly #losers: (PlayerNumber | 0 | undefined)[] = [];
  /** Sends frames every millisecond, so that none is late. Only runs during matches, because it keeps the CPU awake. */
  #frameTimer: NodeJS.Timeout | undefined;

  constructor(maxMatches: number) {
    this.#maxMatches = maxMatches;
  }

  /** Number of running matches. */
  get matchCount(): number {
    return this.#rooms.size;
  }

  isWaiting(client: Client): boolean {
    return this.#waiting.has(client);
  }

  join(client: Client): void {
    const place = this.#places.get(client.search);
    clearTimeout(place?.timeout);
    this.#places.delete(client.search);
    client.waitingSince = place?.waitingSince ?? performance.now();
    this.#waiting.add(client);
    this.pairClients();
  }

  /** Removes a client from the queue. Returns false if it wasn't waiting. */
  leave(client: Client): boolean {
    return this.#waiting.delete(client);
  }

  /** Pairs waiting players of similar rank. Both must use the same rules, or their devices would get out of sync. */
  pairClients(): void {
    const now = performance.now();
    const maxDifference = ({ waitingSince }: Client) =>
      MAX_DIFFERENCE + (DIFFERENCE_GROWTH * (now - waitingSince)) / 1000;
    const minWait = now - this.#lastLeftAt < ALERT_TIME ? MIN_WAIT : 0;
    const queue = [...this.#waiting].filter(({ waitingSince }) => now - waitingSince >= minWait).sort(compareClients);
    for (let index = 0; index + 1 < queue.length && this.#rooms.size < this.#maxMatches; index++) {
      const [one, two] = [queue[index], queue[index + 1]];
      if (one.rules !== two.rules) continue;
      if (two.entry.lv - one.entry.lv > Math.max(maxDifference(one), maxDifference(two))) continue;
      index++;
      // Choose player 1 at random: they ban first and lose a complete tie.
      if (Math.random() < 0.5) this.#startMatch(one, two);
      else this.#startMatch(two, one);
    }
  }

  #startMatch(one: Client, two: Client): void {
    for (const client of [one, two]) this.#waiting.delete(client);
    one.push('findPlayer', { playerId: two.id });
    two.push('findPlayer', { playerId: one.id });

    const number = this.#losers.push(undefined) - 1;
    const onClosed = (loser?: PlayerNumber) => {
      this.#losers[number] = loser ?? 0;
      this.#rooms.delete(room);
      if (this.#rooms.size === 0) clearInterval(this.#frameTimer);
    };
    const room = new Room(one, two, onClosed, (player) => this.#keepPlace(player === 1 ? one : two));
    if (this.#rooms.size === 0) this.#frameTimer = setInterval(() => this.#sendFrames(), 1);
    this.#rooms.add(room);
    for (const [player, client] of [
      [1, one],
      [2, two],
    ] as const) {
      client.room = room;
      client.player = player;
      client.matchId = `${this.#idPrefix}-${number}-${player}-${randomUUID()}`;
    }
  }

  /** Keeps the place of a player whose opponent has left before the battle. Their game joins again by itself. */
  #keepPlace({ search, waitingSince }: Client): void {
    this.#lastLeftAt = performance.now();
    if (!search) return;
    const timeout = setTimeout(() => this.#places.delete(search), RETURN_TIMEOUT);
    this.#places.set(search, { waitingSince, timeout });
  }

  #sendFrames(): void {
    const now = performance.now();
    for (const room of this.#rooms) room.sendDueFrames(now);
  }

  /** Returns whether an id belongs to a match of this run. */
  isKnownMatch(matchId: unknown): matchId is string {
    return typeof matchId === 'string' && matchId.startsWith(this.#idPrefix);
  }

  /**
   * Returns how a match has ended for the player with this match id. Asking while it is running means that the player
   * has left it.
   */
  resultOf(matchId: string): Pick<Pushes['userInfo'], 'left' | 'won'> {
    const [number, player] = matchId
      .slice(this.#idPrefix.length + 1)
      .split('-')
      .map(Number);
    const loser = this.#losers[number] ?? player;
    return { left: loser === player, won: loser > 0 && loser !== player };
  }

  cancelMatches(reason: string): void {
    for (const room of this.#rooms) room.cancel(reason);
  }
}
