import type { CollectOptions } from '../contracts/shell.ts';
import type { WindowKind } from '../contracts/windows.ts';
import type { Gain } from '../core/gains.ts';
import { promise } from '../core/promises.ts';
import { tip } from '../core/tip.ts';
import { game, Main, PlayerInfo } from '../singletons.ts';
import { collectLayout } from './collectLayout.ts';
import { looksOf } from './looks.ts';

/** Taken beyond the day's number, the store's free diamonds are one more from tomorrow on. */
function countStoreDiamonds(): void {
  const { userData } = PlayerInfo;
  if (userData.adDiamondTime > 0) return;
  userData.adDiamondMaxTime++;
  PlayerInfo.saveUserData('userData');
  tip('明日领取上限+1');
}

/** One reward, or a few, that the player takes into his hands; `pay` gives them to him. */
export const getMoney: WindowKind<[gains: readonly Gain[], pay: () => void, options: CollectOptions]> = {
  bundles: ['shared'],
  make(gains, pay, { granted, taken, closed, storeDiamond }) {
    const left = PlayerInfo.userData.adDiamondTime;
    const note = storeDiamond ? `今日剩余${left}次，开满后明日上限+1` : '';
    const { node, parts } = collectLayout(looksOf(gains), note);
    if (closed) node.onClosed(closed);
    parts.getBtn.tapped = () => {
      if (storeDiamond) countStoreDiamonds();
      pay();
      game.getGiftAct(gains, { from: parts.getBtn.toWorld(), ...(granted && { shown: true }) });
      taken?.();
      node.close();
    };
    return node;
  },
};

export function showGetMoney(gains: readonly Gain[], options: CollectOptions = {}): void {
  if (gains.length === 0) return;
  Main.open('getMoney', gains, options.granted ? () => {} : promise(gains), options);
}
