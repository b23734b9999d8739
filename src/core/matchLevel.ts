import { PlayerInfo } from '../singletons.ts';
import { decodeTagNum, encodeTagNum } from './encoding.ts';

export const TOP_MATCH_LEVEL = 100;

/** The record counts from 0. */
export const matchLevel = (): number => decodeTagNum(PlayerInfo.userData.pvpData.lv) + 1;

/** Experience that leads from a level to the next. */
export const matchLevelNeed = (level: number): number => Math.round(2 * level ** 1.4 + 3);

/** True when it has brought a new level. At the highest, experience has nothing left to do. */
export function addMatchExperience(amount: number): boolean {
  const { pvpData } = PlayerInfo.userData;
  const before = matchLevel();
  let level = before;
  let exp = decodeTagNum(pvpData.exp) + amount;
  for (; level < TOP_MATCH_LEVEL && exp >= matchLevelNeed(level); level++) exp -= matchLevelNeed(level);
  pvpData.lv = encodeTagNum('lv', level - 1);
  pvpData.exp = encodeTagNum('ex', level < TOP_MATCH_LEVEL ? exp : 0);
  PlayerInfo.saveUserData('userData');
  return level > before;
}
