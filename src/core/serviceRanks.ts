import { askOnce, isCount, valueOr } from '../host/askOnce.ts';
import type { LastSeason, Ranks } from './matchRanks.ts';

const isText = (value: unknown): boolean => typeof value === 'string';
const isCrownCount = (value: unknown): boolean => isCount(value, 0);
const isSeason = (value?: LastSeason): boolean => !value || isCount(value.stars);

/** Remembers the seasons whose rewards were claimed on this device, by the name of the season that followed. */
interface ClaimedSeasons {
  isClaimed(season: string): boolean;
  markClaimed(season: string): void;
}

/**
 * Returns ranks that a service counts. The device counts too: its `local` values are the fallback while the service has
 * no valid answer. A reward that was claimed on this device can't be claimed again, even if the service doesn't know
 * that yet.
 */
export function serviceRanks(service: Ranks, local: Ranks, { isClaimed, markClaimed }: ClaimedSeasons): Ranks {
  const callBoth = (name: 'matchEnded' | 'keepStar' | 'claimed', won = false): void => {
    local[name](won);
    // A service such as `{ ...ranks, last }` contains the local function, which has just been called.
    if (service[name] === local[name]) return;
    askOnce(
      () => service[name](won),
      () => {},
    );
  };
  const season = () => valueOr(() => service.season(), isText, local.season());
  return {
    stars: () => valueOr(() => service.stars(), isCount, local.stars()),
    season,
    crowns: () => valueOr(() => service.crowns(), isCrownCount, local.crowns()),
    matchEnded: (won) => callBoth('matchEnded', won),
    keepStar: () => callBoth('keepStar'),
    last() {
      const last = valueOr(() => service.last(), isSeason, local.last());
      if (!last) return undefined;
      const { stars, place } = last;
      return { stars, place: isCount(place) ? place : undefined, claimed: last.claimed || isClaimed(season()) };
    },
    claimed() {
      markClaimed(season());
      callBoth('claimed');
    },
  };
}
