import { now } from '../../core/now.ts';

const part = (value: number): string => (value === 0 ? '00' : String(value));

/** 9:05 is written 9:5, midnight 00:00. */
export function timeText(ms: number): string {
  const date = new Date(ms);
  return `${part(date.getHours())}:${part(date.getMinutes())}`;
}

/** 11月28日, in the player's own time. */
export function monthDay(ms: number): string {
  const date = new Date(ms);
  return `${date.getMonth() + 1}月${date.getDate()}日`;
}

/** 11月28日00:00 */
export const dateText = (ms: number): string => monthDay(ms) + timeText(ms);

/** From a time of day until midnight. */
export function todayText(from: number): string {
  const today = monthDay(now());
  return `${today}${timeText(from)} 至 ${today}24:00`;
}

export const closingText = (end: number): string => `活动将于${dateText(end)}关闭`;
