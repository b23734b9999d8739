import { now } from '../../core/now.ts';

const hourOrMinute = (value: number): string => (value === 0 ? '00' : String(value));

/** Formats a time without leading zeros, except that 0 is written as 00: 9:5, 10:00. */
function timeText(ms: number): string {
  const date = new Date(ms);
  return `${hourOrMinute(date.getHours())}:${hourOrMinute(date.getMinutes())}`;
}

/** Formats a date in the player's time zone: 11月28日. */
export function monthDay(ms: number): string {
  const date = new Date(ms);
  return `${date.getMonth() + 1}月${date.getDate()}日`;
}

/** Formats date and time: 11月28日00:00. */
export const dateText = (ms: number): string => monthDay(ms) + timeText(ms);

/** Formats a period that lasts until midnight today. */
export function todayText(start: number): string {
  const today = monthDay(now());
  return `${today}${timeText(start)} 至 ${today}24:00`;
}

export const closingText = (end: number): string => `活动将于${dateText(end)}关闭`;
