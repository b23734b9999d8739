import { renderSound, setLoudness, type Voice } from './synth.ts';

export interface Effect {
  /** In decibels; see `setLoudness`. */
  loudness: number;
  /**
   * Random variation, for effects that are heard often: the maximum change of the pitch in semitones, up or down, and
   * of the level in decibels, down. Such effects also have several takes.
   */
  vary?: number;
  /** Lowers the music while it plays. */
  overMusic?: true;
  voices: Voice[];
}

/** Number of differently rendered versions of an effect that varies. */
const TAKES = 4;

/** Time constant in seconds with which an earlier play loses its influence on the level of the next one. */
const REPEAT_MEMORY = 1.5;

const randomAround = (middle: number, range: number): number => middle + range * (2 * Math.random() - 1);

/** Returns a voice with a slightly different level and decay. */
const varied = (voice: Voice): Voice => ({
  ...voice,
  level: (voice.level ?? 1) * randomAround(1, 0.35),
  decay: voice.decay * randomAround(1, 0.25),
});

/** Renders all takes of an effect. */
export function renderEffect({ voices, vary, loudness }: Effect, rate: number): Float32Array<ArrayBuffer>[] {
  return Array.from({ length: vary ? TAKES : 1 }, (_, take) => {
    const sound = renderSound(take ? voices.map(varied) : voices, rate);
    setLoudness([sound], loudness, rate);
    return sound;
  });
}

/** How to play an effect once. */
interface Play<Take> {
  take: Take;
  speed: number;
  level: number;
}

/** Varies each play of an effect. The more often an effect is repeated in a short time, the softer it becomes. */
export class PlayVariation {
  /** By effect: number of recent plays, which decreases with time, and when it was last played. */
  readonly #recentPlays = new Map<string, { size: number; at: number }>();

  play<Take>(name: string, { vary = 0 }: Effect, takes: readonly Take[], now: number): Play<Take> {
    const last = this.#recentPlays.get(name);
    const size = 1 + (last ? last.size * Math.exp((last.at - now) / REPEAT_MEMORY) : 0);
    this.#recentPlays.set(name, { size, at: now });
    return {
      take: takes[Math.floor(Math.random() * takes.length)],
      speed: 2 ** (randomAround(0, vary) / 12),
      level: 10 ** ((-vary * Math.random()) / 20) / Math.sqrt(size),
    };
  }
}
