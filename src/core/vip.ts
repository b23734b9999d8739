import { type VipFeature, vipFeatures } from '../data/vip.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** The VIP level that opens a feature; some channels open it earlier. */
export const vipLevelFor = (feature: VipFeature): number =>
  vipFeatures[Global.gamexiao7 ? 'gamexiao7' : 'usual'][feature];

/** Whether a feature is the player's own. Only the pay edition has VIP levels. */
export const vipOpens = (feature: VipFeature): boolean =>
  Global.payGame && PlayerInfo.userData.vip.lv >= vipLevelFor(feature);
