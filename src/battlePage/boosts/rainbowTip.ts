import type { WindowKind } from '../../contracts/windows.ts';
import { bottom, game, runs } from '../../singletons.ts';
import { startAuto } from '../auto/autoModes.ts';
import { isAutomationAllowed } from '../auto/pauses.ts';
import { rainbowTipLayout } from './rainbowTipLayout.ts';

/** Offers automatic merging before rainbow time. If the player declines, rainbow time starts immediately. */
export const rainbowTipNode: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = rainbowTipLayout();
    const { watch, start } = parts;
    start.tapped = () => node.close();
    function merge(): void {
      startAuto('autoCompose');
      node.close();
    }
    if (game.getCreazyType() === 2) {
      watch.showPrice('free', watch.text);
      watch.tapped = merge;
    } else watch.sellForVideo(merge, { unfinished: '看完视频才能开启', diamonds: true });
    node.onClosed(() => {
      if (!runs.autoCompose.on && isAutomationAllowed()) bottom.startRainbowTIme();
    });
    return node;
  },
};
