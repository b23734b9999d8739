import { decodeNum } from '../core/encoding.ts';
import type { AchievementKey } from '../core/records.ts';
import { Global, game, PlayerInfo } from '../singletons.ts';

/** Every level that the player has raised multiplies the damage of all cannons. */
export function updateAchievementBuff(key: AchievementKey): void {
  const level = decodeNum(PlayerInfo.userData.achievementLv[key]);
  Global.achievementConfig.buff[key] = 1 + (Global.achievementConfig[key][level - 1]?.[1] ?? 0);
}

/** Levels rise by hand: a counter that has reached the next one only lights the red point. */
export function updateAchievementNum(key: AchievementKey): void {
  const { achievement, achievementLv } = PlayerInfo.userData;
  const count = key === 'onLine' ? achievement.onLine : decodeNum(achievement[key]);
  const next = Global.achievementConfig[key][decodeNum(achievementLv[key])];
  if (next && count >= next[0]) game?.showLianhuaPoint();
}
