import { TICKS_PER_SECOND } from './clock.ts';
import { runSafely } from './failures.ts';

type Ease = (share: number) => number;

/** Makes `backIn` and `backOut` overshoot by 10 %. */
const OVERSHOOT = 1.70158;

export const EASE = {
  linear: (t) => t,
  quadIn: (t) => t * t,
  quadOut: (t) => t * (2 - t),
  quadInOut: (t) => (t < 0.5 ? 2 * t * t : 1 - 2 * (1 - t) ** 2),
  cubicIn: (t) => t ** 3,
  cubicOut: (t) => 1 - (1 - t) ** 3,
  sineIn: (t) => 1 - Math.cos((t * Math.PI) / 2),
  sineOut: (t) => Math.sin((t * Math.PI) / 2),
  sineInOut: (t) => (1 - Math.cos(t * Math.PI)) / 2,
  /** Fast, slow in the middle, fast again. */
  sineOutIn: (t) => (t < 0.5 ? Math.sin(t * Math.PI) / 2 : 1 - Math.sin(t * Math.PI) / 2),
  /** Starts slowly, is very fast in the middle, and ends slowly. */
  circInOut: (t) => (t < 0.5 ? 1 - Math.sqrt(1 - 4 * t * t) : 1 + Math.sqrt(1 - 4 * (1 - t) ** 2)) / 2,
  backIn: (t) => t * t * ((OVERSHOOT + 1) * t - OVERSHOOT),
  backOut: (t) => 1 + (t - 1) ** 2 * ((OVERSHOOT + 1) * (t - 1) + OVERSHOOT),
} satisfies Record<string, Ease>;

export type EaseName = keyof typeof EASE;

type Goals<T> = { [K in keyof T as T[K] extends number ? K : never]?: number };

/** A part of a tween. `advance` returns the unused ticks when the step is done, and -1 before. */
interface Step {
  begin(): void;
  advance(ticks: number): number;
}

type Numbers = Record<string, number>;

class Move implements Step {
  #target: Numbers;
  #goals: Numbers;
  #length: number;
  #ease: Ease;
  #relative: boolean;
  #keys: string[];
  #from: number[] = [];
  #change: number[] = [];
  #passed = 0;

  constructor(target: object, seconds: number, goals: object, ease: Ease, relative: boolean) {
    this.#target = target as Numbers;
    this.#goals = goals as Numbers;
    this.#length = seconds * TICKS_PER_SECOND;
    this.#ease = ease;
    this.#relative = relative;
    this.#keys = Object.keys(goals);
  }

  begin(): void {
    this.#passed = 0;
    for (let i = 0; i < this.#keys.length; i++) {
      const key = this.#keys[i];
      const from = this.#target[key];
      this.#from[i] = from;
      this.#change[i] = this.#goals[key] - (this.#relative ? 0 : from);
    }
  }

  advance(ticks: number): number {
    this.#passed += ticks;
    const unused = this.#passed - this.#length;
    const done = unused > -1e-6;
    const share = done ? 1 : this.#ease(this.#passed / this.#length);
    for (let i = 0; i < this.#keys.length; i++) {
      this.#target[this.#keys[i]] = this.#from[i] + this.#change[i] * share;
    }
    return done ? Math.max(0, unused) : -1;
  }
}

class Wait implements Step {
  #length: number;
  #passed = 0;
  constructor(seconds: number) {
    this.#length = seconds * TICKS_PER_SECOND;
  }
  begin(): void {
    this.#passed = 0;
  }
  advance(ticks: number): number {
    this.#passed += ticks;
    const unused = this.#passed - this.#length;
    return unused > -1e-6 ? Math.max(0, unused) : -1;
  }
}

class Call implements Step {
  #action: () => void;
  constructor(action: () => void) {
    this.#action = action;
  }
  begin(): void {}
  advance(ticks: number): number {
    // If the action throws, the tween goes on, and doesn't call it again.
    runSafely(this.#action);
    return ticks;
  }
}

/** Runs several sequences in parallel; done when the last one is. */
class Parallel implements Step {
  #sequences: Sequence[];
  #unfinished: boolean[] = [];
  constructor(sequences: Sequence[]) {
    this.#sequences = sequences;
  }
  begin(): void {
    for (let i = 0; i < this.#sequences.length; i++) {
      this.#sequences[i].begin();
      this.#unfinished[i] = true;
    }
  }
  advance(ticks: number): number {
    let unused = ticks;
    let isFinished = true;
    for (let i = 0; i < this.#sequences.length; i++) {
      if (!this.#unfinished[i]) continue;
      const left = this.#sequences[i].advance(ticks);
      if (left < 0) isFinished = false;
      else {
        this.#unfinished[i] = false;
        unused = Math.min(unused, left);
      }
    }
    return isFinished ? unused : -1;
  }
}

/** Runs steps one after the other, and repeats them `times` times. */
class Sequence implements Step {
  steps: Step[] = [];
  times = 1;
  #index = 0;
  #repetition = 0;

  begin(): void {
    this.#index = 0;
    this.#repetition = 0;
    this.steps[0]?.begin();
  }

  advance(ticks: number): number {
    let unused = ticks;
    while (this.#index < this.steps.length) {
      unused = this.steps[this.#index].advance(unused);
      if (unused < 0) return -1;
      this.#index++;
      if (this.#index === this.steps.length && ++this.#repetition < this.times) {
        this.#index = 0;
        // A sequence without any duration would repeat for ever: wait for the next tick.
        if (unused >= ticks) {
          this.steps[0].begin();
          return -1;
        }
      }
      this.steps[this.#index]?.begin();
    }
    return unused;
  }
}

/** Running tweens. Stopped ones are replaced by `undefined` until the end of the tick. */
const running: (Tween<object> | undefined)[] = [];

/** Animates numeric properties of an object in game time: `tween(node).to(0.2, { scale: 1.2 }).call(done).start()`. */
export class Tween<T extends object> {
  readonly target: T;
  readonly sequence = new Sequence();
  #started = false;

  constructor(target: T) {
    this.target = target;
  }

  to(seconds: number, goals: Goals<T>, ease: EaseName = 'linear'): this {
    this.sequence.steps.push(new Move(this.target, seconds, goals, EASE[ease], false));
    return this;
  }

  /** Like `to`, but relative to the current values. */
  by(seconds: number, changes: Goals<T>, ease: EaseName = 'linear'): this {
    this.sequence.steps.push(new Move(this.target, seconds, changes, EASE[ease], true));
    return this;
  }

  wait(seconds: number): this {
    this.sequence.steps.push(new Wait(seconds));
    return this;
  }

  call(action: () => void): this {
    this.sequence.steps.push(new Call(action));
    return this;
  }

  set(values: Partial<T>): this {
    return this.call(() => Object.assign(this.target, values));
  }

  /** Runs other tweens in parallel. They must not be started themselves, and may have other targets. */
  together(...tweens: { readonly sequence: Sequence }[]): this {
    this.sequence.steps.push(new Parallel(tweens.map((tween) => tween.sequence)));
    return this;
  }

  /** Runs the whole tween several times; without a number, for ever. */
  repeat(times = Number.POSITIVE_INFINITY): this {
    this.sequence.times = times;
    return this;
  }

  start(): this {
    if (this.#started) return this;
    this.#started = true;
    this.sequence.begin();
    running.push(this as unknown as Tween<object>);
    return this;
  }

  /** Stops at the current values. The remaining steps are skipped. */
  stop(): void {
    this.#started = false;
    const at = running.indexOf(this as unknown as Tween<object>);
    if (at >= 0) running[at] = undefined;
  }

  get running(): boolean {
    return this.#started;
  }
}

export const tween = <T extends object>(target: T): Tween<T> => new Tween(target);

export function stopTweens(target: object): void {
  for (const each of running) if (each?.target === target) each.stop();
}

/** Advances all running tweens by one tick. A tween that is started meanwhile begins with the next tick. */
export function updateTweens(): void {
  const count = running.length;
  for (let i = 0; i < count; i++) {
    const current = running[i];
    if (!current) continue;
    const isOver = (current.target as { destroyed?: boolean }).destroyed || current.sequence.advance(1) >= 0;
    // A callback may have stopped it already, and even started it again.
    if (isOver && running[i] === current) current.stop();
  }
  let kept = 0;
  for (let i = 0; i < running.length; i++) if (running[i]) running[kept++] = running[i];
  running.length = kept;
}

export function resetTweens(): void {
  running.length = 0;
}
