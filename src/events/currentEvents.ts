import { hasLostDate } from '../core/clock/days.ts';
import { now } from '../core/now.ts';
import { resManager } from '../core/resManager.ts';
import { after } from '../engine/clock.ts';
import { settings } from '../settings.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { restartCounters } from './counters.ts';
import { type PageEvent, pageEventsOf } from './pageEvents.ts';
import { renewPeriods } from './periods.ts';
import { type RunningEvents, runningEvents } from './schedule.ts';

/** Events of the event table with their current periods. */
export let running: RunningEvents = {};
/** Events that have a page. Updated together with their counters, so that both belong to the same period. */
export let pageEvents: readonly PageEvent[] = [];

/** Delay before the event centre is preloaded, in seconds. */
const PRELOAD_DELAY = 5;

/** Preloads the event centre, so that it opens without a delay. */
function preloadCentre(): void {
  for (const name of ['shared', 'events']) resManager.loadRes(name);
  import('./windows.ts').catch(() => {});
}

/** Updates the running events and their counters. Called at the start and whenever the day may have changed. */
export function reloadActivity(): void {
  // Don't start new periods while the device clock has lost its date. Fixed periods (`settings.events` off) may really
  // be that old.
  const isDateLost = hasLostDate(now());
  if (isDateLost && settings.events) return;
  running = runningEvents(now(), Global.payGame);
  restartCounters(running);
  if (!isDateLost) renewPeriods();
  pageEvents = pageEventsOf(running);
  PlayerInfo.saveUserData('userData');
  after(PRELOAD_DELAY, preloadCentre);
}
