import type { CountedAction } from '../../contracts/global.ts';
import type { VideoPlace } from '../../contracts/services.ts';

/** One value for each state: normal, half-crazy, crazy. */
type ByState<T> = readonly [T, T, T];

interface BoostRule {
  place: VideoPlace;
  /** Time that one video or purchase adds. */
  seconds: ByState<number>;
  /** Note about the advantage of the state. */
  notes: ByState<string>;
  quest?: CountedAction;
}

const HALF_HOUR = 1800;

export type Boost = 'doubleDamage' | 'doubleSpeed' | 'addTimeReduce';

export const BOOST_RULES: Readonly<Record<Boost, BoostRule>> = {
  doubleDamage: {
    place: 'doubleDamage',
    seconds: [HALF_HOUR, 2 * HALF_HOUR, 6 * HALF_HOUR],
    notes: ['', '半狂状态时间x2', '疯狂状态时间x6'],
    quest: 'doubleDamage',
  },
  doubleSpeed: {
    place: 'doubleSpeed',
    seconds: [600, 3 * 600, Number.POSITIVE_INFINITY],
    notes: ['', '半狂状态时间x3', '疯狂无限3倍速'],
  },
  addTimeReduce: {
    place: 'fastAdd',
    seconds: [HALF_HOUR, HALF_HOUR, HALF_HOUR],
    notes: ['', '', ''],
    quest: 'fastAdd',
  },
};

/** Returns the remaining time as text, for example 9分5秒. */
export function leftText(seconds: number): string {
  if (seconds <= 0) return '未开启';
  if (seconds === Number.POSITIVE_INFINITY) return '疯狂状态';
  const minutes = Math.floor(seconds / 60);
  return `${minutes > 0 ? `${minutes}分` : ''}${seconds % 60}秒`;
}
