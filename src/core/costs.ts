import { currencyNames } from '../data/gains.ts';
import { ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import { PlayerInfo } from '../singletons.ts';
import { addBagItemById, itemCount, useBagItemById } from './bag.ts';
import { diamondChange, gemChange, moneyChange } from './economy.ts';
import { decodeNum } from './encoding.ts';
import { NumMath } from './numMath.ts';
import { addQuestNum } from './quests.ts';
import type { BigNum } from './records.ts';

/** A price in gold, diamonds, gems or items. */
export type Cost =
  { kind: 'gold'; num: BigNum } | { kind: 'diamond' | 'gem'; num: number } | { kind: 'item'; id: number; num: number };

/** Messages for players who can't afford a price. */
export const NOT_ENOUGH: Readonly<Record<Cost['kind'], string>> = {
  gold: `${currencyNames.gold}不足！`,
  diamond: `${currencyNames.diamond}不足！`,
  gem: `${currencyNames.gem}不足！`,
  item: '道具不足！',
};

export function canPay(cost: Cost): boolean {
  const { money, diamond, gem } = PlayerInfo.userData;
  if (cost.kind === 'gold') return NumMath.numCompare(money, cost.num) > 0;
  if (cost.kind === 'item') return itemCount(cost.id) >= cost.num;
  return decodeNum(cost.kind === 'diamond' ? diamond : gem) >= cost.num;
}

/** Returns how many more of an item can be bought today. Infinity if there is no daily limit. */
export const purchasesLeftToday = (id: number): number =>
  (itemConfig[id].dayXianGou ?? Number.POSITIVE_INFINITY) - (PlayerInfo.userData.dayXianGou[id] ?? 0);

/** Removes items from the player. Tower fragments are stored outside the bag, which only `addBagItemById` supports. */
function removeItem(id: number, num: number): void {
  if (id === ITEM.fragment) addBagItemById('items', id, -num);
  else useBagItemById('items', id, num);
}

/** Pays a price and counts it for quests. Returns false and changes nothing if the player can't afford it. */
export function spend(cost: Cost): boolean {
  if (!canPay(cost)) return false;
  if (cost.num === 0) return true;
  if (cost.kind === 'gold') moneyChange(cost.num);
  else if (cost.kind === 'item') removeItem(cost.id, cost.num);
  else if (cost.kind === 'diamond') {
    diamondChange(-cost.num);
    addQuestNum('costDiamond', cost.num);
  } else {
    gemChange(-cost.num);
    addQuestNum('costGem', cost.num);
  }
  return true;
}
