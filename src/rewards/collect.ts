import type { CollectOptions } from '../contracts/shell.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { counted, type Gain } from '../core/gains.ts';
import { promise } from '../core/promises.ts';
import { game, Main } from '../singletons.ts';
import { collectLayout } from './collectLayout.ts';
import { looksOf } from './looks.ts';

/** One reward, or a few, that the player takes into his hands; `pay` gives them to him, or lets his purses show them. */
export const getMoney: WindowKind<[gains: readonly Gain[], pay: () => void, options: CollectOptions]> = {
  bundles: ['shared'],
  make(gains, pay, { taken, closed, note }) {
    const { node, parts } = collectLayout(looksOf(gains), note);
    if (closed) node.onClosed(closed);
    parts.getBtn.tapped = () => {
      pay();
      game.getGiftAct(gains, { from: parts.getBtn.toWorld() });
      taken?.();
      node.close();
    };
    return node;
  },
};

export function showGetMoney(gains: readonly Gain[], options: CollectOptions = {}): void {
  if (gains.length === 0) return;
  const prizes = counted(gains);
  Main.open('getMoney', prizes, options.granted ? game.keepBack(prizes) : promise(prizes), options);
}
