import { decodeNum } from '../../core/encoding.ts';
import { playerName } from '../../core/playerName.ts';
import { BEST_PAYERS, BEST_SPENDERS, type Row } from '../../data/eventRankings.ts';
import { isCount, valueOr } from '../../host/askOnce.ts';
import { PlayerInfo, Store } from '../../singletons.ts';

/**
 * Rankings by payments (`topUP`) and by spent diamonds (`useUP`), the same among new players (`newp…`), and the ranking
 * of new players by stages (`rank`).
 */
export type RankingName = 'topUP' | 'useUP' | 'newpTopUP' | 'newpUseUP' | 'rank';

export interface Ranking {
  /** The best players that are known, first place first. Includes the player if they are among the best. */
  best: readonly Row[];
  /** The player's own amount. */
  amount: number;
  /** The player's place among all players. Undefined until they are ranked. */
  place?: number;
  /** The last place in the ranking. */
  last?: number;
}

/**
 * Returns the current state of a ranking. Undefined means that it is unknown, which hides the event. The game calls
 * this in every tick, so a service should return its latest known answer.
 */
export type Rankings = (name: RankingName) => Ranking | undefined;

/** Inserts the player into the list of the best if their amount is high enough. The last one then drops out. */
function withPlayer(best: readonly Row[], amount: number): Ranking {
  const place = best.findIndex(([, other]) => other < amount);
  const last = best.length;
  if (place < 0) return { best, amount, last };
  const own: Row = [playerName(), amount];
  return { best: [...best.slice(0, place), own, ...best.slice(place, -1)], amount, place: place + 1, last };
}

/** Rankings without a service: a built-in list of names, which the player can join. */
const builtInRankings: Rankings = (name) => {
  // Only a service knows the stages of other new players.
  if (name === 'rank') return { best: [], amount: 0 };
  // Don't let players pay real money to beat made-up names.
  if (Store?.takesMoney()) return undefined;
  const { activity, vip, achievement } = PlayerInfo.userData;
  // The last number is the amount at the end of the ranking. Later payments don't count.
  const [, spent, , finalSpent] = activity.useUP;
  const [, , paid = 0, finalPaid] = activity.topUP;
  switch (name) {
    case 'topUP':
      return withPlayer(BEST_PAYERS, finalPaid ?? paid);
    case 'useUP':
      return withPlayer(BEST_SPENDERS, finalSpent ?? decodeNum(spent));
    case 'newpTopUP':
      return withPlayer(BEST_PAYERS, decodeNum(vip.payNum));
    case 'newpUseUP':
      return withPlayer(BEST_SPENDERS, decodeNum(achievement.diamond));
  }
};

/** Returns the current state of a ranking, from the service if there is one. */
export let rankings = builtInRankings;

const isValidAnswer = (ranking?: Ranking): boolean =>
  !ranking || (Array.isArray(ranking.best) && ranking.best.every(Array.isArray));

/**
 * Wraps a service. Without a valid answer the ranking is unknown: the built-in list would give real rewards for a place
 * among made-up names.
 */
const fromService =
  (service: Rankings): Rankings =>
  (name) => {
    const ranking = valueOr(() => service(name), isValidAnswer, undefined);
    return ranking ? { ...ranking, place: isCount(ranking.place) ? ranking.place : undefined } : undefined;
  };

/** Replaces the built-in rankings by a service. Without an argument, restores them. */
export function useRankings(service?: Rankings): void {
  rankings = service ? fromService(service) : builtInRankings;
}
