import type { MatchRecord } from '../src/matches/core/entry.ts';

type Pack = MatchRecord['packs'][number];

const SECOND = 60;

/**
 * Records a battle in case its result is disputed. All but the last second is stored as JSON text, because the frames
 * of a full server would take several times the memory as objects.
 */
export class Recording {
  readonly #start: Omit<MatchRecord, 'packs'>;
  readonly #past: string[] = [];
  #last: Pack[] = [];

  constructor(start: Omit<MatchRecord, 'packs'>) {
    this.#start = start;
  }

  /** Number of frames. */
  get length(): number {
    return SECOND * this.#past.length + this.#last.length;
  }

  add(pack: Pack): void {
    this.#last.push(pack);
    if (this.#last.length < SECOND) return;
    this.#past.push(JSON.stringify(this.#last));
    this.#last = [];
  }

  whole(): MatchRecord {
    const past = this.#past.map((text): Pack[] => JSON.parse(text));
    return { ...this.#start, packs: [...past, this.#last].flat() };
  }
}
