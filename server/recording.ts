import type { MatchRecord } from '../src/matches/core/entry.ts';

type Frame = MatchRecord['packs'][number];

const FRAMES_PER_SECOND = 60;

/**
 * Records a battle in case its result is disputed. All but the last second is stored as JSON text, because the frames
 * of a full server would take several times the memory as objects.
 */
export class Recording {
  /** Everything but the frames, as JSON. */
  readonly #setup: string;
  /** Frames of each complete second as JSON. */
  readonly #seconds: string[] = [];
  #latest: Frame[] = [];

  constructor(setup: Omit<MatchRecord, 'packs'>) {
    this.#setup = JSON.stringify(setup);
  }

  /** Number of frames. */
  get length(): number {
    return FRAMES_PER_SECOND * this.#seconds.length + this.#latest.length;
  }

  add(frame: Frame): void {
    this.#latest.push(frame);
    if (this.#latest.length < FRAMES_PER_SECOND) return;
    this.#seconds.push(JSON.stringify(this.#latest));
    this.#latest = [];
  }

  /** Returns the record as the players' devices know it: they received the same values as JSON. */
  toRecord(): MatchRecord {
    const texts = [...this.#seconds, JSON.stringify(this.#latest)];
    return { ...JSON.parse(this.#setup), packs: texts.flatMap((text): Frame[] => JSON.parse(text)) };
  }
}
