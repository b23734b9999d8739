import { PlayerInfo } from '../singletons.ts';

/** Lets the player receive the free bread of the new day. */
export function newDay(): void {
  PlayerInfo.userData.pet.todyBread = false;
}
