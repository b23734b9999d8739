import { type VipFeature, vipFeatures } from '../data/vip.ts';
import { channel } from '../host/channel.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Returns the VIP level that unlocks a feature. It is lower on some channels. */
export const vipLevelFor = (feature: VipFeature): number => vipFeatures[channel.vipTable][feature];

/** Returns whether the player's VIP level unlocks a feature. Always false in the video edition. */
export const hasVipFeature = (feature: VipFeature): boolean =>
  Global.payGame && PlayerInfo.userData.vip.lv >= vipLevelFor(feature);

/**
 * Returns whether to show the player's VIP level. If nothing can be bought, it is only shown while a gift can be
 * claimed.
 */
export const isVipShown = (): boolean => Global.payGame && (!Global.cantPay || hasVipGift());

/** Returns whether the player can claim the one-time gift of a VIP level, or of any level if none is given. */
export function hasVipGift(level?: number): boolean {
  const { lv, giftGeted } = PlayerInfo.userData.vip;
  if (!Global.payGame) return false;
  if (level !== undefined) return level <= lv && !giftGeted.includes(level);
  const reachedLevels = Array.from({ length: lv }, (_, index) => index + 1);
  return reachedLevels.some((reached) => !giftGeted.includes(reached));
}
