import { TICKS_PER_SECOND } from './clock.ts';
import { Component } from './component.ts';
import type { Sprite } from './sprite.ts';
import { EASE, type EaseName } from './tween.ts';

type NumberKey<T> = { [K in keyof T]: T[K] extends number ? K : never }[keyof T];

/** Sums of ticks miss the round times by less. */
const HAIR = 1e-6;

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

/** Pictures that follow one another, so many a second. */
export function frames(sprite: Sprite, pictures: readonly string[], aSecond: number): Track {
  const film = {
    set at(at: number) {
      sprite.picture = pictures[Math.min(Math.floor(at + HAIR), pictures.length - 1)];
    },
  };
  return track(film, 'at', [
    [0, 0],
    [pictures.length / aSecond, pictures.length],
  ]);
}

export interface Clip {
  /** Seconds. */
  length: number;
  tracks: readonly Track[];
  /** Called when the clip passes their time, in either direction. */
  events?: readonly (readonly [at: number, action: () => void])[];
}

function valueAt(keys: Track['keys'], time: number): number {
  let before = keys[0];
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
    const { speed, loop } = this;
    const before = this.#time;
    const now = before + speed / TICKS_PER_SECOND;
    const end = speed < 0 ? 0 : this.#clip.length;
    const ended = (end - now) * Math.sign(speed) <= HAIR;
    this.#time = ended ? end : now;
    this.#show();
    if (ended && !loop) this.playing = false;
    this.#tell(before, this.#time);
    if (ended && this.playing) this.play({ speed, loop });
  }

  #show(): void {
    for (const { target, property, keys } of this.#clip.tracks) {
      (target as Record<string, number>)[property] = valueAt(keys, this.#time);
    }
  }

  /** Events after `from` up to `to`; at the first moment also those that stand on it. */
  #tell(from: number, to: number): void {
    const way = Math.sign(to - from);
    for (const [at, action] of this.#clip.events ?? []) {
      const passed = way === 0 ? at === to : (at - from) * way > HAIR && (at - to) * way <= HAIR;
      if (passed) action();
    }
  }
}
