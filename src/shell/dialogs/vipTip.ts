import type { WindowKind } from '../../contracts/windows.ts';
import { shownBestStage } from '../../core/features.ts';
import { notSoldText } from '../../core/selling.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature, vipLevelFor } from '../../core/vip.ts';
import { FEATURES } from '../../data/features.ts';
import { Global, PlayerInfo, runs, Store } from '../../singletons.ts';
import { setUpStoreButton } from '../../ui/storeButton.ts';
import { type VipOffer, vipPerksLayout, vipTipLayout } from './vipTipLayout.ts';

/** Duration of the free trial, in seconds. */
const TRIAL_TIME = 300;

/** Lets every player try a feature for five minutes, at the stage that unlocks it. */
function tryOut(feature: VipOffer): void {
  const stage = shownBestStage();
  if (feature === 'doubleSpeed') {
    if (stage !== FEATURES.doubleSpeed.from || hasVipFeature('doubleSpeed')) return;
    runs.doubleSpeed.add(TRIAL_TIME);
    tip('双倍速度已开启，免费体验5分钟', { timeScale: 3 });
  } else if (stage === FEATURES.automatic.from) {
    if (!hasVipFeature('compose')) runs.autoCompose.add(TRIAL_TIME);
    if (!hasVipFeature('add')) runs.autoAdd.add(TRIAL_TIME);
    tip('自动合成、打造已开启，免费体验5分钟', { timeScale: 3 });
  }
}

/** Tells the player which VIP level opens a feature. Players without a VIP level see an overview of all perks. */
export const vipTip: WindowKind<[feature: VipOffer]> = {
  bundles: ['shared'],
  single: true,
  make(feature) {
    if (Global.cantPay) {
      tip(notSoldText());
      return undefined;
    }
    const { node, parts } =
      PlayerInfo.userData.vip.lv === 0 && feature !== 'doubleSpeed'
        ? vipPerksLayout()
        : vipTipLayout(feature, vipLevelFor(feature));
    setUpStoreButton(parts.go, () => node.close(() => Store?.show('market')));
    node.onClosed(() => tryOut(feature));
    return node;
  },
};
