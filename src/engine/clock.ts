/**
 * Game time. It moves in ticks, 60 to a second on any screen; a pause of the game is a pause of everything that
 * is timed here.
 */

import { guarded } from './failures.ts';

export const TICKS_PER_SECOND = 60;

export type Cancel = () => void;

/** Timers of an owner that sleeps stand still; they end with it. */
export interface TimerOwner {
  readonly awake: boolean;
  readonly ended: boolean;
}

interface Timer {
  left: number;
  period: number;
  action: () => void;
  owner: TimerOwner | undefined;
}

let timers: Timer[] = [];
let inTick = false;
let endings: (() => void)[] = [];
let ticks = 0;

const toTicks = (seconds: number): number => Math.max(1, Math.round(seconds * TICKS_PER_SECOND));

function drop(timer: Timer): void {
  const at = timers.indexOf(timer);
  if (at >= 0) timers.splice(at, 1);
  timer.period = -1;
}

function add(seconds: number, period: number, action: () => void, owner?: TimerOwner): Cancel {
  const timer: Timer = { left: toTicks(seconds), period, action, owner };
  timers.push(timer);
  return () => drop(timer);
}

/** Once, after some seconds of game time; 0 is the next tick. */
export const after = (seconds: number, action: () => void, owner?: TimerOwner): Cancel =>
  add(seconds, 0, action, owner);

/** Again and again, first after one period. */
export const every = (seconds: number, action: () => void, owner?: TimerOwner): Cancel =>
  add(seconds, toTicks(seconds), action, owner);

export const tickCount = (): number => ticks;

/** True while a tick runs: what is many times changed in it may be written once, at its end. */
export const ticking = (): boolean => inTick;

export function atTickEnd(action: () => void): void {
  endings.push(action);
}

function runTimers(): void {
  // Timers that join meanwhile wait for the next tick; dropped ones have the period -1.
  for (const timer of [...timers]) {
    if (timer.owner?.ended) drop(timer);
    if (timer.period < 0 || timer.owner?.awake === false) continue;
    if (--timer.left > 0) continue;
    if (timer.period > 0) timer.left = timer.period;
    else drop(timer);
    guarded(timer.action);
  }
}

/** One tick: timers first, then whatever else moves with game time. */
export function runTick(rest: () => void): void {
  inTick = true;
  ticks++;
  try {
    runTimers();
    rest();
  } finally {
    inTick = false;
    const actions = endings;
    endings = [];
    for (const action of actions) guarded(action);
  }
}

export function resetClock(): void {
  timers = [];
  endings = [];
  inTick = false;
  ticks = 0;
}
