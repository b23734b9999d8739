import { daysLater, getNormalTime } from '../core/clock/days.ts';
import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { now } from '../core/now.ts';
import { type Period, periodState } from '../core/period.ts';
import type { StonesRecord, WishRecord } from '../core/records.ts';
import { conform, fill, isNumber, isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/* Wishes and exclusive stones: events that each player has at other times. */

/** How long an event runs and how long it pauses before it comes back, in days. */
interface Rhythm {
  lasts: number;
  rests: number;
}
const WISHES: Rhythm = { lasts: 30, rests: 60 };
const STONES: Rhythm = { lasts: 3, rests: 2 };

/** Days from the start of the newcomers' ranking to a player's first wishes. */
const AFTER_RANKING = 15;

const from = (start: number, { lasts }: Rhythm): Period => ({ start, end: daysLater(start, lasts) });

/** Returns the next period after one that has ended. Periods that the player has missed completely are skipped. */
function next(rhythm: Rhythm, ended: number): Period {
  let start = daysLater(Math.min(ended, getNormalTime(now())), rhythm.rests);
  while (daysLater(start, rhythm.lasts) <= now()) start = daysLater(start, rhythm.lasts + rhythm.rests);
  return from(start, rhythm);
}

/** Returns the record of the period that is running or comes next. */
function renewed<R extends Period>(record: R, rhythm: Rhythm, fresh: Omit<R, keyof Period>): R {
  const state = periodState(record, rhythm.rests);
  if (state === 'over') return { ...fresh, ...next(rhythm, record.end) } as R;
  return state === 'misdated' ? { ...record, ...from(getNormalTime(now()), rhythm) } : record;
}

/** Returns the record with both of its dates, or undefined if neither can be read. */
function dated<R extends Period>(record: R | undefined, rhythm: Rhythm): R | undefined {
  const { start, end } = conform<Partial<Period>>({}, record);
  if (isNumber(start)) return { ...record!, ...from(start, rhythm), ...(isNumber(end) && { end }) };
  return isNumber(end) ? { ...record!, start: daysLater(end, -rhythm.lasts), end } : undefined;
}

const newWishes = (): Omit<WishRecord, keyof Period> => ({ signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] });
const newStones = (): Omit<StonesRecord, keyof Period> => ({ lcGeted: [], q: ZERO, cz: ZERO, free: ZERO });

function renewWishes(): void {
  const { userData } = PlayerInfo;
  const { rankActivity } = userData;
  const ranking = isRecord(rankActivity) ? Date.parse(String(rankActivity.startTime)) : Number.NaN;
  const start = Math.max(getNormalTime(now()), daysLater(ranking, AFTER_RANKING) || 0);
  const record = dated(userData.xy, WISHES) ?? { ...newWishes(), ...from(start, WISHES) };
  userData.xy = renewed(record, WISHES, { ...newWishes(), free: 1 });
}

function renewStones(): void {
  const { userData } = PlayerInfo;
  // The stones strengthen cannons in matches.
  if (!isOpen('matches')) return;
  const record = dated(userData.actZS, STONES) ?? { ...newStones(), ...from(getNormalTime(now()), STONES) };
  userData.actZS = renewed(record, STONES, newStones());
}

export function renewPeriods(): void {
  const { userData } = PlayerInfo;
  if (Global.payGame) {
    renewWishes();
    renewStones();
  }
  // Repair damaged records in both editions: other features read them.
  if (userData.xy) fill(userData.xy, newWishes());
  if (userData.actZS) fill(userData.actZS, newStones());
}
