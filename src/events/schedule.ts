import { EVENTS, type EventName, type WrittenEvent } from '../data/events.ts';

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

/** "2025/1/6+00:00:00" */
function dayIn(text: string): number {
  const [year, month, day] = text.split('+')[0].split('/').map(Number);
  return Date.UTC(year, month - 1, day) / DAY;
}

/** 20250106: tells one period of an event from the next. */
const versionOf = (day: number): number => Number(new Date(day * DAY).toISOString().slice(0, 10).replaceAll('-', ''));

function run(name: EventName, now: number): RunningEvent | undefined {
  const { startTime, endTime, renew, ...event } = EVENTS[name];
  const { dayOf, begin } = BY_OWN_TIME.includes(name) ? OWN : COMMON;
  if (!renew) return { ...event, start: begin(dayIn(startTime)), end: begin(dayIn(endTime)) };
  const { first, days, gap } = renew;
  const today = dayOf(now);
  const since = today - dayIn(first);
  const round = days + gap;
  const start = today - (((since % round) + round) % round);
  if (today >= start + days) return undefined;
  return { ...event, start: begin(start), end: begin(start + days), version: versionOf(start) };
}

/** The events of a moment, without those that rest. */
export function runningEvents(now: number, payGame: boolean): RunningEvents {
  const running: Partial<Record<EventName, RunningEvent>> = {};
  for (const name of Object.keys(EVENTS) as EventName[]) {
    if (EVENTS[name].edition === 'pay' && !payGame) continue;
    const event = run(name, now);
    if (event) running[name] = event;
  }
  return running;
}
