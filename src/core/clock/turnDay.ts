import { PlayerInfo } from '../../singletons.ts';
import { renewed } from '../earlier.ts';
import { conform, isRecord } from '../shape.ts';
import { daysLater } from './days.ts';

/** Where a day leaves its traces. */
const RECORDS = ['userData', 'questData', 'shareData', 'insertAdData', 'timeData'] as const;

/** By place, as "userData.vip.todayPay.num": what stood there before the next day began; null where nothing did. */
type Traces = Record<string, unknown>;

interface Day {
  midnight: number;
  left?: Traces;
}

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
    else record[name] = record[name] === undefined ? value : conform(record[name], value);
  }
}

/**
 * Begins the day of this midnight, or goes on with it where a clock that was wrong had ended it. `reset` makes all that a
 * day brings as it is in the morning, `renew` begins whatever lasts longer: seasons hold something of their days, too. False
 * when nothing has changed.
 */
export function turnDay(midnight: number, reset: () => void, renew: () => void): boolean {
  const { userData } = PlayerInfo;
  const last: Day = { midnight: userData.lastLoginDayTime! };
  const noon = midnight + (daysLater(midnight, 1) - midnight) / 2;
  const today = renewed<Day>(
    last,
    {
      name: 'day',
      every: 0,
      dates: ({ midnight: start }) => ({ start, end: daysLater(start, 1) }),
      moved: (day, { start }) => ({ ...day, midnight: start }),
      fresh: () => ({ midnight, left: {} }),
    },
    noon,
  );
  userData.lastLoginDayTime = today.midnight;
  // The clock has changed, but not the day.
  if (!today.left) return false;
  const before = structuredClone(records());
  reset();
  last.left = tracesOf(before, records());
  renew();
  putBack(today.left);
  return true;
}
