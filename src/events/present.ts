import { now } from '../core/now.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { restartCounters } from './counters.ts';
import { renewPeriods } from './periods.ts';
import { type RunningEvents, runningEvents } from './schedule.ts';

/** The events that run. Their counters always belong to them: both change at once. */
export let present: RunningEvents = {};

/** At the start, and whenever a new day may have changed them. */
export function reloadActivity(): void {
  present = runningEvents(now(), Global.payGame);
  restartCounters(present);
  renewPeriods(now());
  PlayerInfo.saveUserData('userData');
}
