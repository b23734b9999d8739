import { getNormalTime, isFarAhead } from '../core/clock/days.ts';
import { ZERO } from '../core/encoding.ts';
import { fill, isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Events that each player has at a time of his own. */

const DAY = 24 * 3600 * 1000;

interface Rhythm {
  lasts: number;
  rests: number;
}
const WISHES: Rhythm = { lasts: 30 * DAY, rests: 60 * DAY };
const STONES: Rhythm = { lasts: 3 * DAY, rests: 2 * DAY };

/** Shown stage from which exclusive stones are offered. */
const STONES_FROM = 251;
/** New players have the ranking first. */
const AFTER_RANKING = 15 * DAY;

/** The period after one that has ended. However long the player was away, it has not ended too. */
function next({ lasts, rests }: Rhythm, ended: number, now: number): { start: number; end: number } {
  let start = Math.min(ended, getNormalTime(now)) + rests;
  while (start + lasts <= now) start += lasts + rests;
  return { start, end: start + lasts };
}

/**
 * When the present period ends; nothing where there has been none. One that is farther ahead than any rest was dated by
 * a wrong clock: it begins today, with all that was reached in it.
 */
function endOf(record: unknown, { lasts, rests }: Rhythm, now: number): number | undefined {
  if (!isRecord(record) || !Number.isFinite(record.end)) return undefined;
  const start = getNormalTime(now);
  if (isFarAhead(start + rests, record.start as number)) Object.assign(record, { start, end: start + lasts });
  return record.end as number;
}

function wishes(now: number): void {
  const { userData } = PlayerInfo;
  const fresh = { signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] as [string, number] };
  const ended = endOf(userData.xy, WISHES, now);
  if (ended === undefined) {
    const { rankActivity } = userData;
    const ranking = isRecord(rankActivity) ? new Date(rankActivity.startTime as string).getTime() : Number.NaN;
    const start = Math.max(getNormalTime(now), ranking + AFTER_RANKING || 0);
    userData.xy = { ...fresh, start, end: start + WISHES.lasts };
  } else if (now > ended) userData.xy = { ...fresh, ...next(WISHES, ended, now), free: 1 };
  else fill(userData.xy!, fresh);
}

function stones(now: number): void {
  const { userData } = PlayerInfo;
  if (userData.bestStage + 1 < STONES_FROM) return;
  const fresh = { lcGeted: [], q: ZERO, cz: ZERO, free: ZERO };
  const ended = endOf(userData.actZS, STONES, now);
  if (ended === undefined) {
    const start = getNormalTime(now);
    userData.actZS = { ...fresh, start, end: start + STONES.lasts };
  } else if (now > ended) userData.actZS = { ...fresh, ...next(STONES, ended, now) };
  else fill(userData.actZS!, fresh);
}

export function renewPeriods(now: number): void {
  if (!Global.payGame) return;
  wishes(now);
  stones(now);
}
