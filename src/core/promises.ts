import { PlayerInfo } from '../singletons.ts';
import { counted, type Gain, grant, isGain } from './gains.ts';

type Promised = readonly Gain[];

/** Pays those that are still owed, or what they have become, and tells what it was. */
function pay(promised: readonly Promised[], instead?: Promised): Gain[] {
  const { userData } = PlayerInfo;
  const paid: Gain[] = [];
  for (const owed of (userData.owed ?? []).filter((gains) => promised.includes(gains))) {
    // One by one: what can't be given takes no other promise with it.
    userData.owed = userData.owed!.filter((gains) => gains !== owed);
    PlayerInfo.saveUserData('userData');
    paid.push(...grant(instead ?? owed));
  }
  return paid;
}

/**
 * What a popup promises is the player's from the moment he has earned it: it is kept in his record until he takes it, and
 * whoever leaves before that gets it at the next start. What is paid in the end may be more.
 */
export function promise(gains: Promised): (instead?: Promised) => void {
  const { userData } = PlayerInfo;
  const owed = counted(gains);
  userData.owed = [...(userData.owed ?? []), owed];
  PlayerInfo.saveUserData('userData');
  return (instead) => void pay([owed], instead);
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
