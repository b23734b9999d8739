/**
 * Game time, counted in ticks: 60 per second at any frame rate. While the game is paused, no ticks run, and all timers
 * wait.
 */

import { runSafely } from './failures.ts';

export const TICKS_PER_SECOND = 60;

export type Cancel = () => void;

/** The owner of a timer. Its timers wait while it is not awake, and are removed once it has ended. */
interface TimerOwner {
  readonly awake: boolean;
  readonly ended: boolean;
}

interface Timer {
  ticksLeft: number;
  /** In ticks; 0 if the timer runs only once, and -1 if it has been removed. */
  period: number;
  action: () => void;
  owner: TimerOwner | undefined;
}

let timers: Timer[] = [];
let inTick = false;
let tickEndActions: (() => void)[] = [];
let ticks = 0;

const toTicks = (seconds: number): number => Math.max(1, Math.round(seconds * TICKS_PER_SECOND));

function removeTimer(timer: Timer): void {
  const index = timers.indexOf(timer);
  if (index >= 0) timers.splice(index, 1);
  timer.period = -1;
}

function addTimer(seconds: number, period: number, action: () => void, owner?: TimerOwner): Cancel {
  const timer: Timer = { ticksLeft: toTicks(seconds), period, action, owner };
  timers.push(timer);
  return () => removeTimer(timer);
}

/** Runs an action once after some seconds of game time; 0 means the next tick. */
export const after = (seconds: number, action: () => void, owner?: TimerOwner): Cancel =>
  addTimer(seconds, 0, action, owner);

/** Runs an action repeatedly, for the first time after one period. */
export const every = (seconds: number, action: () => void, owner?: TimerOwner): Cancel =>
  addTimer(seconds, toTicks(seconds), action, owner);

export const tickCount = (): number => ticks;

/** True while a tick runs. Values that change several times in a tick can then be written once, with `atTickEnd`. */
export const ticking = (): boolean => inTick;

/** Runs an action once, at the end of the current tick, or of the next one if none is running. */
export function atTickEnd(action: () => void): void {
  tickEndActions.push(action);
}

function runTimers(): void {
  // Loop over a copy: timers that are added meanwhile start with the next tick.
  for (const timer of [...timers]) {
    if (timer.owner?.ended) removeTimer(timer);
    if (timer.period < 0 || timer.owner?.awake === false) continue;
    if (--timer.ticksLeft > 0) continue;
    if (timer.period > 0) timer.ticksLeft = timer.period;
    else removeTimer(timer);
    runSafely(timer.action);
  }
}

/** Runs one tick: first the timers, then `update`, then the actions of `atTickEnd`. */
export function runTick(update: () => void): void {
  inTick = true;
  ticks++;
  try {
    runTimers();
    update();
  } finally {
    inTick = false;
    const actions = tickEndActions;
    tickEndActions = [];
    for (const action of actions) runSafely(action);
  }
}

export function resetClock(): void {
  timers = [];
  tickEndActions = [];
  inTick = false;
  ticks = 0;
}
