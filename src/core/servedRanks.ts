import { asked, isCount, said } from '../host/asked.ts';
import type { LastSeason, Ranks } from './matchRanks.ts';

const isText = (it: unknown): boolean => typeof it === 'string';
const isWhole = (it: unknown): boolean => isCount(it, 0);
const isSeason = (it?: LastSeason): boolean => !it || isCount(it.stars);
const nothing = (): void => {};

/** Which seasons have paid here, by the name of the one that followed. */
interface Paid {
  hasPaid(season: string): boolean;
  pay(season: string): void;
}

/**
 * Ranks that a service counts. The device counts along, and says what the service can't say yet. A season that has paid
 * here doesn't pay again before the service has heard of it.
 */
export function served(it: Ranks, own: Ranks, { hasPaid, pay }: Paid): Ranks {
  const both =
    (name: 'matchEnded' | 'keepStar' | 'claimed') =>
    (won = false) => {
      own[name](won);
      // What a service has left to the device, as `{ ...ranks, last }` does, is counted already.
      if (it[name] !== own[name]) asked(() => it[name](won), nothing);
    };
  const season = () => said(() => it.season(), isText, own.season());
  const claimed = both('claimed');
  return {
    stars: () => said(() => it.stars(), isCount, own.stars()),
    season,
    crowns: () => said(() => it.crowns(), isWhole, own.crowns()),
    matchEnded: both('matchEnded'),
    keepStar: both('keepStar'),
    last() {
      const last = said(() => it.last(), isSeason, own.last());
      if (!last) return undefined;
      const { stars, place } = last;
      return { stars, place: isCount(place) ? place : undefined, claimed: last.claimed || hasPaid(season()) };
    },
    claimed() {
      pay(season());
      claimed();
    },
  };
}
