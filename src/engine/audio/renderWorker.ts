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

declare const self: DedicatedWorkerGlobalScope;

function deliver(rendered: Rendered): void {
  self.postMessage(
    rendered,
    rendered.channels.map((channel) => channel.buffer),
  );
}

self.onmessage = ({ data: { effects = {}, tunes = {} } }: MessageEvent<Sounds>) => {
  for (const [name, effect] of Object.entries(effects)) {
    deliver({ name, rate: EFFECT_RATE, channels: [renderEffect(effect, EFFECT_RATE)] });
  }
  for (const [name, tune] of Object.entries(tunes)) {
    deliver({ name, rate: TUNE_RATE, channels: renderTune(tune, TUNE_RATE) });
  }
  self.close();
};
