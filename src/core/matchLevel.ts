import { Global, PlayerInfo } from '../singletons.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';

/** Where experience is sold, levels go further. */
export const topMatchLevel = (): number => (Global.payGame ? 100 : 40);

/** The record counts from 0. */
export const matchLevel = (): number => decodeTagNum(PlayerInfo.userData.pvpData.lv) + 1;

/** Experience that leads from a level to the next. */
export const matchLevelNeed = (level: number): number => Math.round(2 * level ** 1.4 + 3);

/** At the highest level, experience has nothing left to do. */
export function addMatchExperience(amount: number): void {
  const { pvpData } = PlayerInfo.userData;
  let level = matchLevel();
  let exp = decodeTagNum(pvpData.exp) + amount;
  for (; level < topMatchLevel() && exp >= matchLevelNeed(level); level++) exp -= matchLevelNeed(level);
  pvpData.lv = encodeTagNum('lv', level - 1);
  pvpData.exp = encodeTagNum('ex', level < topMatchLevel() ? exp : 0);
  PlayerInfo.saveUserData('userData');
}
