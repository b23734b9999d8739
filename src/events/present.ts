import { hasLostDate } from '../core/clock/days.ts';
import { now } from '../core/now.ts';
import { resManager } from '../core/resManager.ts';
import { after } from '../engine/clock.ts';
import { settings } from '../settings.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { restartCounters } from './counters.ts';
import { eventsOf, type OpenEvent } from './openEvents.ts';
import { renewPeriods } from './periods.ts';
import { type RunningEvents, runningEvents } from './schedule.ts';

/** What the table says of the present moment. */
export let running: RunningEvents = {};
/** The events that have a page. Their counters always belong to them: both change at once. */
export let present: readonly OpenEvent[] = [];

/** Seconds until the game has settled. */
const SETTLED = 5;

/** The centre opens at once, though nobody waits for it at the start. */
function fetchCentre(): void {
  for (const name of ['shared', 'events']) resManager.loadRes(name);
  import('./windows.ts').catch(() => {});
}

/** At the start, and whenever a new day may have changed them. */
export function reloadActivity(): void {
  // Nothing is renewed by a clock that has lost its date. Periods that stand as they are may lie as far back.
  const lost = hasLostDate(now());
  if (lost && settings.events) return;
  running = runningEvents(now(), Global.payGame);
  restartCounters(running);
  if (!lost) renewPeriods();
  present = eventsOf(running);
  PlayerInfo.saveUserData('userData');
  after(SETTLED, fetchCentre);
}
