import type { WindowKind } from '../contracts/windows.ts';
import { NumMath } from '../core/numMath.ts';
import { tip } from '../core/tip.ts';
import { hasVipFeature, vipLevelFor } from '../core/vip.ts';
import { after } from '../engine/clock.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../singletons.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { offlineLayout } from './offlineLayout.ts';
import { chargeOffline, claimOffline, hourlyGold, offlineGold } from './offlineRules.ts';

function grantCharges(): void {
  const { charges, full } = chargeOffline();
  if (charges === 0) return;
  tip(`获得离线打造次数：${charges}`, { timeScale: 2 });
  if (full) after(1.5, () => tip('打造次数已达到上限', { timeScale: 2 }));
  bottom.setAddNum();
}

/**
 * Popup with the gold that the cannons earned while the player was away. If they leave again before claiming it, the
 * amount grows.
 */
export const getOffLineMoney: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  make() {
    const { timeData, userData } = PlayerInfo;
    // Another popup has already paid for this absence.
    if (!timeData.away) return undefined;
    const { node, parts } = offlineLayout();
    const canTriple = hasVipFeature('tripleGoldAway');
    parts.adGameBtns.active = !Global.payGame;
    parts.payGameBtns.active = Global.payGame;
    if (canTriple) {
      // The better option comes first.
      parts.payGameBtns.x = -150;
      parts.getBtn.x = 160;
    }

    watchRecords(
      node,
      () => `${timeData.away} ${userData.stage}`,
      () => {
        // The gold has been claimed and the window is closing.
        if (!timeData.away) return;
        grantCharges();
        parts.moneyNumLb.text = NumMath.numToString(offlineGold());
        parts.perNumLb.text = `${NumMath.numToString(hourlyGold())}每小时`;
      },
    );

    parts.getBtn.tapped = () => {
      const from = parts.getBtn.toWorld();
      const gains = claimOffline(1);
      // Wait until the gold has reached its counter, before another window covers it.
      node.closeAfter((landed) => game.getGiftAct(gains, { from, landed }));
    };
    const triple = () => {
      Main.showGetMoney(claimOffline(3));
      node.close();
    };
    parts.adBtn.sellForVideo(triple, { place: 'offLine' });
    parts.vipBtn.tapped = () => (canTriple ? triple() : tip(`VIP等级${vipLevelFor('tripleGoldAway')}以上才可领取`));
    return node;
  },
};
