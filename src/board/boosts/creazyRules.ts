import type { UserData } from '../../core/records.ts';

/** Videos that make the game half crazy, and crazy. */
export const CREAZY_GOALS = [5, 10] as const;

/** Hours of the day at which all begins anew. */
const TURNS = [8, 18];
const HOUR = 3_600_000;

type CreazyRecord = Pick<UserData, 'todyAdTimes' | 'creazyType'>;

/** What has happened to the crazy state. */
export type CreazyNews = 'half' | 'full' | 'raised' | 'halfOver' | 'fullOver';

export interface CreazyMoment {
  now: number;
  /** When the day began. */
  midnight: number;
  /** The last time that anybody looked. */
  last: number;
  /** The game has just started: it tells of the state that it finds. */
  first?: boolean;
}

/** Brings the state up to the present moment. Many videos begin it, and it lasts until the next turn of the day. */
export function turnCreazy(user: CreazyRecord, { now, midnight, last, first }: CreazyMoment): CreazyNews | undefined {
  const state = user.creazyType;
  // A date that is still to come is a clock's mistake.
  const since = state && state.date <= now ? state.date : last;
  const turned = TURNS.some((hour) => {
    const turn = midnight + hour * HOUR;
    return since < turn && now >= turn;
  });
  if (turned) {
    Object.assign(user, { todyAdTimes: 0, creazyType: null });
    return state ? (state.type === 2 ? 'fullOver' : 'halfOver') : undefined;
  }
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
