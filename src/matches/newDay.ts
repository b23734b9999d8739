import { STONE_VIDEOS } from '../data/matches.ts';
import { PlayerInfo } from '../singletons.ts';

/** Resets the daily number of videos that give stones for exclusive cannons. */
export function newDay(): void {
  PlayerInfo.userData.adZssTime = STONE_VIDEOS;
}
