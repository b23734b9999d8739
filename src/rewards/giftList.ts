import type { GiftListOptions } from '../contracts/shell.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { type Gain, grant, withFixedGold } from '../core/gains.ts';
import { game, Main } from '../singletons.ts';
import { receivedRewardsPopup } from '../ui/receivedRewardsPopup.ts';
import { rewardLooks } from './rewardLooks.ts';

/** Popup with a list of rewards that have already been granted. The button lets them fly to their places. */
export const getGiftItem: WindowKind<[gains: readonly Gain[], options: GiftListOptions]> = {
  bundles: ['shared'],
  make(gains, { closed, named, ...look }) {
    const { node, parts } = receivedRewardsPopup(rewardLooks(gains, named), look);
    if (closed) node.onClosed(closed);
    // Close at once: the player needn't wait until everything has landed.
    parts.getBtn.tapped = () => {
      game.getGiftAct(gains, { from: parts.getBtn.toWorld(), shown: true });
      node.close();
    };
    return node;
  },
};

/** Grants all gains and shows them in a popup. */
export function doGiftItem(gains: readonly Gain[], options: GiftListOptions = {}): void {
  const given = withFixedGold(gains);
  // Open the list first, so that popups which the gains may trigger wait until it is closed.
  if (given.length > 0) Main.open('getGiftItem', given, options);
  grant(given);
}
