import { hasLostDate } from './clock/days.ts';
import { now } from './now.ts';
import { isRecord } from './shape.ts';

const DAY = 24 * 3600 * 1000;

/** Start and end, in ms since 1970. */
export interface Period {
  start: number;
  end: number;
}

/** Returns the period if it is running now. */
export const whileRunning = <P extends Period>(period: P | undefined): P | undefined =>
  isRecord(period) && now() >= period.start && now() < period.end ? period : undefined;

/**
 * Returns the state of a period that repeats, with `pauseDays` between two periods. `over` means that the next one is
 * due. `misdated` means that it starts later than possible, because a wrong clock has dated it. It then has to start
 * today and keep its progress.
 */
export function periodState({ start, end }: Period, pauseDays = 0): 'valid' | 'over' | 'misdated' {
  const present = now();
  if (hasLostDate(present)) return 'valid';
  // An end that can't be read counts as over.
  if (!(present < end)) return 'over';
  return start > present + (pauseDays + 1) * DAY ? 'misdated' : 'valid';
}
