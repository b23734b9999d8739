import { ranks } from '../core/matchRanks.ts';
import { STONE_VIDEOS } from '../data/matches.ts';
import { PlayerInfo } from '../singletons.ts';

export function newDay(): void {
  // A season ends also for those who don't look.
  ranks.season();
  PlayerInfo.userData.adZssTime = STONE_VIDEOS;
}
