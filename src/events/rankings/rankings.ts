import { decodeNum } from '../../core/encoding.ts';
import { ownName } from '../../core/ownName.ts';
import { BEST_PAYERS, BEST_SPENDERS, type Row } from '../../data/eventRankings.ts';
import { isCount, said } from '../../host/asked.ts';
import { PlayerInfo, Store } from '../../singletons.ts';

/** Of money paid, of diamonds spent, the same among newcomers, and of their stages. */
export type RankingName = 'topUP' | 'useUP' | 'newpTopUP' | 'newpUseUP' | 'rank';

export interface Ranking {
  /** Best first, as far as they are known, with the player where he is one of them. */
  best: readonly Row[];
  /** What the player has reached. */
  amount: number;
  /** Among all; none until he is ranked. */
  place?: number;
  /** Nobody is ranked behind this place. */
  last?: number;
}

/**
 * How a ranking stands at the moment; nothing while nobody knows, and then it isn't held. It is asked all the time: a
 * service gives what it has heard last.
 */
export type Rankings = (name: RankingName) => Ranking | undefined;

/** Whoever has more than one of the best stands before him, and the last one drops out. */
function among(best: readonly Row[], amount: number): Ranking {
  const at = best.findIndex(([, other]) => other < amount);
  const last = best.length;
  if (at < 0) return { best, amount, last };
  const own: Row = [ownName(), amount];
  return { best: [...best.slice(0, at), own, ...best.slice(at, -1)], amount, place: at + 1, last };
}

/** On the device: a list of names, which the player can join. */
const local: Rankings = (name) => {
  // How far other newcomers have come, only a service knows.
  if (name === 'rank') return { best: [], amount: 0 };
  // Nobody pays real money to beat names from a table.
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

export let rankings = local;

const isRanking = (it?: Ranking): boolean => !it || (Array.isArray(it.best) && it.best.every(Array.isArray));

/** What it can't say yet, nobody knows: a place among the device's names would bring the rewards of a real one. */
const served =
  (it: Rankings): Rankings =>
  (name) => {
    const ranking = said(() => it(name), isRanking, undefined);
    return ranking ? { ...ranking, place: isCount(ranking.place) ? ranking.place : undefined } : undefined;
  };

/** Puts a service in the place of the device. */
export function useRankings(it?: Rankings): void {
  rankings = it ? served(it) : local;
}
