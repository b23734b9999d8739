import { Component } from './component.ts';
import { EASE, type EaseName } from './tween.ts';

type NumberKey<T> = { [K in keyof T]: T[K] extends number ? K : never }[keyof T];

/** One number of an object over time; between two keys it eases as the later one says. */
export interface Track {
  target: object;
  property: string;
  keys: readonly (readonly [at: number, value: number, ease?: EaseName])[];
}

export const track = <T extends object>(target: T, property: NumberKey<T> & string, keys: Track['keys']): Track => ({
  target,
  property,
  keys,
});

export interface Clip {
  /** Seconds. */
  length: number;
  tracks: readonly Track[];
  /** Called when the clip passes their time, in either direction. */
  events?: readonly (readonly [at: number, action: () => void])[];
}

function valueAt(keys: Track['keys'], time: number): number {
  let before = keys[0]!;
  for (const key of keys) {
    if (key[0] > time) {
      const share = (time - before[0]) / (key[0] - before[0]);
      return share <= 0 ? before[1] : before[1] + (key[1] - before[1]) * EASE[key[2] ?? 'linear'](share);
    }
    before = key;
  }
  return before[1];
}

/** Plays a clip of moving numbers: at another speed, backwards, again and again. */
export class Timeline extends Component {
  #clip: Clip;
  #time = 0;
  /** Seconds of the clip a second; negative plays backwards. */
  speed = 1;
  loop = false;
  playing = false;

  constructor(clip: Clip) {
    super();
    this.#clip = clip;
  }

  play({ speed = 1, loop = false }: { speed?: number; loop?: boolean } = {}): void {
    this.speed = speed;
    this.loop = loop;
    this.playing = true;
    this.#time = speed < 0 ? this.#clip.length : 0;
    this.#show();
    this.#tell(this.#time, this.#time);
  }

  stop(): void {
    this.playing = false;
  }

  /** Shows a moment of the clip without playing it. */
  seek(time: number): void {
    this.#time = time;
    this.#show();
  }

  protected override update(): void {
    if (!this.playing) return;
    const { length } = this.#clip;
    const before = this.#time;
    let now = before + this.speed / 60;
    const over = now >= length - 1e-9 || now <= 1e-9;
    const ended = over && (this.speed < 0 ? now <= 1e-9 : now >= length - 1e-9);
    if (ended) now = this.speed < 0 ? 0 : length;
    this.#time = now;
    this.#show();
    if (ended && !this.loop) this.playing = false;
    this.#tell(before, now);
    if (ended && this.loop && this.playing) this.#time = this.speed < 0 ? length : 0;
  }

  #show(): void {
    for (const { target, property, keys } of this.#clip.tracks) {
      (target as Record<string, number>)[property] = valueAt(keys, this.#time);
    }
  }

  /** Events after `from` up to `to`; at the first moment also those that stand on it. */
  #tell(from: number, to: number): void {
    for (const [at, action] of this.#clip.events ?? []) {
      const passed = from === to ? at === to : from < to ? at > from && at <= to + 1e-9 : at < from && at >= to - 1e-9;
      if (passed) action();
    }
  }
}
