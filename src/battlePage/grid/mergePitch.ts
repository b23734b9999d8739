import { TICKS_PER_SECOND, tickCount } from '../../engine/clock.ts';

/** Pitches of the merge sound, in semitones above the normal one. These notes fit the music of all themes. */
const PITCHES = [0, 2, 4, 7, 9, 12];
/** Time without a merge after which the pitch starts again, in seconds. */
const MAX_PAUSE = 2;

/** Raises the pitch of the merge sound while the player merges in quick succession. */
export class MergePitch {
  #length = 0;
  #last = Number.NEGATIVE_INFINITY;

  /** Counts a merge and returns the pitch of its sound, in semitones above the normal one. */
  next(): number {
    const now = tickCount();
    this.#length = now - this.#last <= MAX_PAUSE * TICKS_PER_SECOND ? this.#length + 1 : 0;
    this.#last = now;
    return PITCHES[Math.min(this.#length, PITCHES.length - 1)];
  }
}
