import { daysLater, getNormalTime } from '../core/clock/days.ts';
import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { now } from '../core/now.ts';
import { type Period, periodState } from '../core/period.ts';
import type { StonesRecord, WishRecord } from '../core/records.ts';
import { conform, fill, isNumber, isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/* The events "wishes" and "exclusive stones" run in cycles that begin at a different time for each player. */

/** How long an event runs and how long it pauses before it comes back, in days. */
interface Cycle {
  duration: number;
  pause: number;
}
const WISHES: Cycle = { duration: 30, pause: 60 };
const STONES: Cycle = { duration: 3, pause: 2 };

/** Days from the start of the new players' ranking to the first wishes. */
const DAYS_AFTER_RANKING = 15;

const periodFrom = (start: number, { duration }: Cycle): Period => ({ start, end: daysLater(start, duration) });

/** Returns the next period after one that has ended. Periods that the player has missed completely are skipped. */
function nextPeriod(cycle: Cycle, lastEnd: number): Period {
  let start = daysLater(Math.min(lastEnd, getNormalTime(now())), cycle.pause);
  while (daysLater(start, cycle.duration) <= now()) start = daysLater(start, cycle.duration + cycle.pause);
  return periodFrom(start, cycle);
}

/** Returns the same record until its period is over, then a new one for the next period. */
function renewedRecord<R extends Period>(record: R, cycle: Cycle, initial: Omit<R, keyof Period>): R {
  const state = periodState(record, cycle.pause);
  if (state === 'over') return { ...initial, ...nextPeriod(cycle, record.end) } as R;
  return state === 'misdated' ? { ...record, ...periodFrom(getNormalTime(now()), cycle) } : record;
}

/** Returns the record with both of its dates, or undefined if neither can be read. */
function withDates<R extends Period>(record: R | undefined, cycle: Cycle): R | undefined {
  const { start, end } = conform<Partial<Period>>({}, record);
  if (isNumber(start)) return { ...record!, ...periodFrom(start, cycle), ...(isNumber(end) && { end }) };
  return isNumber(end) ? { ...record!, start: daysLater(end, -cycle.duration), end } : undefined;
}

const newWishes = (): Omit<WishRecord, keyof Period> => ({ signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] });
const newStones = (): Omit<StonesRecord, keyof Period> => ({ lcGeted: [], q: ZERO, cz: ZERO, free: ZERO });

function renewWishes(): void {
  const { userData } = PlayerInfo;
  const { rankActivity } = userData;
  const ranking = isRecord(rankActivity) ? Date.parse(String(rankActivity.startTime)) : Number.NaN;
  const start = Math.max(getNormalTime(now()), daysLater(ranking, DAYS_AFTER_RANKING) || 0);
  const record = withDates(userData.xy, WISHES) ?? { ...newWishes(), ...periodFrom(start, WISHES) };
  userData.xy = renewedRecord(record, WISHES, { ...newWishes(), free: 1 });
}

function renewStones(): void {
  const { userData } = PlayerInfo;
  // The stones unlock cannons for matches, so they are useless before.
  if (!isOpen('matches')) return;
  const record = withDates(userData.actZS, STONES) ?? { ...newStones(), ...periodFrom(getNormalTime(now()), STONES) };
  userData.actZS = renewedRecord(record, STONES, newStones());
}

/** Starts the next period of wishes and stones if the last one is over. */
export function renewPeriods(): void {
  const { userData } = PlayerInfo;
  if (Global.payGame) {
    renewWishes();
    renewStones();
  }
  // Repair damaged records in both editions: other features read them.
  if (userData.xy) fill(userData.xy, newWishes());
  if (userData.actZS) fill(userData.actZS, newStones());
}
