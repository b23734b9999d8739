import type { WindowKind } from '../contracts/windows.ts';
import { cannonId } from '../core/cannonKinds.ts';
import { randomCannonType } from '../core/cannonRules.ts';
import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { isOpen, shownBestStage } from '../core/features.ts';
import { type Gain, grant } from '../core/gains.ts';
import { tip } from '../core/tip.ts';
import { Sprite } from '../engine/sprite.ts';
import { channel } from '../host/channel.ts';
import { GameAudio, game, PlayerInfo, runs } from '../singletons.ts';
import { flyToButton } from '../ui/flyToButton.ts';
import { lookOf } from '../ui/gainLook.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { freePlacesFor, grantCannonGift } from './cannonGift.ts';
import { DOUBLE_DAMAGE, helpGiftLayout } from './helpGiftLayout.ts';

/** Level and number of the cannons, by the best stage of the player. */
const CANNONS_BY_STAGE = [
  { upTo: 20, level: 2, num: 12 },
  { upTo: 50, level: 3, num: 12 },
  { upTo: 100, level: 3, num: 16 },
  { upTo: 150, level: 3, num: 24 },
  { upTo: 200, level: 4, num: 16 },
  { upTo: Number.POSITIVE_INFINITY, level: 4, num: 24 },
];

/** Duration of the double damage, in seconds. */
const DOUBLE_DAMAGE_TIME = 1800;
/** Time until cannons are offered again while double damage is running, in seconds. */
const CANNON_PAUSE = 600;

function cannonsForStage() {
  const { level, num } = CANNONS_BY_STAGE.find(({ upTo }) => shownBestStage() <= upTo)!;
  return { kind: 'cannon', id: cannonId(randomCannonType(), level), num } as const satisfies Gain;
}

/** Popup with help after a defeat, for a video: gold, and either cannons or double damage. */
export const getHelpfullGift: WindowKind = {
  bundles: ['shared'],
  make() {
    const givesDoubleDamage = !game.doubleDamage && isOpen('doubleDamage');
    const cannons = cannonsForStage();
    const tabLimit = () => PlayerInfo.userData.maxComposeNum;
    const fittingCannons = () => Math.min(cannons.num, freePlacesFor(cannons.id, tabLimit()));
    // Nothing to offer: no double damage, and no room for cannons.
    if (!givesDoubleDamage && fittingCannons() === 0) return undefined;
    const { node, parts } = helpGiftLayout();
    const gold: Gain = { kind: 'gold', num: getStoreMoneyBaseNum() };
    parts.gold.show(lookOf(gold));

    function giveDoubleDamage(): void {
      grant([gold]);
      runs.doubleDamage.add(DOUBLE_DAMAGE_TIME);
      node.closeAfter((done) => {
        game.getGiftAct([gold], { from: parts.gold.toWorld() });
        const sword = new Sprite(DOUBLE_DAMAGE.picture);
        sword.y = -200;
        sword.scale = 1.6;
        flyToButton(sword, game.node.find('doubleDamageBtn')!, () => {
          tip('双倍伤害已开启');
          done();
        });
      });
    }

    function giveCannons(): void {
      PlayerInfo.userData.helpFullTime = CANNON_PAUSE;
      PlayerInfo.saveUserData('userData');
      const flyAway = grantCannonGift([gold, cannons], { tabLimit: tabLimit() });
      flyAway(node);
    }

    if (givesDoubleDamage) parts.help.show(DOUBLE_DAMAGE);
    else watchRecords(node, fittingCannons, (num) => parts.help.show(lookOf({ ...cannons, num })));
    let isClaimed = false;
    const claim = () => {
      if (isClaimed) return;
      isClaimed = true;
      GameAudio?.playEff('giftOut');
      if (givesDoubleDamage) giveDoubleDamage();
      else giveCannons();
    };
    parts.adBtn.sellForVideo(claim, { place: 'helpfullGift' });
    parts.normalGetBtnNode.active = channel.freeHelp;
    parts.normalGetBtnNode.tapped = claim;
    return node;
  },
};
