import { getNormalTime } from '../../core/clock/days.ts';
import { renewed } from '../../core/earlier.ts';
import type { Period } from '../../core/period.ts';
import type { UserData } from '../../core/records.ts';
import { PlayerInfo } from '../../singletons.ts';

/** Videos that make the game half crazy, and crazy. */
export const CREAZY_GOALS = [5, 10] as const;

/** Hours of the day at which all begins anew, from the last one of yesterday to the first of tomorrow. */
const TURNS = [-6, 8, 18, 32];
const HOUR = 3_600_000;

/** From one turn to the next. */
function halfDay(now: number, midnight = getNormalTime(now)): Period {
  const turns = TURNS.map((hour) => midnight + hour * HOUR);
  return { start: turns.findLast((turn) => turn <= now)!, end: turns.find((turn) => turn > now)! };
}

type CreazyRecord = Pick<UserData, 'todyAdTimes' | 'creazyType' | 'adHalf'>;

/** What has happened to the crazy state. */
export type CreazyNews = 'half' | 'full' | 'raised' | 'halfOver' | 'fullOver';

export interface CreazyMoment {
  now: number;
  /** When the day began. */
  midnight: number;
  /** The game has just started: it tells of the state that it finds. */
  first?: boolean;
}

/** Brings the state up to the present moment. Many videos begin it, and it lasts until the next turn of the day. */
export function turnCreazy(user: CreazyRecord, { now, midnight, first }: CreazyMoment): CreazyNews | undefined {
  const { todyAdTimes, creazyType: last } = user;
  // Older games know only when somebody looked last.
  const adHalf = user.adHalf ?? halfDay(last?.date ?? (Number(PlayerInfo.timeData.lastDate) || now)).start;
  const begun = halfDay(now, midnight).start;
  // Left out where it isn't crazy: a kept null would count as damage, and the present state would take its place.
  const half = renewed<Partial<CreazyRecord>>(
    { todyAdTimes, adHalf, ...(last && { creazyType: last }) },
    {
      name: 'creazy',
      waits: 0,
      dates: (it) => halfDay(it.adHalf!),
      // Today it goes on in the half day that runs.
      moved: (it, { start }) => ({ ...it, adHalf: start === midnight ? begun : start }),
      fresh: () => ({ todyAdTimes: 0, adHalf: begun }),
    },
    now,
  );
  Object.assign(user, { creazyType: null }, half);
  const state = user.creazyType;
  if (last && !state) return last.type === 2 ? 'fullOver' : 'halfOver';

  const [some, full] = CREAZY_GOALS;
  const type = user.todyAdTimes >= full ? 2 : 1;
  if (!state && user.todyAdTimes < some) return undefined;
  if (state && state.type < type) {
    state.type = type;
    return 'raised';
  }
  if (state && !first) return undefined;
  user.creazyType ??= { date: now, type };
  return user.creazyType.type === 2 ? 'full' : 'half';
}
