import type { WindowKind } from '../contracts/windows.ts';
import { doubledOnBonusDays, type Gain, grant } from '../core/gains.ts';
import { composeBoxs, game, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { newcomerGiftLayout } from './newcomerGiftLayout.ts';

/** Returns the gift, which is richer each time it is offered. */
const giftOf = (times: number): Gain[] => [
  { kind: 'gold', num: { value: 2000 * times, unit: 0 } },
  doubledOnBonusDays({ kind: 'diamond', num: 80 + 20 * times }),
  { kind: 'cannon', id: 106 + times, num: 1 },
];

/** Grants the gift, unless the player has already taken it. */
function grantOnce(gains: readonly Gain[]): boolean {
  const { userData } = PlayerInfo;
  if (userData.newPlayerGiftGeted) return false;
  userData.newPlayerGiftGeted = true;
  PlayerInfo.saveUserData('userData');
  grant(gains);
  return true;
}

/** Popup with a gift for new players, for a video. It is offered again until they take it. */
export const getNewPlayerGift: WindowKind = {
  battlePageOnly: true,
  single: true,
  bundles: ['shared'],
  make() {
    const gains = giftOf(PlayerInfo.userData.newPlayerGiftTipTimes);
    const { node, parts } = newcomerGiftLayout();
    const { adBtn } = parts;
    const cells = [parts.gold, parts.diamond, parts.cannon];
    for (const [at, cell] of cells.entries()) cell.show(lookOf(gains[at]));
    const claim = () => {
      if (!grantOnce(gains)) return;
      const from = adBtn.toWorld();
      node.closeAfter((done) =>
        game.getGiftAct(gains, {
          from,
          landed() {
            // Redraw the merge grid, so that the new cannon, by far the player's best, appears at the front.
            composeBoxs.redraw();
            done();
          },
        }),
      );
    };
    adBtn.sellForVideo(claim, { place: 'newPlayerGift' });
    return node;
  },
};
