import type { WebSocket } from 'ws';
import { sanitizeEntry } from '../src/matches/core/entry.ts';
import type { PlayerNumber } from '../src/matches/core/frame.ts';
import { type Pushes, pushText } from '../src/matches/net/protocol.ts';
import type { Participant, Room } from './room.ts';

/**
 * Rate limit: messages that a device may send at once, and per second after that. A moving finger sends 60 per second.
 */
const BURST = 1800;
const RATE = 120;
/** Unsent bytes at which a device counts as disconnected. */
const MAX_UNSENT = 1 << 20;

/** A connected device. It sets its id and name once, at login; those in later messages are ignored. */
export class Client implements Participant {
  readonly socket: WebSocket;
  /** Account id, or 0 before the login. */
  id = 0;
  name = '';
  entry = sanitizeEntry(undefined);
  /** Hash of the rules that the device uses. Old versions of the game send none and can play each other. */
  rules = '';
  /** Secret id of the player's search, see `Requests`. Old versions of the game send none. */
  search = '';
  /** When the player began to wait for an opponent. */
  waitingSince = 0;
  /** The latest room. It still receives reports after the match is over. */
  room: Room | undefined;
  /** The client's number in that room. */
  player: PlayerNumber = 1;
  matchId = '';
  /** Seconds without an answer to a ping. Only counted outside of matches. */
  secondsSilent = 0;
  /** Number of messages that the client may send right now. */
  #allowance = BURST;
  #refilledAt = performance.now();
  #ignoredMessages = 0;

  constructor(socket: WebSocket) {
    this.socket = socket;
  }

  get isPlaying(): boolean {
    return this.room !== undefined && !this.room.isOver;
  }

  send(text: string): void {
    if (this.socket.readyState !== this.socket.OPEN) return;
    if (this.socket.bufferedAmount > MAX_UNSENT) this.socket.terminate();
    else this.socket.send(text);
  }

  push<Action extends keyof Pushes>(action: Action, data: Pushes[Action]): void {
    this.send(pushText(action, data));
  }

  /**
   * Applies the rate limit: returns false if a message must be ignored, and disconnects devices that keep exceeding it.
   */
  allowMessage(): boolean {
    const now = performance.now();
    this.#allowance = Math.min(BURST, this.#allowance + ((now - this.#refilledAt) * RATE) / 1000);
    this.#refilledAt = now;
    if (this.#allowance >= 1) {
      this.#allowance--;
      return true;
    }
    if (++this.#ignoredMessages > BURST) this.socket.terminate();
    return false;
  }
}
