import type { Period } from '../../core/period.ts';
import type { Records } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import type { Step } from './step.ts';

/*
 * Older versions of the game used the device clock only. In case it was wrong they kept histories of days, seasons and
 * events, and moved periods to other dates for a while.
 */

type OldRecords = Records & {
  userData: {
    /** First dates of the periods that were moved. */
    earlier?: Record<string, { own?: Period } | undefined>;
    /** Month of the last season. A wrong clock may have shown other months since then. */
    pvpData: { lastMonth?: number };
  };
  /** Latest time that was counted before the clock went back. */
  timeData: { latest?: number };
};

const OLD_FIELDS = ['earlier', 'bought', 'day', 'lastMonth', 'latest', 'ranTo'];

/** Writes dates in the form that the record uses. */
function setDates(record: Record<string, unknown>, { start, end }: Period): void {
  if ('endTime' in record) record.endTime = end / 1000;
  else if (typeof record.start === 'number') Object.assign(record, { start, end });
  else Object.assign(record, { start: new Date(start).toISOString(), end: new Date(end).toISOString() });
}

/**
 * Removes the histories. A period that is running by its first dates gets them back, and a season of matches that was paid
 * stays paid.
 */
export const clockHistory: Step = (records, { now }) => {
  const { userData, questData, timeData } = records as OldRecords;
  const { earlier, pvpData, yk, zhanling, xy, actZS, lianchong } = userData;
  for (const [name, record] of Object.entries({ zhanling, xy, actZS, lianchong, xsData: questData.xsData })) {
    const first = isRecord(earlier) ? earlier[name]?.own : undefined;
    if (isRecord(record) && first && first.start <= now && now < first.end) setDates(record, first);
  }
  const { paid, lastMonth, month } = pvpData;
  if (Array.isArray(paid) && paid.includes(lastMonth!)) paid.push(month! - 1);
  if (timeData.latest! <= now) timeData.lastDate = timeData.latest!;
  for (const owner of [userData, yk, pvpData, timeData]) {
    for (const name of OLD_FIELDS) Reflect.deleteProperty(owner, name);
  }
};
