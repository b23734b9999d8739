import { paidToday } from '../../core/purchases.ts';
import { claimReward, fingerprint, type RewardState } from '../../core/rewardList.ts';
import { pageTip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import type { Sprite } from '../../engine/sprite.ts';
import { game, Main } from '../../singletons.ts';
import type { DayCell, DayState } from '../../ui/dayCell.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { ItemCell } from '../../ui/itemCell.ts';
import { showRedDot } from '../../ui/redDot.ts';
import { setUpStoreButton } from '../../ui/storeButton.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { goToStore } from '../goToStore.ts';
import { BAR_WIDTH, luxuryGiftLayout } from './luxuryLayout.ts';
import { DAYS, FULL_BAR_YUAN, luxuryRewards, pauseLeft } from './luxuryRules.ts';

const RULE = '每日充值满12元，领取一天豪礼';
const CELL_STATES: Partial<Record<RewardState, DayState>> = { claimable: 'today', claimed: 'done' };

function showDay(cell: DayCell, index: number): void {
  const [gain] = luxuryRewards.gifts(index);
  const { picture = 'talou/base/1', count } = lookOf(gain);
  const state = CELL_STATES[luxuryRewards.state(index)] ?? 'later';
  cell.show({ title: luxuryRewards.title(index), picture, count: `x${count}`, state, grand: index === DAYS - 1 });
  showRedDot(cell, state === 'today');
}

function showExtraGift(cell: ItemCell, card: Sprite, index: number): void {
  const [gain] = luxuryRewards.gifts(index);
  const state = luxuryRewards.state(index);
  cell.show({ ...lookOf(gain), times: true });
  cell.look = state === 'claimed' ? 'grey' : 'normal';
  cell.taken = state === 'claimed';
  card.active = state === 'claimable';
  showRedDot(cell, state === 'claimable');
}

/** Creates the window of the daily luxury gift (每日豪礼): one gift for every day with a payment. */
export function mrhlNode(): GameWindow | undefined {
  const { node, parts } = luxuryGiftLayout();
  const { items } = parts.itemsNode;
  const { item20, item20Card, item21, item21Card } = parts;
  let isGiftFlying = false;
  /** Claims the gift if possible. Otherwise shows the item's details, but not while a claimed gift is flying. */
  function claim(index: number, cell: Node): void {
    const gains = claimReward(luxuryRewards, index);
    if (gains.length > 0) {
      isGiftFlying = true;
      const landed = () => {
        isGiftFlying = false;
      };
      game.getGiftAct(gains, { from: cell.toWorld(), shown: true, noMessage: true, landed });
      pageTip('领取成功');
      return;
    }
    const [gain] = luxuryRewards.gifts(index);
    if (gain.kind === 'item' && !isGiftFlying) Main.open('itemDetailsNode', gain.id);
  }
  for (const [index, cell] of [...items, item20, item21].entries()) onTap(cell, () => claim(index, cell));
  watchRecords(
    node,
    () => `${fingerprint(luxuryRewards)}${paidToday()}`,
    () => {
      for (const [index, cell] of items.entries()) showDay(cell, index);
      showExtraGift(item20, item20Card, DAYS);
      showExtraGift(item21, item21Card, DAYS + 1);
      parts.bar.width = Math.min(1, paidToday() / FULL_BAR_YUAN) * BAR_WIDTH;
      const pauseDays = pauseLeft();
      parts.rule.text = pauseDays ? `本轮豪礼已全部领取，${pauseDays}天后开启新一轮` : RULE;
      parts.paid.text = `${paidToday()}元`;
    },
  );
  setUpStoreButton(parts.payBtn, () => goToStore('market'));
  onTap(parts.closeLb, () => node.close());
  return node;
}
