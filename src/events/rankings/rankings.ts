import { decodeNum } from '../../core/encoding.ts';
import { ownName } from '../../core/ownName.ts';
import { BEST_PAYERS, BEST_SPENDERS, type Row } from '../../data/eventRankings.ts';
import { isCount, valueOr } from '../../host/askOnce.ts';
import { PlayerInfo, Store } from '../../singletons.ts';

/** Rankings by money paid and by diamonds spent, both again among new players only, and by stages among new players. */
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
 * Returns the current state of a ranking, or undefined if it is unknown, which hides the event. It is called all the
 * time, so a service should return its latest known answer.
 */
export type Rankings = (name: RankingName) => Ranking | undefined;

/** Inserts the player into the list of the best if their amount is high enough. The last one then drops out. */
function among(best: readonly Row[], amount: number): Ranking {
  const at = best.findIndex(([, other]) => other < amount);
  const last = best.length;
  if (at < 0) return { best, amount, last };
  const own: Row = [ownName(), amount];
  return { best: [...best.slice(0, at), own, ...best.slice(at, -1)], amount, place: at + 1, last };
}

/** Rankings without a service: a built-in list of names, which the player can join. */
const local: Rankings = (name) => {
  // Only a service knows the stages of other new players.
  if (name === 'rank') return { best: [], amount: 0 };
  // Don't let players pay real money to beat made-up names.
  if (Store?.takesMoney()) return undefined;
  const { activity, vip, achievement } = PlayerInfo.userData;
  const [, spent, , spentInTime] = activity.useUP;
  const [, , paid = 0, paidInTime] = activity.topUP;
  switch (name) {
    case 'topUP':
      return among(BEST_PAYERS, paidInTime ?? paid);
    case 'useUP':
      return among(BEST_SPENDERS, spentInTime ?? decodeNum(spent));
    case 'newpTopUP':
      return among(BEST_PAYERS, decodeNum(vip.payNum));
    case 'newpUseUP':
      return among(BEST_SPENDERS, decodeNum(achievement.diamond));
  }
};

/** Returns the current state of a ranking, from the service if there is one. */
export let rankings = local;

const isRanking = (it?: Ranking): boolean => !it || (Array.isArray(it.best) && it.best.every(Array.isArray));

/**
 * Wraps a service. Without a valid answer the ranking is unknown: the built-in list would give real rewards for a place
 * among made-up names.
 */
const served =
  (it: Rankings): Rankings =>
  (name) => {
    const ranking = valueOr(() => it(name), isRanking, undefined);
    return ranking ? { ...ranking, place: isCount(ranking.place) ? ranking.place : undefined } : undefined;
  };

/** Replaces the built-in rankings by a service. Without an argument, restores them. */
export function useRankings(it?: Rankings): void {
  rankings = it ? served(it) : local;
}
