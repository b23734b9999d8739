import { TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';

/** Semitones above the plain tone: notes that all themes share. */
const CLIMB = [0, 2, 4, 7, 9, 12];
/** Who lets more seconds pass begins anew. */
const PAUSE = 2;

/** Merges by hand, one soon after the other: each sounds higher than the last. */
export class MergeRow {
  #length = 0;
  #last = Number.NEGATIVE_INFINITY;

  /** How many semitones higher the next one sounds. */
  next(): number {
    const now = tickCount();
    this.#length = now - this.#last <= PAUSE * TICKS_PER_SECOND ? this.#length + 1 : 0;
    this.#last = now;
    return CLIMB[Math.min(this.#length, CLIMB.length - 1)];
  }
}
