import { Global, PlayerInfo } from '../singletons.ts';

export function newDay(): void {
  PlayerInfo.userData.xiPaoTime = Global.xiPaoMaxTimes;
}
