import { isNumber, isRecord } from '../core/shape.ts';
import { EVENT_NAMES, type EventName, type EventTier, eventTables, type WrittenEvent } from '../data/events.ts';
import { guarded } from '../engine/failures.ts';
import { settings } from '../settings.ts';

const HOUR = 3600 * 1000;
const DAY = 24 * HOUR;

/** An event with its present period, in ms. */
export interface RunningEvent extends Omit<WrittenEvent, 'startTime' | 'endTime' | 'renew'> {
  start: number;
  end: number;
}

export type RunningEvents = { readonly [Name in EventName]?: RunningEvent };

/** A calendar counts days since 1970. */
interface Calendar {
  dayOf(ms: number): number;
  /** When a day begins. */
  begin(day: number): number;
}

/** Of a time of day such as "12:30:00". */
export function secondsOf(clock: string): number {
  const [hours = 0, minutes = 0, seconds = 0] = clock.split(':').map(Number);
  return 3600 * hours + 60 * minutes + seconds;
}

/** Most events begin for all players at once, by the time of UTC+8. */
const COMMON: Calendar = {
  dayOf: (ms) => Math.floor((ms + 8 * HOUR) / DAY),
  begin: (day) => day * DAY - 8 * HOUR,
};

/** What counts the player's days keeps his midnight. */
const OWN: Calendar = {
  dayOf(ms) {
    const date = new Date(ms);
    return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;
  },
  begin: (day) => new Date(1970, 0, 1 + day).getTime(),
};
const BY_OWN_TIME: readonly EventName[] = ['dayGift', 'xinshou', 'lianchong', 'dayPay', 'dayFirstPay', 'dayOnLine'];

/** The day and the time of day that "2025/1/6+00:00:00" names. */
function read(text: string): { day: number; time: number } {
  const [date, clock = ''] = text.split('+');
  const [year, month, dayOfMonth] = date.split('/').map(Number);
  const [day, time] = [Date.UTC(year, month - 1, dayOfMonth) / DAY, 1000 * secondsOf(clock)];
  if (!isNumber(day + time)) throw new Error(`no date of an event: ${text}`);
  return { day, time };
}

/** The first that is empty ends them. */
function tiersOf({ giftList = [] }: WrittenEvent): readonly EventTier[] {
  const end = giftList.findIndex((tier) => !tier?.gift);
  return end < 0 ? giftList : giftList.slice(0, end);
}

/** Its lists are read later, and together with those of all others. */
const isWhole = ({ condition = [], gift = [], giftList = [] }: Omit<RunningEvent, 'start' | 'end'>): boolean =>
  giftList.every(({ need }) => isNumber(need)) &&
  [condition, gift, ...giftList.map((tier) => tier.gift)].every((list) => list.every(isRecord));

/** 20250106: tells one period of an event from the next. */
const versionOf = (day: number): number => Number(new Date(day * DAY).toISOString().slice(0, 10).replaceAll('-', ''));

function run(name: EventName, written: WrittenEvent, now: number): RunningEvent | undefined {
  const { startTime, endTime, renew, ...rest } = written;
  const event = { ...rest, giftList: tiersOf(written) };
  if (!isWhole(event)) throw new Error(`an event can't be read: ${name}`);
  const { dayOf, begin } = BY_OWN_TIME.includes(name) ? OWN : COMMON;
  if (!renew) {
    const [start, end] = [read(startTime), read(endTime)].map(({ day, time }) => begin(day) + time);
    return { ...event, start, end };
  }
  const { first, days, gap } = renew;
  const today = dayOf(now);
  const since = today - read(first).day;
  const round = days + gap;
  const start = today - (((since % round) + round) % round);
  if (today >= start + days) return undefined;
  return { ...event, start: begin(start), end: begin(start + days), version: versionOf(start) };
}

/** The tables write line breaks as four letters. */
export const linesOf = (text: string): string => text.replaceAll('\\r\\n', '\n');

/** The table that events are read from. */
export const eventTable = () => eventTables[settings.events ? 'alive' : 'shipped'];

/** The events of a moment, without those that rest. One that can't be read is left out, and no other. */
export function runningEvents(now: number, payGame: boolean): RunningEvents {
  const table = eventTable();
  const running: Partial<Record<EventName, RunningEvent>> = {};
  for (const name of EVENT_NAMES) {
    const written = table[name];
    if (!written || (written.edition === 'pay' && !payGame)) continue;
    guarded(() => {
      const event = run(name, written, now);
      if (event) running[name] = event;
    });
  }
  return running;
}
