import { Global, PlayerInfo } from '../singletons.ts';

/** Restores the daily number of reforges. */
export function newDay(): void {
  PlayerInfo.userData.xiPaoTime = Global.xiPaoMaxTimes;
}
