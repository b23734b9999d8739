import { STONE_VIDEOS } from '../data/matches.ts';
import { PlayerInfo } from '../singletons.ts';

export function newDay(): void {
  PlayerInfo.userData.adZssTime = STONE_VIDEOS;
}
