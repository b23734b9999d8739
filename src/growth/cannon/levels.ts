import { cannonId, isGod } from '../../core/cannonKinds.ts';
import { spend } from '../../core/costs.ts';
import { encodeNum, ONE } from '../../core/encoding.ts';
import { NumMath } from '../../core/numMath.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { BigNum, StarCannonRecord } from '../../core/records.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { refuse } from '../refuse.ts';
import { COST_GROWTH } from '../research/cannonLevels.ts';
import { refreshFieldCannons } from '../research/refreshFieldCannons.ts';
import { requireCannon, type StarCannon, saveCannon } from './starCannons.ts';

/** Maximum level by stars, from one star on. With 13 stars there is no limit. */
const MAX_LEVELS = [100, 200, 300, 400, 500, 1000, 1500, 2000, 3000, 5000, 8000, 16000];

/** Returns the maximum level for this number of stars. Gods and demons have no limit. */
export const maxLevelOf = (lv: number, star: number): number =>
  isGod(lv) ? Infinity : (MAX_LEVELS[star - 1] ?? Infinity);

const firstPrice = ({ type, lv }: StarCannon): number => Number(Main.getAttrById(cannonId(type, lv))!.Gold);

/** Returns the price of the next level, in gold. */
export const priceOf = (cannon: StarCannon): BigNum =>
  NumMath.multi(NumMath.pow(COST_GROWTH, cannon.strength - 1), firstPrice(cannon));

/** Returns the total gold spent on the cannon's levels. */
export const goldSpentOn = (cannon: StarCannon): BigNum =>
  NumMath.multi(
    NumMath.minuse(NumMath.pow(COST_GROWTH, cannon.strength - 1), 1),
    firstPrice(cannon) / (COST_GROWTH - 1),
  );

/** Buys the next level. Returns false if that is not possible. */
export function buyLevel(detail: StarCannonRecord): boolean {
  const cannon = requireCannon(detail);
  if (!cannon) return false;
  const { type, lv, star, strength } = cannon;
  const maxLevel = maxLevelOf(lv, star);
  if (strength >= maxLevel) return refuse(`${star}星炮上限等级为${maxLevel}级，无法升级`);
  if (!spend({ kind: 'gold', num: priceOf(cannon) })) return refuse('金币不足!');
  detail.l = encodeNum(strength + 1);
  PlayerInfo.saveUserData('boxData');
  addQuestNum('lvUpPao');
  refreshFieldCannons(cannonId(type, lv));
  return true;
}

/** Resets the cannon to level 1 and refunds all gold spent on its levels. */
export function resetLevel(detail: StarCannonRecord): boolean {
  const cannon = requireCannon(detail);
  if (!cannon || cannon.strength <= 1) return false;
  const num = goldSpentOn(cannon);
  detail.l = ONE;
  saveCannon(detail);
  Main.doGiftItem([{ kind: 'gold', num }], { title: '重置成功' });
  return true;
}
