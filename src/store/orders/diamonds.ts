import type { Goods } from '../../contracts/store.ts';
import { now } from '../../core/now.ts';
import type { OrderRecord } from '../../core/records.ts';
import { DIAMONDS_PER_YUAN, moreDiamonds } from '../../data/goods.ts';
import { PlayerInfo } from '../../singletons.ts';
import { orderedAt } from './orderId.ts';

/** Time after which an unanswered order no longer holds up others, in ms. A later answer still counts. */
const ANSWER_TIMEOUT = 3_600_000;

const isWaiting = ({ id, refused }: OrderRecord): boolean =>
  refused === undefined && Math.abs(now() - orderedAt(id)) < ANSWER_TIMEOUT;

/** Returns the number of equal orders that may still be answered at any moment. */
export const waitingOrders = (goods: Goods, yuan: number): number =>
  (PlayerInfo.userData.orders ?? []).filter((order) => order.goods === goods && order.yuan === yuan && isWaiting(order))
    .length;

const hasFirstBonus = (yuan: number): boolean => PlayerInfo.userData.vip.firstPay?.[yuan] === 1;

const packWithBonus = (yuan: number, isFirst: boolean) => {
  const num = DIAMONDS_PER_YUAN * yuan;
  return { num, more: isFirst ? num : (moreDiamonds[yuan] ?? 0), isFirst };
};

/**
 * Returns the diamonds of a pack and its bonus. The first pack at each price is doubled, and an order without an answer
 * already counts as the first.
 */
export const diamondPack = (yuan: number) =>
  packWithBonus(yuan, hasFirstBonus(yuan) && waitingOrders('diamonds', yuan) === 0);

/** Returns the diamonds for a paid order. The first one to be paid gets the bonus, whichever was ordered first. */
export function diamondsFor(yuan: number): number {
  const { num, more } = packWithBonus(yuan, hasFirstBonus(yuan));
  return num + more;
}
