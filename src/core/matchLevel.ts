import { Global, PlayerInfo } from '../singletons.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';

/** Returns the highest match level. It is higher in the pay edition, where players can buy experience. */
export const maxMatchLevel = (): number => (Global.payGame ? 100 : 40);

/** Returns the player's match level, counted from 1. The record counts from 0. */
export const matchLevel = (): number => decodeTagNum(PlayerInfo.userData.pvpData.lv) + 1;

/** Returns the experience needed to get from a level to the next one. */
export const matchExperienceNeeded = (level: number): number => Math.round(2 * level ** 1.4 + 3);

/** Adds match experience and raises the level. Experience beyond the highest level is dropped. */
export function addMatchExperience(amount: number): void {
  const { pvpData } = PlayerInfo.userData;
  let level = matchLevel();
  let exp = decodeTagNum(pvpData.exp) + amount;
  for (; level < maxMatchLevel() && exp >= matchExperienceNeeded(level); level++) exp -= matchExperienceNeeded(level);
  pvpData.lv = encodeTagNum('lv', level - 1);
  pvpData.exp = encodeTagNum('ex', level < maxMatchLevel() ? exp : 0);
  PlayerInfo.saveUserData('userData');
}
