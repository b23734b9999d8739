import type { Effect } from './effect.ts';
import type { Tune } from './tune.ts';

/** Sounds by the names under which they will be played. */
export interface Sounds {
  effects?: Record<string, Effect>;
  tunes?: Record<string, Tune>;
}

export interface AudioOutput {
  /** Renders sounds in the background, each once. One that isn't ready, or doesn't exist, makes no sound. */
  load(sounds: Sounds): void;
  /** As it is, or so many semitones higher. */
  playEffect(name: string, higher?: number): void;
  /** Loops a tune from its beginning, as soon as it is ready, in place of the one before; no name: no music. */
  playMusic(name?: string): void;
  /** Everything fades and stands still, to go on from there at `resume`. */
  suspend(): void;
  resume(): void;
}
