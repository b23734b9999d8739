import { Node } from '../engine/node.ts';
import { custom, sprite } from '../engine/tree.ts';
import { BuyButton } from '../ui/buyButton.ts';
import { Countdown } from '../ui/countdown.ts';
import type { CellContent } from '../ui/itemCell.ts';
import { onPanel } from '../ui/popup.ts';
import { RewardGrid } from '../ui/rewardCell.ts';
import { RewardPopup } from '../ui/rewardPopup.ts';
import { onColour } from '../ui/style.ts';

const HEIGHT = 400;

/** The content of a pack, each item with its name. */
class PackGoods extends Node {
  set goods(goods: readonly CellContent[]) {
    for (const child of [...this.children]) child.destroy();
    this.add(new RewardGrid(goods));
  }
}

/** Layout of a gift pack, which is on sale for a limited time. `left` returns the remaining seconds. */
export function giftPackLayout(left: () => number) {
  const popup = new RewardPopup({ title: '', height: HEIGHT, prize: 'prize/chest-gold', cross: true, festive: false });
  const top = HEIGHT / 2;
  return onPanel(
    'popup',
    popup,
    sprite('timeNode', 'ui/capsule', { y: top - 78, width: 330, height: 50, tint: 0x2c3a78 }),
    custom('time', new Countdown(left, 'brief', { size: 28, prefix: '剩余时间' }), { y: top - 78 }),
    custom('goods', new PackGoods(), { y: -22 }),
    custom('buyBtn', new BuyButton('money', '', { width: 420, height: 112, style: onColour(42) }), {
      y: popup.buttonY,
    }),
  );
}
