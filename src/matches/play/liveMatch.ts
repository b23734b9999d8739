import type { MatchRecord } from '../core/entry.ts';
import { type MatchEvents, noEvents } from '../core/events.ts';
import type { MatchFrame } from '../core/frame.ts';
import { Match } from '../core/match.ts';

/**
 * If more frames than this arrive at once, the game was in the background: catch up without display and sound. Up to a
 * second of delay can also come from the network.
 */
const MAX_VISIBLE_DELAY = 60;

/** A match in progress. It records its frames for the replay and applies those that have arrived once per tick. */
export class LiveMatch {
  readonly match: Match;
  readonly record: MatchRecord;
  readonly #events: MatchEvents;
  #waiting: MatchFrame[] = [];

  constructor(record: MatchRecord, events: MatchEvents) {
    this.record = record;
    this.match = new Match(record);
    this.#events = events;
    this.match.events = events;
  }

  receive(frame: MatchFrame): void {
    this.#waiting.push(frame);
  }

  /** Number of frames that have arrived but aren't applied yet. */
  get waiting(): number {
    return this.#waiting.length;
  }

  tick(): void {
    const frames = this.#waiting;
    if (frames.length === 0) return;
    this.#waiting = [];
    if (frames.length > MAX_VISIBLE_DELAY) this.match.events = { ...noEvents, ended: this.#events.ended };
    for (const [index, frame] of frames.entries()) {
      // Turn display and sound back on for the last frame.
      if (index === frames.length - 1) this.match.events = this.#events;
      this.record.packs.push({ data: frame });
      this.match.apply(frame);
    }
  }
}

/** Plays a recorded match at any speed. */
export class Replay {
  readonly match: Match;
  readonly record: MatchRecord;
  /** Frames per tick; 0 pauses. */
  speed = 1;
  /** Number of frames applied so far. */
  position = 0;

  constructor(record: MatchRecord, events: MatchEvents) {
    this.record = record;
    this.match = new Match(record);
    this.match.events = events;
  }

  get isOver(): boolean {
    return this.match.loser !== undefined || this.position >= this.record.packs.length;
  }

  step(): void {
    if (!this.isOver) this.match.apply(this.record.packs[this.position++].data);
  }

  tick(): void {
    for (let i = 0; i < this.speed; i++) this.step();
  }
}
