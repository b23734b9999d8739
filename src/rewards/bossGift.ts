import type { WindowKind } from '../contracts/windows.ts';
import { cannonId } from '../core/cannonKinds.ts';
import { randomCannonType } from '../core/cannonRules.ts';
import { getStoreMoneyBaseNum } from '../core/economy.ts';
import type { Gain } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { oweReward } from '../core/owedRewards.ts';
import { tip } from '../core/tip.ts';
import { hasVipFeature, vipLevelFor } from '../core/vip.ts';
import { AD, GameAudio, Global, game, monsters, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { bossGiftLayout } from './bossGiftLayout.ts';
import { grantCannonGift } from './cannonGift.ts';

/** Returns the reward for a boss, multiplied by `times`. The stage is already the one after the boss. */
function bossGift(type: 1 | 2, times: number): Gain[] {
  const amount = game.getCreazyType() === 2 ? 3 * times : times;
  const level = Math.min(5, 2 + Math.floor((PlayerInfo.userData.stage + 1) / 1000));
  return [
    { kind: 'gold', num: NumMath.multi(getStoreMoneyBaseNum(), 0.2 * amount) },
    { kind: 'diamond', num: 4 * amount },
    { kind: 'cannon', id: cannonId(type, level), num: 8 * amount },
  ];
}

/** Popup with the reward for beating a boss for the first time. The next wave waits until the player has chosen. */
export const getBossGift: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  // Leave time for the fall of the boss and the celebration.
  delay: 0.9,
  make() {
    AD.bannerSence = 'bossGift';
    const { node, parts } = bossGiftLayout();
    const { getBtn, adBtn, vipBtn, adGameBtns, payGameBtns } = parts;
    const cells = [parts.gold, parts.diamond, parts.cannon];
    const type = randomCannonType();
    const gift = bossGift(type, 1);
    delete PlayerInfo.userData.bossGift;
    const grantOwed = oweReward(gift);
    for (const [index, gain] of gift.entries()) cells[index].show(lookOf(gain));

    const resumeWaves = () => monsters.endDelay('getBossGift');
    node.onClosed(resumeWaves);

    getBtn.tapped = () => {
      const flyAway = grantCannonGift(gift, { grantGains: grantOwed });
      flyAway(node);
      resumeWaves();
    };

    /** Grants the tripled reward at once. The cells then count up to it before the reward flies away. */
    function claimTripled(): void {
      const tripled = bossGift(type, 3);
      const flyAway = grantCannonGift(tripled, { grantGains: grantOwed });
      node.busy = true;
      const afterCounting = () => {
        GameAudio?.playEff('giftOut');
        flyAway(node, true);
        resumeWaves();
      };
      // All cells count for the same time, so only the first one reports the end.
      for (const [index, gain] of tripled.entries())
        cells[index].raise(lookOf(gain).count!, index === 0 ? afterCounting : undefined);
    }

    adBtn.sellForVideo(claimTripled, { place: 'bossGift', diamonds: true });
    vipBtn.tapped = () => {
      if (hasVipFeature('tripleBossGift')) claimTripled();
      else tip(`VIP等级${vipLevelFor('tripleBossGift')}以上才可领取`);
    };

    adGameBtns.active = !Global.payGame && game.getCreazyType() !== 2;
    payGameBtns.active = Global.payGame;
    getBtn.active = !hasVipFeature('tripleBossGift');
    // Centre a button that is alone.
    if (!getBtn.active) payGameBtns.x = 0;
    else if (!adGameBtns.active && !payGameBtns.active) getBtn.x = 0;
    return node;
  },
};
