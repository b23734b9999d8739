import { isNumber, isRecord } from '../core/shape.ts';
import { EVENT_NAMES, type EventName, type EventTier, eventTables, type WrittenEvent } from '../data/events.ts';
import { runSafely } from '../engine/failures.ts';
import { settings } from '../settings.ts';

const HOUR = 3600 * 1000;
const DAY = 24 * HOUR;

/** An event of the table with its current period, in ms. */
export interface RunningEvent extends Omit<WrittenEvent, 'startTime' | 'endTime' | 'renew'> {
  start: number;
  end: number;
}

export type RunningEvents = { readonly [Name in EventName]?: RunningEvent };

/** Converts between times in ms and days, which are counted from 1970, in a time zone. */
interface Calendar {
  dayOf(ms: number): number;
  /** Returns the time at which a day begins. */
  startOf(day: number): number;
}

/** Converts a time of day such as "12:30:00" to seconds. */
export function secondsOf(clock: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = clock.split(':').map(Number);
  return 3600 * hours + 60 * minutes + seconds;
}

/** Days in UTC+8. Most events begin at the same moment for all players. */
const UTC8_CALENDAR: Calendar = {
  dayOf: (ms) => Math.floor((ms + 8 * HOUR) / DAY),
  startOf: (day) => day * DAY - 8 * HOUR,
};

/** Days in the player's own time zone, for events that follow the player's day. */
const LOCAL_CALENDAR: Calendar = {
  dayOf(ms) {
    const date = new Date(ms);
    return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;
  },
  startOf: (day) => new Date(1970, 0, 1 + day).getTime(),
};
const LOCAL_TIME_EVENTS: readonly EventName[] = [
  'dayGift',
  'xinshou',
  'lianchong',
  'dayPay',
  'dayFirstPay',
  'dayOnLine',
];

/** Parses a date such as "2025/1/6+00:00:00" into a day and a time of day in ms. */
function parseDate(text: string): { day: number; time: number } {
  const [date, clock = ''] = text.split('+');
  const [year, month, dayOfMonth] = date.split('/').map(Number);
  const [day, time] = [Date.UTC(year, month - 1, dayOfMonth) / DAY, 1000 * secondsOf(clock)];
  if (!isNumber(day + time)) throw new Error(`Invalid date of an event: ${text}`);
  return { day, time };
}

/** Returns the tiers up to the first empty one. */
function tiersOf({ giftList = [] }: WrittenEvent): readonly EventTier[] {
  const end = giftList.findIndex((tier) => !tier?.gift);
  return end < 0 ? giftList : giftList.slice(0, end);
}

/** Checks the lists of an event in advance: reading a broken list later would stop all events. */
const isValid = ({ condition = [], gift = [], giftList = [] }: Omit<RunningEvent, 'start' | 'end'>): boolean =>
  giftList.every(({ need }) => isNumber(need)) &&
  [condition, gift, ...giftList.map((tier) => tier.gift)].every((list) => list.every(isRecord));

/** Version of a period: its first day as a number, such as 20250106. */
const versionOf = (day: number): number => Number(new Date(day * DAY).toISOString().slice(0, 10).replaceAll('-', ''));

/** Returns an event with the period that is running now. Returns undefined in the gap between two periods. */
function withCurrentPeriod(name: EventName, config: WrittenEvent, now: number): RunningEvent | undefined {
  const { startTime, endTime, renew, ...rest } = config;
  const event = { ...rest, giftList: tiersOf(config) };
  if (!isValid(event)) throw new Error(`Invalid event: ${name}`);
  const { dayOf, startOf } = LOCAL_TIME_EVENTS.includes(name) ? LOCAL_CALENDAR : UTC8_CALENDAR;
  if (!renew) {
    const [start, end] = [parseDate(startTime), parseDate(endTime)].map(({ day, time }) => startOf(day) + time);
    return { ...event, start, end };
  }
  const { first, days, gap } = renew;
  const today = dayOf(now);
  const cycle = days + gap;
  const daysSinceFirst = today - parseDate(first).day;
  // Add a cycle before the second modulo: the device clock may be set to a time before the first period.
  const dayInCycle = ((daysSinceFirst % cycle) + cycle) % cycle;
  if (dayInCycle >= days) return undefined;
  const firstDay = today - dayInCycle;
  return { ...event, start: startOf(firstDay), end: startOf(firstDay + days), version: versionOf(firstDay) };
}

/** Unescapes the line breaks of the event tables. */
export const unescapeLines = (text: string): string => text.replaceAll('\\r\\n', '\n');

/** Returns the table in use: recurring events, or the fixed periods of 2022 if `settings.events` is off. */
export const eventTable = () => eventTables[settings.events ? 'repeating' : 'original'];

/** Returns the events at a given time, without recurring events that are in their gap. Invalid events are skipped. */
export function runningEvents(now: number, payGame: boolean): RunningEvents {
  const table = eventTable();
  const running: Partial<Record<EventName, RunningEvent>> = {};
  for (const name of EVENT_NAMES) {
    const config = table[name];
    if (!config || (config.edition === 'pay' && !payGame)) continue;
    runSafely(() => {
      const event = withCurrentPeriod(name, config, now);
      if (event) running[name] = event;
    });
  }
  return running;
}
