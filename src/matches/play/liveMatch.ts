import type { MatchRecord } from '../core/entry.ts';
import { type MatchEvents, unheard } from '../core/events.ts';
import type { MatchFrame } from '../core/frame.ts';
import { Match } from '../core/match.ts';

/** More frames than that at once are caught up: the phone has looked elsewhere. A second may get lost on the way. */
const AT_ONCE = 60;

/**
 * A match that is being played. Its frames are kept, so that it can be watched again, and wait for the next tick: those
 * that came while nobody looked are stepped at once, and nobody hears or sees that.
 */
export class LiveMatch {
  readonly match: Match;
  readonly record: MatchRecord;
  readonly #say: MatchEvents;
  #waiting: MatchFrame[] = [];

  constructor(record: MatchRecord, say: MatchEvents) {
    this.record = record;
    this.match = new Match(record);
    this.#say = say;
    this.match.say = say;
  }

  frame(frame: MatchFrame): void {
    this.#waiting.push(frame);
  }

  /** Frames that have come and are not stepped yet. */
  get waiting(): number {
    return this.#waiting.length;
  }

  tick(): void {
    const frames = this.#waiting;
    if (frames.length === 0) return;
    this.#waiting = [];
    if (frames.length > AT_ONCE) this.match.say = { ...unheard, ended: this.#say.ended };
    for (const [at, frame] of frames.entries()) {
      // The last one is heard again.
      if (at === frames.length - 1) this.match.say = this.#say;
      this.record.packs.push({ data: frame });
      this.match.apply(frame);
    }
  }
}

/** A stored match, stepped as fast as one likes. */
export class Replay {
  readonly match: Match;
  readonly record: MatchRecord;
  /** Frames a tick; 0 stands still. */
  speed = 1;
  at = 0;

  constructor(record: MatchRecord, say: MatchEvents) {
    this.record = record;
    this.match = new Match(record);
    this.match.say = say;
  }

  get over(): boolean {
    return this.match.loser !== undefined || this.at >= this.record.packs.length;
  }

  step(): void {
    if (!this.over) this.match.apply(this.record.packs[this.at++].data);
  }

  tick(): void {
    for (let i = 0; i < this.speed; i++) this.step();
  }
}
