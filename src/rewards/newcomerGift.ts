import type { WindowKind } from '../contracts/windows.ts';
import { festive, type Gain, grant } from '../core/gains.ts';
import { composeBoxs, game, PlayerInfo } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { newcomerGiftLayout } from './newcomerGiftLayout.ts';

/** Each time it is offered, it is richer. */
const giftOf = (times: number): Gain[] => [
  { kind: 'gold', num: { value: 2000 * times, unit: 0 } },
  festive({ kind: 'diamond', num: 80 + 20 * times }),
  { kind: 'cannon', id: 106 + times, num: 1 },
];

/** It is taken once, for good. */
function take(gains: readonly Gain[]): boolean {
  const { userData } = PlayerInfo;
  if (userData.newPlayerGiftGeted) return false;
  userData.newPlayerGiftGeted = true;
  PlayerInfo.saveUserData('userData');
  grant(gains);
  return true;
}

/** A present for a video; it comes back until it is taken. */
export const getNewPlayerGift: WindowKind = {
  waits: true,
  single: true,
  bundles: ['shared'],
  make() {
    const gains = giftOf(PlayerInfo.userData.newPlayerGiftTipTimes);
    const { node, parts } = newcomerGiftLayout();
    const { adBtn } = parts;
    const cells = [parts.gold, parts.diamond, parts.cannon];
    for (const [at, cell] of cells.entries()) cell.show(lookOf(gains[at]));
    const give = () => {
      if (!take(gains)) return;
      const from = adBtn.toWorld();
      node.vanish((done) =>
        game.getGiftAct(gains, {
          from,
          landed() {
            // By far his best cannon comes to the front, however many there are.
            composeBoxs.redraw();
            done();
          },
        }),
      );
    };
    adBtn.sellForVideo(give, { place: 'newPlayerGift' });
    return node;
  },
};
