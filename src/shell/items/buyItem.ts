import type { WindowKind } from '../../contracts/windows.ts';
import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { type Cost, NOT_ENOUGH, purchasesLeftToday, spend } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { lockedReason } from '../../core/features.ts';
import { grant } from '../../core/gains.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { itemConfig } from '../../data/items.ts';
import { GameAudio, PlayerInfo } from '../../singletons.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { chooseCount, itemView } from './itemView.ts';

/** Items that can be bought in this window when the player runs out of them. */
export type SoldItem = (typeof ITEM)[
  | 'hammer'
  | 'silverDew'
  | 'fineSilverDew'
  | 'goldDew'
  | 'fineGoldDew'
  | 'goldenPill'
  | 'bread'
  | 'fineBread'
  | 'washPill'
  | 'invitation'];

/** Limit for one purchase. All other items are only limited by the player's money and the daily limit. */
const MAX_INVITATIONS = 99;

const isSoldForPoints = (id: SoldItem): boolean => itemConfig[id].costType !== undefined;

const balance = (id: SoldItem): number =>
  isSoldForPoints(id) ? itemCount(ITEM.points) : decodeNum(PlayerInfo.userData.diamond);

function priceOf(id: SoldItem, count: number): Cost & { num: number } {
  const num = itemConfig[id].cost! * count;
  return isSoldForPoints(id) ? { kind: 'item', id: ITEM.points, num } : { kind: 'diamond', num };
}

/** Returns how many the player can buy at once: limited by money, by the day and by the window. */
function maxCount(id: SoldItem): number {
  const atOnce = id === ITEM.invitation ? MAX_INVITATIONS : Number.POSITIVE_INFINITY;
  return Math.min(atOnce, purchasesLeftToday(id), Math.floor(balance(id) / priceOf(id, 1).num));
}

/** Returns why the player can't buy any, or undefined if they can. */
function refusalReason(id: SoldItem): string | undefined {
  const locked = lockedReason([{ kind: 'item', id, num: 1 }]);
  if (locked) return locked;
  if (purchasesLeftToday(id) < 1) return '今日无法购买，已达限购上限';
  if (maxCount(id) < 1) return isSoldForPoints(id) ? '积分不足！' : NOT_ENOUGH.diamond;
  return undefined;
}

const limitText = (max: number): string => `最多能买${max}个`;

function buy(id: SoldItem, count: number): boolean {
  const max = maxCount(id);
  const refusal = refusalReason(id);
  if (refusal || count > max || !spend(priceOf(id, count))) {
    GameAudio?.playEff('refused');
    tip(refusal ?? limitText(max));
    return false;
  }
  const { dayXianGou } = PlayerInfo.userData;
  dayXianGou[id] = (dayXianGou[id] ?? 0) + count;
  grant([{ kind: 'item', id, num: count }]);
  GameAudio?.playEff('buy');
  tip('购买成功，已放入背包！');
  return true;
}

/**
 * Sells an item that the player is missing. `wanted` is the number that is preselected, as far as the player can afford
 * it.
 */
export const buyItem: WindowKind<[id: SoldItem, wanted?: number]> = {
  bundles: ['shared'],
  single: true,
  make(id, wanted = 1) {
    const refusal = refusalReason(id);
    if (refusal) {
      tip(refusal);
      return undefined;
    }
    const { node, parts } = itemView('buy', id)!;
    let count = 1;
    const showPrice = () => {
      const { num } = priceOf(id, count);
      parts.cost.show(balance(id), num, balance(id) >= num);
    };
    if (isSoldForPoints(id)) parts.cost.icon = `item/${ITEM.points}`;
    chooseCount(parts.count, {
      first: Math.min(wanted, maxCount(id)),
      max: () => maxCount(id),
      limitText,
      onChange(chosen) {
        count = chosen;
        showPrice();
      },
    });
    watchRecords(node, () => balance(id), showPrice);
    parts.use.tapped = () => {
      if (!checkConnect() && buy(id, count)) node.close();
    };
    return node;
  },
};
