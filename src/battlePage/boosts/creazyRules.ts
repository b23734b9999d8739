import { getNormalTime, hasLostDate } from '../../core/clock/days.ts';
import type { UserData } from '../../core/records.ts';
import { PlayerInfo } from '../../singletons.ts';

/** Numbers of videos that start the half-crazy and the crazy state. */
export const CREAZY_GOALS = [5, 10] as const;

/** Hours at which a half day begins, counted from the last midnight. The first one lies on the day before. */
const HALF_DAY_STARTS = [-6, 8, 18];

/** Returns the start of the half day in which a time lies. */
const halfDayOf = (ms: number, midnight = getNormalTime(ms)): number =>
  HALF_DAY_STARTS.map((hour) => new Date(midnight).setHours(hour)).findLast((begin) => begin <= ms)!;

type CreazyRecord = Pick<UserData, 'todyAdTimes' | 'creazyType' | 'adHalf'>;

/** Changes of the crazy state that have a message for the player. */
export type CreazyChange = 'half' | 'full' | 'raised' | 'halfOver' | 'fullOver';

export interface CreazyMoment {
  now: number;
  /** The last local midnight. */
  midnight: number;
  /** The game has just started: report the state even if it hasn't changed. */
  first?: boolean;
}

/**
 * Updates the crazy state and returns what has changed. Watching enough videos within a half day starts it, and it
 * lasts until that half day ends.
 */
export function updateCreazyRecord(
  user: CreazyRecord,
  { now, midnight, first }: CreazyMoment,
): CreazyChange | undefined {
  const last = user.creazyType;
  const currentHalfDay = halfDayOf(now, midnight);
  // Old saves have only the time of the last check.
  const lastHalfDay = user.adHalf ?? halfDayOf(last?.date ?? (Number(PlayerInfo.timeData.lastDate) || now));
  if (lastHalfDay < currentHalfDay) Object.assign(user, { todyAdTimes: 0, creazyType: null });
  // Keep the last known half day while the device has lost its date. The state continues when the date is back.
  if (!hasLostDate(now)) user.adHalf = currentHalfDay;
  const state = user.creazyType;
  if (last && !state) return last.type === 2 ? 'fullOver' : 'halfOver';

  const [half, full] = CREAZY_GOALS;
  const type = user.todyAdTimes >= full ? 2 : 1;
  if (!state && user.todyAdTimes < half) return undefined;
  if (state && state.type < type) {
    state.type = type;
    return 'raised';
  }
  if (state && !first) return undefined;
  user.creazyType ??= { date: now, type };
  return user.creazyType.type === 2 ? 'full' : 'half';
}
