import { decodeNum, encodeNum } from '../core/encoding.ts';
import type { AchievementKey } from '../core/records.ts';
import { boxsMap, Global, PlayerInfo } from '../singletons.ts';

/** The tracks that a player can raise; the third one counts what this edition lives on. */
export const achievementTracks = (): readonly AchievementKey[] => [
  'sign',
  'onLine',
  Global.payGame ? 'diamond' : 'ad',
  'add',
];

/** Every level that the player has raised multiplies the damage of all cannons. */
export function updateAchievementBuff(key: AchievementKey): void {
  const level = decodeNum(PlayerInfo.userData.achievementLv[key]);
  Global.achievementConfig.buff[key] = 1 + (Global.achievementConfig[key][level - 1]?.[1] ?? 0);
}

/** How far a track has come. Its next level has a goal and what it adds; after the last one there is none. */
export function achievementState(key: AchievementKey) {
  const { achievement, achievementLv } = PlayerInfo.userData;
  const rows = Global.achievementConfig[key];
  const level = decodeNum(achievementLv[key]);
  const count = key === 'onLine' ? achievement.onLine : decodeNum(achievement[key]);
  const [, bonus] = rows[level - 1] ?? [0, 0];
  const next = rows[level] && { goal: rows[level][0], gain: rows[level][1] - bonus };
  return { level, count, bonus, next, waits: next !== undefined && count >= next.goal };
}

/** Levels rise by hand: a counter that has reached the next one waits. */
export const achievementWaits = (): boolean => achievementTracks().some((key) => achievementState(key).waits);

/** Raises a track that waits by one level. */
export function raiseAchievement(key: AchievementKey): void {
  const { level, waits } = achievementState(key);
  if (!waits) return;
  PlayerInfo.userData.achievementLv[key] = encodeNum(level + 1);
  PlayerInfo.saveUserData('userData');
  updateAchievementBuff(key);
  boxsMap.updateStoneOrResearchBuff();
}
