import { itemCount } from '../core/bag.ts';
import { NOT_ENOUGH, spend } from '../core/costs.ts';
import { decodeNum, encodeNum } from '../core/encoding.ts';
import { type Gain, grant } from '../core/gains.ts';
import { item } from '../data/gains.ts';
import { ITEM } from '../data/itemIds.ts';
import { relics } from '../data/relics.ts';
import { boxsMap, PlayerInfo } from '../singletons.ts';
import { MAX_RELIC_LEVEL, relicLevel } from './petRules.ts';

/** Level of a relic that unlocks the next one. */
export const UNLOCK_LEVEL = 50;
/** The relic that increases the range of light cannons. */
const RANGE_RELIC = 5;

export const RESET_PRICE = { kind: 'diamond', num: 100 } as const;

/** Numbers of all relics, from 1 on. */
export const RELICS = relics.map((_, index) => index + 1);

export const isUnlocked = (relic: number): boolean => relic === 1 || relicLevel(relic - 1) >= UNLOCK_LEVEL;

/** Returns the last unlocked relic. */
export const lastUnlocked = (): number => RELICS.findLast(isUnlocked)!;

/** Returns the price of the next level in relic crystals. Uses integers to avoid rounding errors with 0.4. */
export const relicPrice = (relic: number, level = relicLevel(relic)): number =>
  Math.floor((2 * relics[relic - 1].price * (5 + 2 * level)) / 10);

/** Returns whether only relic crystals are missing for an upgrade. */
export const needsCrystals = (relic: number): boolean =>
  isUnlocked(relic) && relicLevel(relic) < MAX_RELIC_LEVEL && itemCount(ITEM.relicCrystal) < relicPrice(relic);

/** Returns the reason why a relic can't be upgraded, or undefined if it can. */
export function relicRefusal(relic: number): string | undefined {
  if (!isUnlocked(relic)) return '该奇遇尚未解锁';
  if (relicLevel(relic) >= MAX_RELIC_LEVEL) return '该奇遇已满级';
  return needsCrystals(relic) ? '上古晶石不足' : undefined;
}

export function upgradeRelic(relic: number): boolean {
  if (relicRefusal(relic)) return false;
  const level = relicLevel(relic);
  if (!spend({ kind: 'item', id: ITEM.relicCrystal, num: relicPrice(relic) })) return false;
  PlayerInfo.userData.pet[`sq${relic}`] = encodeNum(level + 1);
  PlayerInfo.saveUserData('userData');
  if (relic === RANGE_RELIC) boxsMap.refreshPaoRange();
  return true;
}

/** Returns the total number of crystals spent on all relics. */
function spentCrystals(): number {
  let spent = 0;
  for (const relic of RELICS) {
    for (let level = 0; level < relicLevel(relic); level++) spent += relicPrice(relic, level);
  }
  return spent;
}

/** Returns the reason why the relics can't be reset, or undefined if they can. */
export function resetRefusal(): string | undefined {
  if (decodeNum(PlayerInfo.userData.diamond) < RESET_PRICE.num) return NOT_ENOUGH.diamond;
  return spentCrystals() === 0 ? '您没有升级，无法重置' : undefined;
}

/** Resets all relics to level 0. Returns the refunded crystals, or an empty list if the reset isn't possible. */
export function resetRelics(): Gain[] {
  const refund = spentCrystals();
  if (refund === 0 || !spend(RESET_PRICE)) return [];
  for (const relic of RELICS) PlayerInfo.userData.pet[`sq${relic}`] = encodeNum(0);
  PlayerInfo.saveUserData('userData');
  boxsMap.refreshPaoRange();
  return grant([item(ITEM.relicCrystal, refund)]);
}
