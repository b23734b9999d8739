import { PlayerInfo } from '../singletons.ts';
import { type Gain, grant } from './gains.ts';

/**
 * What a popup promises is the player's from the moment he has earned it: it is kept in his record until he takes it, and
 * whoever leaves before that gets it at the next start.
 */
export function promise(gains: readonly Gain[]): () => void {
  const { userData } = PlayerInfo;
  const owed = [...gains];
  userData.owed = [...(userData.owed ?? []), owed];
  PlayerInfo.saveUserData('userData');
  return () => {
    const rest = userData.owed?.filter((other) => other !== owed) ?? [];
    if (rest.length === userData.owed?.length) return;
    userData.owed = rest;
    grant(owed);
    PlayerInfo.saveUserData('userData');
  };
}

/** At the start of the game: pays what was still owed, and tells what it was. */
export function payOwed(): Gain[] {
  const { userData } = PlayerInfo;
  const owed = (userData.owed ?? []).flat();
  if (owed.length === 0) return [];
  delete userData.owed;
  grant(owed);
  PlayerInfo.saveUserData('userData');
  return owed;
}
