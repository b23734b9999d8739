import { renderEffect } from './effect.ts';
import type { Sounds } from './output.ts';
import { renderTune } from './tune.ts';

/** One finished sound, a list of samples a channel. */
export interface Rendered {
  name: string;
  rate: number;
  channels: Float32Array<ArrayBuffer>[];
}

const EFFECT_RATE = 48000;
/** Music has little above 12 kHz, and a minute of it takes much memory. */
const TUNE_RATE = 32000;

/** One after the other; each take of an effect is a sound of its own. */
export function* render({ effects = {}, tunes = {} }: Sounds): Generator<Rendered> {
  for (const [name, effect] of Object.entries(effects)) {
    for (const take of renderEffect(effect, EFFECT_RATE)) yield { name, rate: EFFECT_RATE, channels: [take] };
  }
  for (const [name, tune] of Object.entries(tunes)) {
    yield { name, rate: TUNE_RATE, channels: renderTune(tune, TUNE_RATE) };
  }
}
