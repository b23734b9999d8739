import { PlayerInfo } from '../singletons.ts';

/** Resets today's numbers of closed banners and shown interstitials. */
export function newDay(): void {
  Object.assign(PlayerInfo.insertAdData, { bannerCloseTime: 0, insertShowTimes: 0 });
}
