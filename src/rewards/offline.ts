import type { WindowKind } from '../contracts/windows.ts';
import { NumMath } from '../core/numMath.ts';
import { tip } from '../core/tip.ts';
import { vipLevelFor, vipOpens } from '../core/vip.ts';
import { after } from '../engine/clock.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../singletons.ts';
import { follow } from '../ui/follow.ts';
import { offlineLayout } from './offlineLayout.ts';
import { chargeOffline, claimOffline, hourlyGold, offlineGold } from './offlineRules.ts';

function giveCharges(): void {
  const { charges, full } = chargeOffline();
  if (charges === 0) return;
  tip(`获得离线打造次数：${charges}`, 2);
  if (full) after(1.5, () => tip('打造次数已达到上限', 2));
  bottom.setAddNum();
}

/** What the cannons earned while nobody looked. More time away meanwhile adds to it. */
export const getOffLineMoney: WindowKind = {
  bundles: ['shared'],
  waits: true,
  make() {
    const { timeData, userData } = PlayerInfo;
    // Several absences are paid at once.
    if (!timeData.away) return undefined;
    const { node, parts } = offlineLayout();
    const hasVip = vipOpens('tripleGoldAway');
    parts.adGameBtns.active = !Global.payGame;
    parts.payGameBtns.active = Global.payGame;
    if (hasVip) {
      // The better one first.
      parts.payGameBtns.x = -150;
      parts.getBtn.x = 160;
    }

    follow(
      node,
      () => `${timeData.away} ${userData.stage}`,
      () => {
        // It has been taken, and the window is on its way out.
        if (!timeData.away) return;
        giveCharges();
        parts.moneyNumLb.text = NumMath.numToString(offlineGold());
        parts.perNumLb.text = `${NumMath.numToString(hourlyGold())}每小时`;
      },
    );

    parts.getBtn.tapped = () => {
      const from = parts.getBtn.toWorld();
      const gains = claimOffline(1);
      // He sees it reach his purse before the next window covers it.
      node.vanish((landed) => game.getGiftAct(gains, { from, landed }));
    };
    const triple = () => {
      Main.showGetMoney(claimOffline(3));
      node.close();
    };
    parts.adBtn.sellForVideo(triple, { place: 'offLine' });
    parts.vipBtn.tapped = () => (hasVip ? triple() : tip(`VIP等级${vipLevelFor('tripleGoldAway')}以上才可领取`));
    return node;
  },
};
