import { KING_TIER, rankOf } from '../data/matches.ts';
import { BEST_IN_MATCHES } from '../data/ranks.ts';
import { PlayerInfo } from '../singletons.ts';
import { earlier, renewed } from './earlier.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';
import { isOpen } from './features.ts';
import { now } from './now.ts';
import type { PvpRecord } from './records.ts';
import { served } from './servedRanks.ts';

/** What a past season has earned. */
export interface LastSeason {
  stars: number;
  /** Among all players, where somebody knows it. */
  place?: number;
  claimed: boolean;
}

/**
 * The player's rank in matches, season by season, each a calendar month. It is asked all the time: a service gives what it
 * has heard last.
 */
export interface Ranks {
  stars(): number;
  /** Of the present one, such as "S13赛季". */
  season(): string;
  /** Seasons that ended in the highest tier. */
  crowns(): number;
  /** Its star counts from now on; a service may put that right later. */
  matchEnded(won: boolean): void;
  /** Gives back the star that the last match has cost. */
  keepStar(): void;
  last(): LastSeason | undefined;
  claimed(): void;
}

const FIRST_YEAR = 2026;

/** Months since the first season; each of them is one. */
function monthOf(ms: number): number {
  const date = new Date(ms);
  return 12 * (date.getFullYear() - FIRST_YEAR) + date.getMonth();
}

const record = () => PlayerInfo.userData.pvpData;

function setStars(stars: number): void {
  record().dwLv = encodeTagNum('dw', Math.max(1, stars));
}

const monthBegin = (month: number): number => new Date(FIRST_YEAR, month).getTime();

/** What belongs to a season. */
type Season = Pick<PvpRecord, 'month' | 'dwLv' | 'lastStars' | 'lastMonth' | 'king'>;

/** So many seasons that have paid are remembered. */
const PAID = 6;

function paidSeasons(): readonly (number | string)[] {
  const { paid, lastGetRank } = record();
  if (Array.isArray(paid)) return paid;
  // Older games know only when the last one has paid.
  return lastGetRank ? [monthOf(lastGetRank) - 1] : [];
}

const hasPaid = (season: number | string): boolean => paidSeasons().includes(season);

function pay(season: number | string): void {
  record().paid = [...paidSeasons(), season].slice(-PAID);
}

/** The month of the season before this one. */
const monthBefore = ({ month = 0, lastMonth = month - 1 }: Season): number => lastMonth;

/** The one after `last`: it begins with one star. `lastMonth`: that of the last one, if the clock has given it another. */
function nextSeason({ month: known, dwLv, king }: Season, month: number, lastMonth = known): Season {
  const stars = decodeTagNum(dwLv);
  return {
    month,
    dwLv: encodeTagNum('dw', 1),
    // Whoever stayed away for a whole season, or has never fought, has nothing to claim for it.
    lastStars: month === known! + 1 && !record().guide ? stars : 0,
    lastMonth,
    king: encodeTagNum('ky', decodeTagNum(king) + Number(rankOf(stars).tier === KING_TIER)),
  };
}

/** A season is a calendar month. */
function renew(): void {
  const data = record();
  // The first one begins when matches open.
  if (!isOpen('matches')) return;
  const month = monthOf(now());
  const { dwLv, lastStars, lastMonth, king } = data;
  const { own } = PlayerInfo.userData.earlier.season ?? {};
  const last: Season = { month: data.month ?? month, dwLv, lastStars, lastMonth, king };
  const season = renewed(last, {
    name: 'season',
    waits: 0,
    dates: (it) => ({ start: monthBegin(it.month!), end: monthBegin(it.month! + 1) }),
    moved: (it, { start }) => ({ ...it, month: monthOf(start) }),
    fresh: () => nextSeason(last, month, own && monthOf(own.start)),
  });
  if (season.month === data.month) return;
  // A wrong clock may have begun it before the last one was over, or may have shown another month between them.
  const before = earlier('season', last).findLast((it) => it.month === season.month! - 1);
  if (before) {
    const { lastStars: reached = 0, king: crowns } = nextSeason(before, season.month!);
    const known = monthBefore(season) === before.month ? season.lastStars : 0;
    Object.assign(season, { lastStars: Math.max(reached, known ?? 0), lastMonth: before.month });
    if (decodeTagNum(crowns) > decodeTagNum(season.king)) season.king = crowns;
  }
  Object.assign(data, { lastStars: undefined, lastMonth: undefined, king: undefined }, season);
  PlayerInfo.saveUserData('userData');
}

/** Among the best players, for whoever has come as far as they have. */
export function placeInMatches(stars: number): number | undefined {
  const at = BEST_IN_MATCHES.findIndex(([, , , , others = 0]) => others <= stars);
  return at < 0 ? undefined : at + 1;
}

/** The season of the last match. */
let lostIn: number | undefined;

/** What a server has said of the season before this month: it knows better than the device. */
let heard: { month?: number; last: LastSeason } | undefined;

export function hearSeason(last?: LastSeason): void {
  heard = last && { month: record().month, last };
}

export const isSeasonHeard = (): boolean => heard !== undefined && heard.month === record().month;

/** On the device: a star for a victory, and one less for a defeat. */
const local: Ranks = {
  stars() {
    renew();
    return decodeTagNum(record().dwLv);
  },
  season() {
    renew();
    return `S${(record().month ?? 0) + 1}赛季`;
  },
  crowns: () => decodeTagNum(record().king),
  matchEnded(won) {
    setStars(local.stars() + (won ? 1 : -1));
    lostIn = record().month;
  },
  keepStar() {
    const stars = local.stars();
    const data = record();
    // It belongs to the season that has just ended.
    if (data.month !== lostIn && data.lastStars) data.lastStars++;
    else setStars(stars + 1);
  },
  last() {
    renew();
    const { lastStars } = record();
    const claimed = hasPaid(monthBefore(record()));
    if (isSeasonHeard()) return { ...heard!.last, claimed: claimed || heard!.last.claimed };
    return lastStars ? { stars: lastStars, place: placeInMatches(lastStars), claimed } : undefined;
  },
  claimed() {
    pay(monthBefore(record()));
    record().lastGetRank = now();
  },
};

export let ranks = local;

/** Puts a service in the place of the device. */
export function useRanks(it?: Ranks): void {
  ranks = it ? served(it, local, { hasPaid, pay }) : local;
}
