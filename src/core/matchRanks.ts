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
 * The player's rank in matches. A season is a calendar month. These functions are called often, so a service returns
 * the values that it has received last.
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
  /** Remembers that the reward of the last season has been claimed. */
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

/** Number of claimed seasons to remember. */
const REMEMBERED_SEASONS = 6;

/**
 * Returns the seasons whose reward was claimed: by month, or by the name that a service gave to the season after it.
 */
function claimedSeasons(): readonly (number | string)[] {
  const { paid, lastGetRank } = record();
  if (Array.isArray(paid)) return paid;
  // Old saves have only the time of the last reward.
  return lastGetRank ? [monthOf(lastGetRank) - 1] : [];
}

const isClaimed = (season: number | string): boolean => claimedSeasons().includes(season);

function markClaimed(season: number | string): void {
  record().paid = [...claimedSeasons(), season].slice(-REMEMBERED_SEASONS);
}

const previousMonth = (): number => (record().month ?? 0) - 1;

/** Returns the month of the season that has ended with `lastStars`. Old saves lack it. */
const lastMonth = (): number => record().lastMonth ?? previousMonth();

/**
 * Counts a season that has ended with so many stars, if they reach the highest tier. A `change` of -1 takes it back.
 */
function countCrown(stars: number, change: 1 | -1): void {
  const data = record();
  if (rankOf(stars).tier === KING_TIER) data.king = encodeTagNum('ky', decodeTagNum(data.king) + change);
}

/** Ends the current season and begins that of the given month, with one star. */
function beginSeason(month: number): void {
  const data = record();
  const stars = decodeTagNum(data.dwLv);
  countCrown(stars, 1);
  // Players who have never played a match get no reward.
  data.lastStars = data.guide ? 0 : stars;
  data.lastMonth = data.month;
  data.month = month;
  setStars(1);
}

/** Returns to an earlier season, because a wrong clock has begun the stored one too early. */
function resumeSeason(month: number): void {
  const data = record();
  const { lastStars = 0 } = data;
  // Its stars are only restored if their reward hasn't been claimed yet.
  if (lastStars > 0 && lastMonth() === month && !isClaimed(month)) {
    countCrown(lastStars, -1);
    setStars(Math.max(decodeTagNum(data.dwLv), lastStars));
  }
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

/**
 * Result of the last season from a server, and the season in which it arrived. It overrides the device's own result.
 */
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
    if (data.lastStars && previousMonth() === lastMatchSeason) data.lastStars++;
    else setStars(stars + 1);
  },
  last() {
    updateSeason();
    const claimed = isClaimed(previousMonth());
    if (hasServerResult()) return { ...serverResult!.last, claimed: claimed || serverResult!.last.claimed };
    const { lastStars } = record();
    // Players who were away for a whole season get no reward.
    if (!lastStars || lastMonth() !== previousMonth()) return undefined;
    return { stars: lastStars, place: placeInMatches(lastStars), claimed };
  },
  claimed() {
    markClaimed(previousMonth());
    record().lastGetRank = now();
  },
};

export let ranks = local;

/** Lets a service count the ranks. Without an argument the device counts again. */
export function useRanks(service?: Ranks): void {
  ranks = service ? serviceRanks(service, local, { isClaimed, markClaimed }) : local;
}
