import type { Effect } from './effect.ts';
import type { Tune } from './tune.ts';

/** Sounds by the names that are used to play them. */
export interface Sounds {
  effects?: Record<string, Effect>;
  tunes?: Record<string, Tune>;
}

export interface AudioOutput {
  /** Renders sounds in the background, each only once. Playing one that is not ready or doesn't exist does nothing. */
  load(sounds: Sounds): void;
  /** Plays an effect, optionally some semitones higher. */
  playEffect(name: string, higher?: number): void;
  /** Replaces the music with a tune, which starts as soon as it is ready and loops. Without a name, the music stops. */
  playMusic(name?: string): void;
  /** Fades out and pauses everything; `resume` continues from there. */
  suspend(): void;
  resume(): void;
}
