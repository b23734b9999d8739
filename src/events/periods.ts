import { getNormalTime, isFarAhead } from '../core/clock/days.ts';
import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import type { StonesRecord, WishRecord } from '../core/records.ts';
import { conform, fill, isNumber, isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { replace } from './earlier.ts';

/** Events that each player has at a time of his own. */

interface Period {
  start: number;
  end: number;
}
/** In days. */
interface Rhythm {
  lasts: number;
  rests: number;
}
const WISHES: Rhythm = { lasts: 30, rests: 60 };
const STONES: Rhythm = { lasts: 3, rests: 2 };

/** New players have the ranking first. */
const AFTER_RANKING = 15;

/** From midnight to midnight, also where a day has 23 hours. */
const plus = (ms: number, days: number): number => new Date(ms).setDate(new Date(ms).getDate() + days);

const from = (start: number, { lasts }: Rhythm): Period => ({ start, end: plus(start, lasts) });

/** The period after one that has ended. However long the player was away, it has not ended too. */
function next(rhythm: Rhythm, ended: number, now: number): Period {
  let start = plus(Math.min(ended, getNormalTime(now)), rhythm.rests);
  while (plus(start, rhythm.lasts) <= now) start = plus(start, rhythm.lasts + rhythm.rests);
  return from(start, rhythm);
}

const holds = ({ start, end }: Period, now: number): boolean => now >= start && now < end;

/** The record of the present period, or of the one to come. */
function present<R extends Period>(
  name: string,
  record: R,
  rhythm: Rhythm,
  fresh: Omit<R, keyof Period>,
  now: number,
): R {
  const today = getNormalTime(now);
  const belongs = (it: R) => holds(it, now);
  if (belongs(record)) return record;
  // Farther ahead than any rest: a wrong clock has dated it. It begins today, with all that was reached in it.
  if (isFarAhead(plus(today, rhythm.rests), record.start)) {
    return replace(name, record, belongs, () => ({ ...record, ...from(today, rhythm) }));
  }
  if (now < record.start) return record;
  return replace(name, record, belongs, () => ({ ...fresh, ...next(rhythm, record.end, now) }) as R);
}

/** A record with both of its dates, as long as it has one that can be read. */
function dated<R extends Period>(record: R | undefined, rhythm: Rhythm): R | undefined {
  const { start, end } = conform<Partial<Period>>({}, record);
  if (isNumber(start)) return { ...record!, ...from(start, rhythm), ...(isNumber(end) && { end }) };
  return isNumber(end) ? { ...record!, start: plus(end, -rhythm.lasts), end } : undefined;
}

const newWishes = (): Omit<WishRecord, keyof Period> => ({ signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] });
const newStones = (): Omit<StonesRecord, keyof Period> => ({ lcGeted: [], q: ZERO, cz: ZERO, free: ZERO });

function wishes(now: number): void {
  const { userData } = PlayerInfo;
  const { rankActivity } = userData;
  const ranking = isRecord(rankActivity) ? Date.parse(String(rankActivity.startTime)) : Number.NaN;
  const start = Math.max(getNormalTime(now), plus(ranking, AFTER_RANKING) || 0);
  const record = dated(userData.xy, WISHES) ?? { ...newWishes(), ...from(start, WISHES) };
  userData.xy = present('xy', record, WISHES, { ...newWishes(), free: 1 }, now);
}

function stones(now: number): void {
  const { userData } = PlayerInfo;
  // They strengthen cannons in matches.
  if (!isOpen('matches')) return;
  const record = dated(userData.actZS, STONES) ?? { ...newStones(), ...from(getNormalTime(now), STONES) };
  userData.actZS = present('actZS', record, STONES, newStones(), now);
}

export function renewPeriods(now: number): void {
  const { userData } = PlayerInfo;
  if (Global.payGame) {
    wishes(now);
    stones(now);
  }
  // Damaged ones are read as well.
  if (userData.xy) fill(userData.xy, newWishes());
  if (userData.actZS) fill(userData.actZS, newStones());
}
