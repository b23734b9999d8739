import { askOnce, isCount, valueOr } from '../host/askOnce.ts';
import type { LastSeason, Ranks } from './matchRanks.ts';

const isText = (it: unknown): boolean => typeof it === 'string';
const isWhole = (it: unknown): boolean => isCount(it, 0);
const isSeason = (it?: LastSeason): boolean => !it || isCount(it.stars);
const nothing = (): void => {};

/** Remembers which seasons were paid on this device, by the name of the season that followed. */
interface Paid {
  hasPaid(season: string): boolean;
  pay(season: string): void;
}

/**
 * Returns ranks that a service counts. The device counts too: its values are the fallback while the service has no valid
 * answer. A season that was paid on this device isn't paid again, even if the service doesn't know of the payment yet.
 */
export function serviceRanks(it: Ranks, own: Ranks, { hasPaid, pay }: Paid): Ranks {
  const both =
    (name: 'matchEnded' | 'keepStar' | 'claimed') =>
    (won = false) => {
      own[name](won);
      // A service such as `{ ...ranks, last }` uses the device's own function, which has just been called.
      if (it[name] !== own[name]) askOnce(() => it[name](won), nothing);
    };
  const season = () => valueOr(() => it.season(), isText, own.season());
  const claimed = both('claimed');
  return {
    stars: () => valueOr(() => it.stars(), isCount, own.stars()),
    season,
    crowns: () => valueOr(() => it.crowns(), isWhole, own.crowns()),
    matchEnded: both('matchEnded'),
    keepStar: both('keepStar'),
    last() {
      const last = valueOr(() => it.last(), isSeason, own.last());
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
