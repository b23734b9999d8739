import type { MatchRecord } from '../src/matches/core/entry.ts';

type Frame = MatchRecord['packs'][number];

const FRAMES_PER_SECOND = 60;

/**
 * Records a battle in case its result is disputed. All but the last second is stored as JSON text, because the frames
 * of a full server would take several times the memory as objects.
 */
export class Recording {
  readonly #setup: Omit<MatchRecord, 'packs'>;
  /** Frames of each complete second as JSON. */
  readonly #seconds: string[] = [];
  #latest: Frame[] = [];

  constructor(setup: Omit<MatchRecord, 'packs'>) {
    this.#setup = setup;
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

  toRecord(): MatchRecord {
    const stored = this.#seconds.flatMap((text): Frame[] => JSON.parse(text));
    return { ...this.#setup, packs: [...stored, ...this.#latest] };
  }
}
