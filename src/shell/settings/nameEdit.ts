import type { WindowKind } from '../../contracts/windows.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { channel } from '../../host/channel.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { watchVideo } from '../../ui/video.ts';
import { refusalReason, rename } from './names.ts';
import { renameLayout } from './renameLayout.ts';

const CARD: Cost = { kind: 'item', id: ITEM.renameCard, num: 1 };
const PRICE: Cost = { kind: 'diamond', num: 1000 };

/** Returns how this player pays for a new name. */
function paymentMethod(): 'free' | 'card' | 'pay' | 'watch' {
  if (PlayerInfo.userData.freeEditName && channel.freeRename) return 'free';
  if (canPay(CARD)) return 'card';
  return Global.payGame ? 'pay' : 'watch';
}

export const nameEdit: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = renameLayout();
    const { name: box, confirm, free, card, pay, watch } = parts;
    // The button is disabled while the entered name counts as confirmed.
    box.onChange = () => {
      confirm.enabled = true;
    };
    confirm.tapped = () => {
      const refusal = refusalReason(box.text);
      if (refusal) tip(refusal);
      else confirm.enabled = false;
    };
    const isConfirmed = (): boolean => {
      if (confirm.enabled) tip(box.text ? '请先点击确认昵称' : '请输入昵称');
      return !confirm.enabled;
    };
    const done = () => {
      rename(box.text);
      tip('修改成功！');
      node.close();
    };

    const method = paymentMethod();
    for (const button of ['free', 'card', 'pay', 'watch'] as const) parts[button].active = button === method;
    free.tapped = () => isConfirmed() && done();
    card.tapped = () => isConfirmed() && spend(CARD) && done();
    pay.sell(PRICE, done);
    pay.tapped = () => isConfirmed() && pay.buy();
    watch.tapped = () => isConfirmed() && watchVideo(done, { place: 'editeName' });
    return node;
  },
};
