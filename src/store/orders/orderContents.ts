import type { GiftPack, Goods } from '../../contracts/store.ts';
import { lockedReason } from '../../core/features.ts';
import type { OrderRecord } from '../../core/records.ts';
import { diamonds } from '../../data/gains.ts';
import { giftPacks } from '../../data/giftPacks.ts';
import { goods, type Sold } from '../../data/goods.ts';
import { diamondsFor } from './diamonds.ts';

export const isPack = (name: string): name is GiftPack => Object.hasOwn(giftPacks, name);

/** Returns what an order contains if it is paid now. */
export function orderContents({ goods: name, yuan }: Pick<OrderRecord, 'goods' | 'yuan'>): Sold {
  if (name === 'diamonds') return { gives: [diamonds(diamondsFor(yuan))], note: '收到充值钻石' };
  if (isPack(name)) return { gives: giftPacks[name].goods, note: `${giftPacks[name].title}购买成功` };
  return goods[name][yuan] ?? goods[name].other ?? { gives: [] };
}

/**
 * Returns when the player can use the goods, or undefined if they already can. Goods that are useless to them aren't
 * sold.
 */
export const orderLockedReason = (name: Goods, yuan: number): string | undefined =>
  lockedReason(orderContents({ goods: name, yuan }).gives);
