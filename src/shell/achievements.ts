import { decodeNum, encodeNum } from '../core/encoding.ts';
import type { AchievementKey } from '../core/records.ts';
import { boxsMap, Global, PlayerInfo } from '../singletons.ts';

/** Achievements that a player can raise. The third one counts diamonds in the pay edition, and videos otherwise. */
export const achievementKeys = (): readonly AchievementKey[] => [
  'sign',
  'onLine',
  Global.payGame ? 'diamond' : 'ad',
  'add',
];

/** Updates the damage bonus that an achievement gives to all cannons. */
export function updateAchievementBuff(key: AchievementKey): void {
  const level = decodeNum(PlayerInfo.userData.achievementLv[key]);
  Global.achievementConfig.buff[key] = 1 + (Global.achievementConfig[key][level - 1]?.[1] ?? 0);
}

/**
 * Returns the progress of an achievement. `next` has the goal and the additional bonus of the next level. It is
 * undefined after the last one.
 */
export function achievementState(key: AchievementKey) {
  const { achievement, achievementLv } = PlayerInfo.userData;
  const rows = Global.achievementConfig[key];
  const level = decodeNum(achievementLv[key]);
  const count = key === 'onLine' ? achievement.onLine : decodeNum(achievement[key]);
  const [, bonus] = rows[level - 1] ?? [0, 0];
  const next = rows[level] && { goal: rows[level][0], gain: rows[level][1] - bonus };
  return { level, count, bonus, next, isClaimable: next !== undefined && count >= next.goal };
}

/** Returns whether an achievement has reached its next level. The player has to claim each level. */
export const hasClaimableAchievement = (): boolean =>
  achievementKeys().some((key) => achievementState(key).isClaimable);

/** Raises an achievement by one level if its goal has been reached. */
export function raiseAchievement(key: AchievementKey): void {
  const { level, isClaimable } = achievementState(key);
  if (!isClaimable) return;
  PlayerInfo.userData.achievementLv[key] = encodeNum(level + 1);
  PlayerInfo.saveUserData('userData');
  updateAchievementBuff(key);
  boxsMap.updateStoneOrResearchBuff();
}
