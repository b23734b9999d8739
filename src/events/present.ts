import { now } from '../core/now.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { restartCounters } from './counters.ts';
import { eventsOf, type OpenEvent } from './openEvents.ts';
import { renewPeriods } from './periods.ts';
import { type RunningEvents, runningEvents } from './schedule.ts';

/** What the table says of the present moment. */
export let running: RunningEvents = {};
/** The events that have a page. Their counters always belong to them: both change at once. */
export let present: readonly OpenEvent[] = [];

/** At the start, and whenever a new day may have changed them. */
export function reloadActivity(): void {
  running = runningEvents(now(), Global.payGame);
  restartCounters(running);
  renewPeriods(now());
  present = eventsOf(running);
  PlayerInfo.saveUserData('userData');
}
