import { PlayerInfo } from '../singletons.ts';
import { daysLater, daysSince, getNormalTime } from './clock/days.ts';
import { now } from './now.ts';
import type { Period } from './period.ts';
import type { Earlier } from './records.ts';
import { conform, isNumber, isRecord } from './shape.ts';

/**
 * A clock that is wrong for a moment must cost nothing and give nothing: whatever a new day, season or event replaces is
 * kept, and comes back when its own time does. Days (clock/turnDay.ts) are the witnesses: while one of them is still to
 * come, the clock may be behind.
 */

/** So many wrong starts in a row still leave the right record. */
const KEPT = 3;

const isPeriod = (it: unknown): it is Period => isRecord(it) && isNumber(it.start) && isNumber(it.end);

/** Those that were replaced last, as far as they are whole. `like` tells what they have to be. */
export function earlier<T>(name: string, like: T, moved = (it: T, _: Period) => it): T[] {
  const { kept = [] } = conform<Partial<Earlier>>({ kept: [] }, PlayerInfo.userData.earlier[name]);
  const whole = kept.filter((one) => isRecord(one) && one.it !== undefined);
  return whole.map(({ it, own }) => {
    const record = conform(like, it as T);
    return isPeriod(own) ? moved(record, own) : record;
  });
}

/** `own`: the dates of the present one, where it has others for a while. */
export function setEarlier<T>(name: string, records: readonly T[], own?: Period): void {
  PlayerInfo.userData.earlier[name] = { kept: records.slice(-KEPT).map((it) => ({ it })), own };
}

/** The record of the present, where each can tell whether it belongs there. */
export function replace<T>(name: string, record: T, belongs: (it: T) => boolean, fresh: () => T): T {
  const begun = fresh();
  const kept = earlier(name, begun);
  const back = kept.findLast(belongs);
  setEarlier(name, [...kept.filter((it) => it !== back), record]);
  return back ?? begun;
}

/** A day that has ended, with what it has left. */
export interface Day {
  midnight: number;
  left: Record<string, unknown>;
}

export const earlierDays = (): Day[] =>
  earlier<Day>('day', { midnight: 0, left: {} }, (day, { start }) => ({ ...day, midnight: start }));

/** The latest of the last few days, if it is still to come: the clock is behind now, or was ahead then. */
export function dayAhead(present = now()): number | undefined {
  const { lastLoginDayTime, earlier: lists } = PlayerInfo.userData;
  const days = [lastLoginDayTime, lists.day.own?.start, ...earlierDays().map(({ midnight }) => midnight)];
  const latest = Math.max(...days.map((day) => Number(day) || 0));
  return latest > present ? latest : undefined;
}

/** Something that each player has at times of his own. */
export interface Dated<T> {
  name: string;
  /** One that is less than so many days ahead waits for its dates. From farther ahead it goes on today. */
  waits: number;
  dates(it: T): Period;
  /** The same at another time. */
  moved(it: T, period: Period): T;
  /** The one that begins now, if any does. */
  fresh(): T | undefined;
}

/** The record of the present, where each has its dates: the one that runs, else the next to come, else a new one. */
export function renewed<T>(record: T, { name, waits, dates, moved, fresh }: Dated<T>, present = now()): T {
  const own = PlayerInfo.userData.earlier[name]?.own;
  const runs = (it: T) => dates(it).start <= present && present < dates(it).end;
  if (!own && runs(record)) return record;

  const today = getNormalTime(present);
  const isAhead = (it: T) => dates(it).start > present;
  const isNext = (it: T) => isAhead(it) && daysSince(today, getNormalTime(dates(it).start)) < waits;
  const maybeBehind = dayAhead(present) !== undefined;
  const kept = earlier(name, record, moved);
  const first = isPeriod(own) ? moved(record, own) : record;
  const running = [record, ...kept, first].findLast(runs);
  if (running === record) {
    // It was moved here, and can go back to its first dates as long as a day speaks for them.
    setEarlier(name, kept, maybeBehind ? own : undefined);
    return record;
  }
  const all = [...kept, first];
  const [next] = (maybeBehind ? all : [first]).filter(isNext).sort((a, b) => dates(a).start - dates(b).start);
  const known = running ?? next;
  if (!known && isAhead(first) && dates(record).end > present) {
    // Whatever the clock has said: what was reached in it goes on today, and ends there.
    const { start, end } = dates(first);
    setEarlier(name, kept, maybeBehind ? { start, end } : undefined);
    return moved(first, { start: today, end: daysLater(today, daysSince(start, end)) });
  }
  const due = known ?? fresh() ?? first;
  const others = all.filter((it) => it !== due);
  setEarlier(name, others);
  return due;
}
