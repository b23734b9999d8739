import { PlayerInfo } from '../singletons.ts';
import { daysLater, daysSince, getNormalTime } from './clock/days.ts';
import { now } from './now.ts';
import type { Period } from './period.ts';
import type { Earlier } from './records.ts';
import { conform, isRecord } from './shape.ts';

/**
 * A clock that is wrong for a moment must cost nothing and give nothing: whatever a new day, season or event replaces is
 * kept, and comes back when its own time does. Everything with a time of its own is renewed here.
 */

/** So many wrong starts in a row still leave the right record. */
const KEPT = 3;

type Kept<T> = Earlier<T>['kept'][number];

/** What a name has kept, as far as it is whole. */
function earlier<T>(name: string, like: T): Earlier<T> {
  const { userData } = PlayerInfo;
  const { kept = [], own } = conform<Earlier>({ kept: [] }, userData.earlier[name]);
  const whole = kept.filter((one) => isRecord(one) && one.it !== undefined);
  const found = { own, kept: whole.map((one) => ({ ...one, it: conform(like, one.it as T) })) };
  userData.earlier[name] = found;
  return found;
}

function exchange<T>(list: Earlier<T>, record: Kept<T>, back?: Kept<T>): void {
  list.kept = [...list.kept.filter((one) => one !== back), record].slice(-KEPT);
  delete list.own;
}

/** Takes back the last one that belongs to the present. `like` tells what it has to be. */
export function recall<T>(name: string, like: T, belongs: (it: T) => boolean): T | undefined {
  const list = earlier(name, like);
  const back = list.kept.findLast(({ it }) => belongs(it));
  if (back) list.kept = list.kept.filter((one) => one !== back);
  return back?.it;
}

export const keep = <T>(name: string, record: T): void => exchange(earlier(name, record), { it: record });

/** The record of the present, where each can tell whether it belongs there. */
export function replace<T>(name: string, record: T, belongs: (it: T) => boolean, fresh: () => T): T {
  const begun = fresh();
  const back = recall(name, begun, belongs);
  keep(name, record);
  return back ?? begun;
}

/** Something that each player has at times of his own. */
export interface Dated<T> {
  name: string;
  /** Days from the beginning of one to that of the next. */
  every: number;
  dates(it: T): Period;
  /** The same at another time. */
  moved(it: T, period: Period): T;
  /** The one that begins now, if any does. */
  fresh(): T | undefined;
}

/** The latest of the last few days, if it is still to come: the clock is behind now, or was ahead then. */
export function dayAhead(present = now()): number | undefined {
  const { own, kept } = PlayerInfo.userData.earlier.day;
  const latest = Math.max(...[own, ...kept.map((day) => day?.own)].map((day) => Number(day?.start) || 0));
  return latest > present ? latest : undefined;
}

/**
 * The record of the present, where each has its dates. One that is still to come waits for them; from farther ahead it
 * begins today with all that was reached in it, and remembers its own dates as long as they may be the right ones.
 */
export function renewed<T>(record: T, { name, every, dates, moved, fresh }: Dated<T>, present = now()): T {
  const holds = (period?: Period) => isRecord(period) && period.start <= present && present < period.end;
  const isNear = ({ start }: Period) => start > present && daysSince(present, start) <= every;
  if (!PlayerInfo.userData.earlier[name]?.own && holds(dates(record))) return record;

  const list = earlier(name, record);
  const current: Kept<T> = { it: record, own: list.own ?? dates(record) };
  function bring(one: Kept<T>): T {
    if (one !== current) exchange(list, current, one);
    else if (!list.own) return record;
    delete list.own;
    return moved(one.it, one.own!);
  }
  const due = [current, ...list.kept].find(({ own }) => holds(own));
  if (due) return bring(due);
  const unsure = dayAhead(present) !== undefined;
  // Nothing speaks for dates any more that are still to come.
  if (!unsure && list.own && list.own.start > present) {
    delete list.own;
    current.own = dates(record);
  }
  if (holds(dates(record))) return record;
  const next = [current, ...(unsure ? list.kept : [])].find(({ own }) => own && isNear(own));
  if (next) return bring(next);
  if (dates(record).start > present) {
    const { start, end } = current.own!;
    const today = getNormalTime(present);
    // Where nothing speaks for its own dates, a clock that was ahead has given them.
    if (unsure || list.kept.length === 0 || daysSince(today, start) < 2) list.own = current.own;
    return moved(record, { start: today, end: daysLater(today, daysSince(start, end)) });
  }
  const begun = fresh();
  if (begun === undefined) return record;
  exchange(list, current);
  return begun;
}
