import { changeTime, getLastTime, getLastTimeStr } from '../core/durations.ts';
import { eachTick } from '../engine/component.ts';
import { COLOUR, onColour } from './style.ts';
import { TickingText } from './tickingText.ts';

const twoDigits = (value: number): string => String(value).padStart(2, '0');

/** Formats for a remaining time in seconds. */
export const TIME_FORMAT = {
  /** `04:32`, or `1:04:32` from one hour on. */
  clock(seconds: number): string {
    const { h, m, s } = changeTime(seconds);
    return h > 0 ? `${h}:${twoDigits(m)}:${twoDigits(s)}` : `${twoDigits(m)}:${twoDigits(s)}`;
  },
  /** `4:32`. */
  short: (seconds: number): string => `${Math.floor(seconds / 60)}:${twoDigits(seconds % 60)}`,
  /** `64:32`: without hours. The last minute shows only seconds: `32`. */
  minutes: (seconds: number): string => (seconds < 60 ? twoDigits(seconds) : TIME_FORMAT.short(seconds)),
  /** `04:32`. The last minute shows only seconds: `32`. */
  brief: (seconds: number): string => TIME_FORMAT.clock(seconds).replace(/^00:/, ''),
  /** `0:04:32`, always with hours. */
  hours(seconds: number): string {
    const { h, m, s } = changeTime(seconds);
    return `${h}:${twoDigits(m)}:${twoDigits(s)}`;
  },
  /** `2天7小时33分`, or `12分05秒` in the last hour. */
  words: (seconds: number): string => getLastTimeStr(seconds),
  /** `2天5小时`, `5小时` or `12分钟05秒`: minutes and seconds appear only in the last hour. */
  rough(seconds: number): string {
    const { d, h, m, s } = getLastTime(seconds);
    if (d > 0 || h > 0) return (d > 0 ? `${d}天` : '') + (h > 0 ? `${h}小时` : '');
    return (m > 0 ? `${m}分钟` : '') + (s > 0 ? `${twoDigits(s)}秒` : '');
  },
} as const;

/** From this number of seconds on, the time counts as unlimited and shows as ∞. */
const UNLIMITED = 9_999_999;

/** A label for a remaining time. It reads the time from `left` on every tick; the caller keeps the timer. */
export class Countdown extends TickingText {
  constructor(
    left: () => number,
    format: keyof typeof TIME_FORMAT = 'clock',
    { size = 21, prefix = '' }: { size?: number; prefix?: string } = {},
  ) {
    super(onColour(size, COLOUR.positiveOnDark));
    let shown = Number.NaN;
    const show = () => {
      const seconds = Math.max(0, Math.ceil(left()));
      if (seconds === shown) return;
      shown = seconds;
      this.text = prefix + (seconds >= UNLIMITED ? '∞' : TIME_FORMAT[format](seconds));
    };
    show();
    eachTick(this, show);
  }
}
