import type { Goods } from '../../contracts/store.ts';
import { now } from '../../core/now.ts';
import type { OrderRecord } from '../../core/records.ts';
import { DIAMONDS_PER_YUAN, moreDiamonds } from '../../data/goods.ts';
import { PlayerInfo } from '../../singletons.ts';
import { orderedAt } from './orderId.ts';

/** In ms. What nobody has answered by then holds up no other order; its answer is still welcome. */
const PATIENCE = 3_600_000;

const isWaiting = ({ id, refused }: OrderRecord): boolean =>
  refused === undefined && Math.abs(now() - orderedAt(id)) < PATIENCE;

/** Orders whose answer may come at any moment. */
export const waitingOrders = (goods: Goods, yuan: number): number =>
  (PlayerInfo.userData.orders ?? []).filter((one) => one.goods === goods && one.yuan === yuan && isWaiting(one)).length;

const hasBonus = (yuan: number): boolean => PlayerInfo.userData.vip.firstPay?.[yuan] === 1;

const packOf = (yuan: number, first: boolean) => {
  const num = DIAMONDS_PER_YUAN * yuan;
  return { num, more: first ? num : (moreDiamonds[yuan] ?? 0), first };
};

/** The diamonds of a pack, and what comes on top: the first of each price brings twice as many, also if it isn't paid yet. */
export const diamondPack = (yuan: number) => packOf(yuan, hasBonus(yuan) && waitingOrders('diamonds', yuan) === 0);

/** The first that is paid has the bonus, whichever was ordered first. */
export function diamondsFor(yuan: number): number {
  const { num, more } = packOf(yuan, hasBonus(yuan));
  return num + more;
}
