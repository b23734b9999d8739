import type { GiftListOptions } from '../contracts/shell.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { counted, type Gain, grant } from '../core/gains.ts';
import { game, Main } from '../singletons.ts';
import { prizeList } from '../ui/prizeList.ts';
import { looksOf } from './looks.ts';

/** Tells what the player has just been given; the button lets it fly. */
export const getGiftItem: WindowKind<[gains: readonly Gain[], options: GiftListOptions]> = {
  bundles: ['shared'],
  make(gains, { closed, named, ...look }) {
    const { node, parts } = prizeList(looksOf(gains, named), look);
    if (closed) node.onClosed(closed);
    // What flies keeps nobody from going on.
    parts.getBtn.tapped = () => {
      game.getGiftAct(gains, { from: parts.getBtn.toWorld(), shown: true });
      node.close();
    };
    return node;
  },
};

/** Gives everything at once and shows it. */
export function doGiftItem(gains: readonly Gain[], options: GiftListOptions = {}): void {
  const given = counted(gains);
  // First the list: what else the gains have to tell waits until it has closed.
  if (given.length > 0) Main.open('getGiftItem', given, options);
  grant(given);
}
