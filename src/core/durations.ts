import type { TimeLeft } from '../contracts/global.ts';

/** Splits seconds into hours, minutes and seconds. */
export function changeTime(seconds: number): Omit<TimeLeft, 'd'> {
  const whole = Math.floor(seconds);
  return { h: Math.floor(whole / 3600), m: Math.floor(whole / 60) % 60, s: whole % 60 };
}

/** Splits seconds into days, hours, minutes and seconds. */
export function getLastTime(seconds: number): TimeLeft {
  const { h, m, s } = changeTime(seconds);
  return { d: Math.floor(h / 24), h: h % 24, m, s };
}

/** Formats a duration. Days appear from 48 hours on, and seconds only if there are no hours. */
export function getLastTimeStr(seconds: number): string {
  const { h, m, s } = changeTime(seconds);
  const days = h >= 48 ? Math.floor(h / 24) : 0;
  const hours = h - 24 * days;
  let text = days > 0 ? `${days}天` : '';
  if (hours > 0) text += `${hours}小时`;
  if (m > 0) text += `${m}分`;
  return hours > 0 ? text : `${text}${String(s).padStart(2, '0')}秒`;
}
