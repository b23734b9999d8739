import { PlayerInfo } from '../singletons.ts';

export function newDay(): void {
  PlayerInfo.userData.pet.todyBread = false;
}
