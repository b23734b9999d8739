import { NOT_ENOUGH, spend } from '../../core/costs.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { goods, SUPREME_CHEST, valueChests } from '../../data/goods.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { wishRecord } from './wishRules.ts';

export interface ChestOffer {
  /** Text about the purchase limit. */
  limit: string;
  /** Undefined once all are sold. */
  price?: { diamonds?: number; yuan?: number };
}

/** Returns the offer for the next value chest. Each one has its own price, first in diamonds and then in money. */
export function valueChest(): ChestOffer {
  const bought = decodeNum(wishRecord()?.boxBuy[0]);
  return { limit: `限购${valueChests.length}次，已购买${bought}次`, price: valueChests[bought] };
}

/** The highest VIP level. */
const TOP_VIP = 10;

/** Returns the offer for supreme chests. The VIP level limits how many of them the player can buy. */
export function supremeChest(): ChestOffer {
  const { lv } = PlayerInfo.userData.vip;
  const bought = wishRecord()?.boxBuy[1] ?? 0;
  if (bought > lv && lv < TOP_VIP) return { limit: `升到VIP${lv + 1}可额外增加1次` };
  const limit = `VIP${lv}限购${lv + 1}次，已购买${bought}次`;
  return bought > lv ? { limit } : { limit, price: { yuan: SUPREME_CHEST } };
}

/**
 * Buys the chest for diamonds, at the price that the player has seen: the next chest costs far more. Returns an error
 * text if this fails.
 */
export function buyValueChest(price: ChestOffer['price']): string | undefined {
  const record = wishRecord();
  if (!record || !price?.diamonds || price !== valueChest().price) return '已售完';
  if (!spend({ kind: 'diamond', num: price.diamonds })) return NOT_ENOUGH.diamond;
  const { gives, note } = goods.wishChest[68];
  increment(record.boxBuy, 0);
  Main.doGiftItem(gives, { title: '购买成功', prize: 'prize/chest-gold', named: true, note });
  PlayerInfo.saveUserData('userData');
  return undefined;
}
