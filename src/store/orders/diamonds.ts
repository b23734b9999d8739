import { DIAMONDS_PER_YUAN, moreDiamonds } from '../../data/goods.ts';
import { PlayerInfo } from '../../singletons.ts';

/** The diamonds of a pack, and what comes on top: the first of each price brings twice as many. */
export function diamondPack(yuan: number): { num: number; more: number; first: boolean } {
  const num = DIAMONDS_PER_YUAN * yuan;
  const first = PlayerInfo.userData.vip.firstPay?.[yuan] === 1;
  return { num, more: first ? num : (moreDiamonds[yuan] ?? 0), first };
}
