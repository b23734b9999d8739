import { daysLater, getNormalTime } from '../core/clock/days.ts';
import { renewed } from '../core/earlier.ts';
import { ZERO } from '../core/encoding.ts';
import { isOpen } from '../core/features.ts';
import { now } from '../core/now.ts';
import type { Period } from '../core/period.ts';
import type { StonesRecord, WishRecord } from '../core/records.ts';
import { conform, fill, isNumber, isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Events that each player has at a time of his own. */

/** In days. */
interface Rhythm {
  lasts: number;
  rests: number;
}
const WISHES: Rhythm = { lasts: 30, rests: 60 };
const STONES: Rhythm = { lasts: 3, rests: 2 };

/** New players have the ranking first. */
const AFTER_RANKING = 15;

const from = (start: number, { lasts }: Rhythm): Period => ({ start, end: daysLater(start, lasts) });

/** The period after one that has ended. However long the player was away, it has not ended too. */
function next(rhythm: Rhythm, ended: number): Period {
  let start = daysLater(Math.min(ended, getNormalTime(now())), rhythm.rests);
  while (daysLater(start, rhythm.lasts) <= now()) start = daysLater(start, rhythm.lasts + rhythm.rests);
  return from(start, rhythm);
}

/** The record of the present period, or of the one to come. */
const present = <R extends Period>(name: string, record: R, rhythm: Rhythm, fresh: Omit<R, keyof Period>): R =>
  renewed(record, {
    name,
    waits: rhythm.lasts + rhythm.rests,
    dates: (it) => it,
    moved: (it, { start, end }) => ({ ...it, start, end }),
    fresh: () => ({ ...fresh, ...next(rhythm, record.end) }) as R,
  });

/** A record with both of its dates, as long as it has one that can be read. */
function dated<R extends Period>(record: R | undefined, rhythm: Rhythm): R | undefined {
  const { start, end } = conform<Partial<Period>>({}, record);
  if (isNumber(start)) return { ...record!, ...from(start, rhythm), ...(isNumber(end) && { end }) };
  return isNumber(end) ? { ...record!, start: daysLater(end, -rhythm.lasts), end } : undefined;
}

const newWishes = (): Omit<WishRecord, keyof Period> => ({ signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] });
const newStones = (): Omit<StonesRecord, keyof Period> => ({ lcGeted: [], q: ZERO, cz: ZERO, free: ZERO });

function wishes(): void {
  const { userData } = PlayerInfo;
  const { rankActivity } = userData;
  const ranking = isRecord(rankActivity) ? Date.parse(String(rankActivity.startTime)) : Number.NaN;
  const start = Math.max(getNormalTime(now()), daysLater(ranking, AFTER_RANKING) || 0);
  const record = dated(userData.xy, WISHES) ?? { ...newWishes(), ...from(start, WISHES) };
  userData.xy = present('xy', record, WISHES, { ...newWishes(), free: 1 });
}

function stones(): void {
  const { userData } = PlayerInfo;
  // They strengthen cannons in matches.
  if (!isOpen('matches')) return;
  const record = dated(userData.actZS, STONES) ?? { ...newStones(), ...from(getNormalTime(now()), STONES) };
  userData.actZS = present('actZS', record, STONES, newStones());
}

export function renewPeriods(): void {
  const { userData } = PlayerInfo;
  if (Global.payGame) {
    wishes();
    stones();
  }
  // Damaged ones are read as well.
  if (userData.xy) fill(userData.xy, newWishes());
  if (userData.actZS) fill(userData.actZS, newStones());
}
