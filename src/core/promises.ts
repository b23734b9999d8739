import { PlayerInfo } from '../singletons.ts';
import { type Gain, grant, isGain } from './gains.ts';

type Promised = readonly Gain[];

/** Pays those that are still owed, and tells what it was. */
function pay(promised: readonly Promised[]): Gain[] {
  const { userData } = PlayerInfo;
  const owed = (userData.owed ?? []).filter((gains) => promised.includes(gains));
  if (owed.length === 0) return [];
  userData.owed = userData.owed!.filter((gains) => !owed.includes(gains));
  PlayerInfo.saveUserData('userData');
  const gains = owed.flat();
  grant(gains);
  return gains;
}

/**
 * What a popup promises is the player's from the moment he has earned it: it is kept in his record until he takes it, and
 * whoever leaves before that gets it at the next start.
 */
export function promise(gains: Promised): () => void {
  const { userData } = PlayerInfo;
  const owed = [...gains];
  userData.owed = [...(userData.owed ?? []), owed];
  PlayerInfo.saveUserData('userData');
  return () => void pay([owed]);
}

/** What earlier games still owe; the answer pays it. */
export function oldPromises(): () => Gain[] {
  const { userData } = PlayerInfo;
  const stored: unknown = userData.owed;
  // Of a damaged save, what can still be given.
  const promised = (Array.isArray(stored) ? stored : []).map((gains) =>
    Array.isArray(gains) ? gains.filter(isGain) : [],
  );
  userData.owed = promised;
  return () => pay(promised);
}
