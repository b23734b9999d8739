import { paidToday } from '../../core/purchases.ts';
import { fingerprint, take } from '../../core/rewardList.ts';
import { pageTip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import type { Sprite } from '../../engine/sprite.ts';
import { game, Main } from '../../singletons.ts';
import type { DayCell, DayState } from '../../ui/dayCell.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { ItemCell } from '../../ui/itemCell.ts';
import { showPoint } from '../../ui/redPoint.ts';
import { leadToStore } from '../../ui/storeDoor.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { toStore } from '../toStore.ts';
import { BAR, luxuryGiftLayout } from './luxuryGiftLayout.ts';
import { DAYS, luxury, MOST, restsFor } from './luxuryRules.ts';

const RULE = '每日充值满12元，领取一天豪礼';
const STATES: Partial<Record<string, DayState>> = { take: 'today', taken: 'done' };

function showDay(cell: DayCell, at: number): void {
  const [gain] = luxury.gifts(at);
  const { picture = 'talou/base/1', count } = lookOf(gain);
  const state = STATES[luxury.state(at)] ?? 'later';
  cell.show({ title: luxury.title(at), picture, count: `x${count}`, state, grand: at === DAYS - 1 });
  showPoint(cell, state === 'today');
}

function showLarge(cell: ItemCell, card: Sprite, at: number): void {
  const [gain] = luxury.gifts(at);
  const stand = luxury.state(at);
  cell.show({ ...lookOf(gain), times: true });
  cell.look = stand === 'taken' ? 'grey' : 'normal';
  cell.taken = stand === 'taken';
  card.active = stand === 'take';
  showPoint(cell, stand === 'take');
}

/** Creates the window of the daily luxury gift (每日豪礼): one gift for every day with a payment. */
export function mrhlNode(): GameWindow | undefined {
  const { node, parts } = luxuryGiftLayout();
  const { items } = parts.itemsNode;
  const { item20, item20Card, item21, item21Card } = parts;
  let flying = false;
  /** Claims the gift if possible. Otherwise shows the item's details, but not while a claimed gift is flying. */
  function claim(at: number, cell: Node): void {
    const gains = take(luxury, at);
    if (gains.length > 0) {
      flying = true;
      const landed = () => {
        flying = false;
      };
      game.getGiftAct(gains, { from: cell.toWorld(), shown: true, told: true, landed });
      pageTip('领取成功');
      return;
    }
    const [gain] = luxury.gifts(at);
    if (gain.kind === 'item' && !flying) Main.open('itemDetailsNode', gain.id);
  }
  for (const [at, cell] of [...items, item20, item21].entries()) onTap(cell, () => claim(at, cell));
  watchRecords(
    node,
    () => `${fingerprint(luxury)}${paidToday()}`,
    () => {
      for (const [at, cell] of items.entries()) showDay(cell, at);
      showLarge(item20, item20Card, DAYS);
      showLarge(item21, item21Card, DAYS + 1);
      parts.bar.width = Math.min(1, paidToday() / MOST) * BAR;
      const rest = restsFor();
      parts.rule.text = rest ? `本轮豪礼已全部领取，${rest}天后开启新一轮` : RULE;
      parts.paid.text = `${paidToday()}元`;
    },
  );
  leadToStore(parts.payBtn, () => toStore('market'));
  onTap(parts.closeLb, () => node.close());
  return node;
}
