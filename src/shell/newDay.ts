import { PlayerInfo } from '../singletons.ts';

/** Advertising: banners closed and interstitials shown. */
export function newDay(): void {
  Object.assign(PlayerInfo.insertAdData, { bannerCloseTime: 0, insertShowTimes: 0 });
}
