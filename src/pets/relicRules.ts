import { held } from '../core/bag.ts';
import { NOT_ENOUGH, spend } from '../core/costs.ts';
import { decodeNum, encodeNum } from '../core/encoding.ts';
import { type Gain, grant } from '../core/gains.ts';
import { item } from '../data/gains.ts';
import { ITEM } from '../data/itemIds.ts';
import { relics } from '../data/relics.ts';
import { boxsMap, PlayerInfo } from '../singletons.ts';
import { relicLevel } from './petRules.ts';

/* Relics are numbered from 1 on. */

export const MAX_LEVEL = 100;
/** Level of a relic that unlocks the next one. */
const UNLOCK_LEVEL = 50;
/** The relic that increases the range of light cannons. */
const RANGE_RELIC = 5;

export const NOT_ENOUGH_CRYSTALS = '上古晶石不足';
const RESET_PRICE = { kind: 'diamond', num: 100 } as const;

export const RELICS = relics.map((_, index) => index + 1);

export const isUnlocked = (relic: number): boolean => relic === 1 || relicLevel(relic - 1) >= UNLOCK_LEVEL;

/** Returns the last unlocked relic. */
export const lastUnlocked = (): number => RELICS.findLast(isUnlocked)!;

/** Returns the price of the next level in relic crystals. Uses integers to avoid rounding errors with 0.4. */
export const relicPrice = (relic: number, level = relicLevel(relic)): number =>
  Math.floor((2 * relics[relic - 1].price * (5 + 2 * level)) / 10);

/** Returns the reason why a relic can't be upgraded, or undefined if it can. */
export function relicRefusal(relic: number): string | undefined {
  if (!isUnlocked(relic)) return '该奇遇尚未解锁';
  if (relicLevel(relic) >= MAX_LEVEL) return '该奇遇已满级';
  return held(ITEM.relicCrystal) < relicPrice(relic) ? NOT_ENOUGH_CRYSTALS : undefined;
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
export const spentCrystals = (): number =>
  RELICS.reduce((sum, relic) => {
    let paid = 0;
    for (let level = 0; level < relicLevel(relic); level++) paid += relicPrice(relic, level);
    return sum + paid;
  }, 0);

export function resetRefusal(): string | undefined {
  if (decodeNum(PlayerInfo.userData.diamond) < RESET_PRICE.num) return NOT_ENOUGH.diamond;
  return spentCrystals() === 0 ? '您没有升级，无法重置' : undefined;
}

/** Resets all relics to level 0. Returns the refunded crystals, or an empty list if the reset isn't possible. */
export function resetRelics(): Gain[] {
  const back = spentCrystals();
  if (back === 0 || !spend(RESET_PRICE)) return [];
  for (const relic of RELICS) PlayerInfo.userData.pet[`sq${relic}`] = encodeNum(0);
  PlayerInfo.saveUserData('userData');
  boxsMap.refreshPaoRange();
  return grant([item(ITEM.relicCrystal, back)]);
}
