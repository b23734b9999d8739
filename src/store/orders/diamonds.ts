import type { Goods } from '../../contracts/store.ts';
import { DIAMONDS_PER_YUAN, moreDiamonds } from '../../data/goods.ts';
import { PlayerInfo } from '../../singletons.ts';

/** Orders that nobody has answered yet. */
export const waitingOrders = (goods: Goods, yuan: number): number =>
  (PlayerInfo.userData.orders ?? []).filter((one) => one.goods === goods && one.yuan === yuan).length;

/** The diamonds of a pack, and what comes on top: the first of each price brings twice as many, also if it isn't paid yet. */
export function diamondPack(yuan: number): { num: number; more: number; first: boolean } {
  const num = DIAMONDS_PER_YUAN * yuan;
  const first = PlayerInfo.userData.vip.firstPay?.[yuan] === 1 && waitingOrders('diamonds', yuan) === 0;
  return { num, more: first ? num : (moreDiamonds[yuan] ?? 0), first };
}
