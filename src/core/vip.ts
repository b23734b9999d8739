import { type VipFeature, vipFeatures } from '../data/vip.ts';
import { channel } from '../host/channel.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** The VIP level that opens a feature; some channels open it earlier. */
export const vipLevelFor = (feature: VipFeature): number => vipFeatures[channel.vip][feature];

/** Whether a feature is the player's own. Only the pay edition has VIP levels. */
export const vipOpens = (feature: VipFeature): boolean =>
  Global.payGame && PlayerInfo.userData.vip.lv >= vipLevelFor(feature);

/** Where nothing can be bought, VIP levels only show for what they still have to give. */
export const vipShows = (): boolean => Global.payGame && (!Global.cantPay || vipGiftWaits());

/** The gift of a level, or of any, is still to be claimed. Each is given once. */
export function vipGiftWaits(level?: number): boolean {
  const { lv, giftGeted } = PlayerInfo.userData.vip;
  if (!Global.payGame) return false;
  if (level !== undefined) return level <= lv && !giftGeted.includes(level);
  return Array.from({ length: lv }, (_, at) => at + 1).some((reached) => !giftGeted.includes(reached));
}
