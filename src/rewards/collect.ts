import type { CollectOptions } from '../contracts/shell.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { type Gain, withFixedGold } from '../core/gains.ts';
import { game, Main } from '../singletons.ts';
import { collectLayout } from './collectLayout.ts';
import { rewardLooks } from './rewardLooks.ts';

/** Popup with rewards that are already granted. The currency counters leave them out until `show` is called. */
export const getMoney: WindowKind<[gains: readonly Gain[], show: () => void, options: CollectOptions]> = {
  bundles: ['shared'],
  make(gains, show, { taken, closed, note }) {
    const { node, parts } = collectLayout(rewardLooks(gains), note);
    if (closed) node.onClosed(closed);
    parts.getBtn.tapped = () => {
      show();
      game.getGiftAct(gains, { from: parts.getBtn.toWorld() });
      taken?.();
      node.close();
    };
    return node;
  },
};

/** Opens the popup for gains that have just been granted. */
export function showGetMoney(gains: readonly Gain[], options: CollectOptions = {}): void {
  if (gains.length === 0) return;
  const given = withFixedGold(gains);
  Main.open('getMoney', given, game.hideUntilLanded(given), options);
}
