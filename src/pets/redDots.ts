import { hasPackRedDot } from '../core/giftPacks.ts';
import { PlayerInfo } from '../singletons.ts';
import { travelEnded } from './travelRules.ts';

/** Returns whether the pet button needs a red dot: free bread, a finished journey or a new gift pack is waiting. */
export function hasPetRedDot(): boolean {
  const { pet } = PlayerInfo.userData;
  return pet.id >= 0 && (!pet.todyBread || travelEnded() || hasPackRedDot('petPack'));
}
