import { PlayerInfo } from '../singletons.ts';
import { type Gain, grant, isGain, withFixedGold } from './gains.ts';

type Promised = readonly Gain[];

/** Grants those promised rewards that are still owed, or `instead` in their place. Returns what was granted. */
function grantOwed(promised: readonly Promised[], instead?: Promised): Gain[] {
  const { userData } = PlayerInfo;
  const paid: Gain[] = [];
  for (const owed of (userData.owed ?? []).filter((gains) => promised.includes(gains))) {
    // Remove them one by one: if granting one of them fails, the others are still owed.
    userData.owed = userData.owed!.filter((gains) => gains !== owed);
    PlayerInfo.saveUserData('userData');
    paid.push(...grant(instead ?? owed));
  }
  return paid;
}

/**
 * Saves a reward as soon as a popup shows it. If the player leaves without claiming it, they get it at the next start.
 * The returned function grants the reward, or `instead` if it has become a larger one.
 */
export function oweReward(gains: Promised): (instead?: Promised) => void {
  const { userData } = PlayerInfo;
  const owed = withFixedGold(gains);
  userData.owed = [...(userData.owed ?? []), owed];
  PlayerInfo.saveUserData('userData');
  return (instead) => void grantOwed([owed], instead);
}

/** Collects the rewards that earlier sessions still owe. The returned function grants them. */
export function owedRewards(): () => Gain[] {
  const { userData } = PlayerInfo;
  const stored: unknown = userData.owed;
  // Keep only what is valid: the save may be damaged.
  const promised = (Array.isArray(stored) ? stored : []).map((gains) =>
    Array.isArray(gains) ? gains.filter(isGain) : [],
  );
  userData.owed = promised;
  return () => grantOwed(promised);
}
