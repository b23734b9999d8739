import { renderSound, setLoudness, type Voice } from './synth.ts';

export interface Effect {
  /** In decibels, as setLoudness measures it. */
  loudness: number;
  /**
   * What is heard often must not sound the same: each play may stray so many semitones up or down and as many
   * decibels down, and there are several takes of it.
   */
  vary?: number;
  /** The music steps back while it plays. */
  overMusic?: true;
  voices: Voice[];
}

const TAKES = 4;

/** Seconds in which the ear forgets most of what it has heard. */
const MEMORY = 1.5;

const around = (middle: number, reach: number): number => middle + reach * (2 * Math.random() - 1);

/** No hand strikes twice alike. */
const struckAnew = (voice: Voice): Voice => ({
  ...voice,
  level: (voice.level ?? 1) * around(1, 0.35),
  decay: voice.decay * around(1, 0.25),
});

/** All takes of an effect. */
export function renderEffect({ voices, vary, loudness }: Effect, rate: number): Float32Array<ArrayBuffer>[] {
  return Array.from({ length: vary ? TAKES : 1 }, (_, take) => {
    const sound = renderSound(take ? voices.map(struckAnew) : voices, rate);
    setLoudness([sound], loudness, rate);
    return sound;
  });
}

/** What one play makes of an effect. */
export interface Play<Take> {
  take: Take;
  speed: number;
  level: number;
}

/** No play is quite like the last, and the more often one comes, the softer it is: a patter, not a machine gun. */
export class Performer {
  /** How many plays of each effect the ear still has in mind. */
  readonly #crowds = new Map<string, { size: number; at: number }>();

  play<Take>(name: string, { vary = 0 }: Effect, takes: readonly Take[], now: number): Play<Take> {
    const last = this.#crowds.get(name);
    const size = 1 + (last ? last.size * Math.exp((last.at - now) / MEMORY) : 0);
    this.#crowds.set(name, { size, at: now });
    return {
      take: takes[Math.floor(Math.random() * takes.length)],
      speed: 2 ** (around(0, vary) / 12),
      level: 10 ** ((-vary * Math.random()) / 20) / Math.sqrt(size),
    };
  }
}
