import { packCalls } from '../core/giftPacks.ts';
import { PlayerInfo } from '../singletons.ts';
import { travelEnded } from './travelRules.ts';

/** Something waits in the room of the pets. */
export function petCalls(): boolean {
  const { pet } = PlayerInfo.userData;
  return pet.id >= 0 && (!pet.todyBread || travelEnded() || packCalls('petPack'));
}
