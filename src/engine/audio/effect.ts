import { renderSound, setLoudness, type Voice } from './synth.ts';

export interface Effect {
  /** In decibels, as setLoudness measures it. */
  loudness: number;
  /** Each play may stray so many semitones up or down: what is heard often must not sound the same. */
  vary?: number;
  /** The music steps back while it plays. */
  overMusic?: true;
  voices: Voice[];
}

export function renderEffect(effect: Effect, rate: number): Float32Array<ArrayBuffer> {
  const sound = renderSound(effect.voices, rate);
  setLoudness([sound], effect.loudness, rate);
  return sound;
}
