import { renderEffect } from './effect.ts';
import type { Sounds } from './output.ts';
import { renderTune } from './tune.ts';

/** A rendered sound, with the samples of each channel. */
export interface Rendered {
  name: string;
  rate: number;
  channels: Float32Array<ArrayBuffer>[];
}

const EFFECT_RATE = 48000;
/** Lower than for effects: the music has little above 12 kHz, and long tunes need much memory. */
const TUNE_RATE = 32000;

/** Renders sounds one after the other. Each take of an effect is a result of its own. */
export function* render({ effects = {}, tunes = {} }: Sounds): Generator<Rendered> {
  for (const [name, effect] of Object.entries(effects)) {
    for (const take of renderEffect(effect, EFFECT_RATE)) yield { name, rate: EFFECT_RATE, channels: [take] };
  }
  for (const [name, tune] of Object.entries(tunes)) {
    yield { name, rate: TUNE_RATE, channels: renderTune(tune, TUNE_RATE) };
  }
}
