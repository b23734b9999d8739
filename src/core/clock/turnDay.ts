import { PlayerInfo } from '../../singletons.ts';
import { type Day, earlierDays, setEarlier } from '../earlier.ts';
import { conform, isRecord } from '../shape.ts';
import { daysLater, daysSince } from './days.ts';

/** Where a day leaves its traces. */
const RECORDS = ['userData', 'questData', 'shareData', 'insertAdData', 'timeData'] as const;

/** By place, as "userData.vip.todayPay.num": what stood there before the next day began; null where nothing did. */
type Traces = Record<string, unknown>;

const records = (): Record<string, unknown> => Object.fromEntries(RECORDS.map((key) => [key, PlayerInfo[key]]));

function tracesOf(before: Record<string, unknown>, after: Record<string, unknown>, place = ''): Traces {
  const traces: Traces = {};
  for (const name of new Set([...Object.keys(before), ...Object.keys(after)])) {
    const [was, is] = [before[name], after[name]];
    if (isRecord(was) && isRecord(is)) Object.assign(traces, tracesOf(was, is, `${place}${name}.`));
    else if (JSON.stringify(was) !== JSON.stringify(is)) traces[place + name] = was ?? null;
  }
  return traces;
}

function putBack(traces: Traces): void {
  for (const [place, value] of Object.entries(traces)) {
    const path = place.split('.');
    const name = path.pop()!;
    const record = path.reduce<unknown>((part, step) => (isRecord(part) ? part[step] : undefined), records());
    if (!isRecord(record)) continue;
    if (value === null) delete record[name];
    else record[name] = conform(record[name], value);
  }
}

/**
 * Begins the day of this midnight, or goes on with it where a clock that was wrong had ended it. `reset` makes all that a
 * day brings as it is in the morning, `renew` begins whatever lasts longer: seasons hold something of their days, too.
 * False when the day is the same.
 */
export function turnDay(midnight: number, reset: () => void, renew: () => void): boolean {
  const { userData } = PlayerInfo;
  const isToday = (day: number) => daysSince(day, midnight) === 0;
  const shown = userData.lastLoginDayTime!;
  if (isToday(shown)) return false;

  userData.lastLoginDayTime = midnight;
  const first = userData.earlier.day.own?.start ?? shown;
  const days = earlierDays();
  if (isToday(first)) {
    setEarlier('day', days);
    return false;
  }
  const back = days.findLast((day) => isToday(day.midnight));
  if (!back && midnight < shown) {
    // The clock was set back to a day that nobody knows: the last one goes on, and keeps its first date as well.
    setEarlier('day', days, { start: first, end: daysLater(first, 1) });
    return false;
  }
  // Where today lies between its two dates, and the days before lead up to the other one, the clock was ahead at first.
  const isBetween = shown < midnight && midnight < first;
  const wasAhead = isBetween && days.length > 0 && days.every((day) => day.midnight < shown);
  // So were the first dates of all that was moved since.
  if (wasAhead) for (const list of Object.values(userData.earlier)) delete list.own;
  const before = structuredClone(records());
  reset();
  const last: Day = { midnight: wasAhead ? shown : first, left: tracesOf(before, records()) };
  setEarlier('day', [...days.filter((day) => day !== back), last]);
  renew();
  if (back) putBack(back.left);
  return true;
}
