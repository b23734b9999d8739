import { KING_TIER, rankOf } from '../data/matches.ts';
import { BEST_IN_MATCHES } from '../data/ranks.ts';
import { PlayerInfo } from '../singletons.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';
import { isOpen } from './features.ts';
import { now } from './now.ts';
import { periodState } from './period.ts';
import { serviceRanks } from './serviceRanks.ts';

/** Result of the last season, with its reward. */
export interface LastSeason {
  stars: number;
  /** Place among all players, if it is known. */
  place?: number;
  claimed: boolean;
}

/**
 * The player's rank in matches. A season is a calendar month. These functions are called often, so a service returns the
 * values that it has received last.
 */
export interface Ranks {
  stars(): number;
  /** Returns the name of the current season, such as "S13赛季". */
  season(): string;
  /** Returns the number of seasons that ended in the highest tier. */
  crowns(): number;
  /** Adds a star after a win and removes one after a defeat. A service may correct the count later. */
  matchEnded(won: boolean): void;
  /** Gives back the star that the last match has cost. */
  keepStar(): void;
  last(): LastSeason | undefined;
  /** Remembers that the reward of the last season was paid. */
  claimed(): void;
}

const FIRST_YEAR = 2026;

/** Returns the months since the first season, January 2026. */
function monthOf(ms: number): number {
  const date = new Date(ms);
  return 12 * (date.getFullYear() - FIRST_YEAR) + date.getMonth();
}

const monthBegin = (month: number): number => new Date(FIRST_YEAR, month).getTime();

const record = () => PlayerInfo.userData.pvpData;

function setStars(stars: number): void {
  record().dwLv = encodeTagNum('dw', Math.max(1, stars));
}

/** Number of paid seasons to remember. */
const PAID_SEASONS = 6;

/** Returns the seasons whose reward was paid: by month, or by the name that a service gave to the season after it. */
function paidSeasons(): readonly (number | string)[] {
  const { paid, lastGetRank } = record();
  if (Array.isArray(paid)) return paid;
  // Old saves have only the time of the last reward.
  return lastGetRank ? [monthOf(lastGetRank) - 1] : [];
}

const hasPaid = (season: number | string): boolean => paidSeasons().includes(season);

function markPaid(season: number | string): void {
  record().paid = [...paidSeasons(), season].slice(-PAID_SEASONS);
}

const lastMonth = (): number => (record().month ?? 0) - 1;

/** Ends the current season and begins that of the given month, with one star. */
function beginSeason(month: number): void {
  const data = record();
  const stars = decodeTagNum(data.dwLv);
  // Players who were away for a whole season, or have never played a match, get no reward.
  data.lastStars = month === data.month! + 1 && !data.guide ? stars : 0;
  data.king = encodeTagNum('ky', decodeTagNum(data.king) + Number(rankOf(stars).tier === KING_TIER));
  data.month = month;
  setStars(1);
}

/** Returns to an earlier season, because a wrong clock has begun the stored one too early. */
function resumeSeason(month: number): void {
  const data = record();
  // Its stars are gone if they were already paid for.
  if (!hasPaid(lastMonth())) setStars(Math.max(decodeTagNum(data.dwLv), data.lastStars ?? 0));
  data.lastStars = 0;
  data.month = month;
}

/** Makes sure that the record belongs to this month's season. The first season begins when matches open. */
function updateSeason(): void {
  const data = record();
  const month = monthOf(now());
  if (data.month === month || !isOpen('matches')) return;
  if (data.month === undefined) data.month = month;
  else {
    const state = periodState({ start: monthBegin(data.month), end: monthBegin(data.month + 1) });
    if (state === 'valid') return;
    if (state === 'over') beginSeason(month);
    else resumeSeason(month);
  }
  PlayerInfo.saveUserData('userData');
}

/** Returns the player's place in the list of the best players, or undefined with fewer stars than any of them. */
export function placeInMatches(stars: number): number | undefined {
  const index = BEST_IN_MATCHES.findIndex(([, , , , theirStars = 0]) => theirStars <= stars);
  return index < 0 ? undefined : index + 1;
}

/** Season in which the last match ended. */
let lastMatchSeason: number | undefined;

/** Result of the last season from a server, and the season in which it arrived. It overrides the device's own result. */
let serverResult: { month?: number; last: LastSeason } | undefined;

export function setServerResult(last?: LastSeason): void {
  serverResult = last && { month: record().month, last };
}

export const hasServerResult = (): boolean => serverResult !== undefined && serverResult.month === record().month;

/** Ranks that are counted on the device: a win adds a star, a defeat takes one. */
const local: Ranks = {
  stars() {
    updateSeason();
    return decodeTagNum(record().dwLv);
  },
  season() {
    updateSeason();
    return `S${(record().month ?? 0) + 1}赛季`;
  },
  crowns: () => decodeTagNum(record().king),
  matchEnded(won) {
    setStars(local.stars() + (won ? 1 : -1));
    lastMatchSeason = record().month;
  },
  keepStar() {
    const stars = local.stars();
    const data = record();
    // The match was lost just before the season ended: the star belongs to that season.
    if (data.month !== lastMatchSeason && data.lastStars) data.lastStars++;
    else setStars(stars + 1);
  },
  last() {
    updateSeason();
    const { lastStars } = record();
    const claimed = hasPaid(lastMonth());
    if (hasServerResult()) return { ...serverResult!.last, claimed: claimed || serverResult!.last.claimed };
    return lastStars ? { stars: lastStars, place: placeInMatches(lastStars), claimed } : undefined;
  },
  claimed() {
    markPaid(lastMonth());
    record().lastGetRank = now();
  },
};

export let ranks = local;

/** Lets a service count the ranks. Without an argument the device counts again. */
export function useRanks(service?: Ranks): void {
  ranks = service ? serviceRanks(service, local, { hasPaid, markPaid }) : local;
}
