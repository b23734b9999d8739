import { decodeNum } from '../core/encoding.ts';
import type { AchievementKey } from '../core/records.ts';
import { Global, PlayerInfo } from '../singletons.ts';

const KEYS: readonly AchievementKey[] = ['ad', 'diamond', 'sign', 'onLine', 'add'];

/** Every level that the player has raised multiplies the damage of all cannons. */
export function updateAchievementBuff(key: AchievementKey): void {
  const level = decodeNum(PlayerInfo.userData.achievementLv[key]);
  Global.achievementConfig.buff[key] = 1 + (Global.achievementConfig[key][level - 1]?.[1] ?? 0);
}

/** Levels rise by hand: a counter that has reached the next one waits. */
export function achievementWaits(): boolean {
  const { achievement, achievementLv } = PlayerInfo.userData;
  return KEYS.some((key) => {
    const count = key === 'onLine' ? achievement.onLine : decodeNum(achievement[key]);
    const next = Global.achievementConfig[key][decodeNum(achievementLv[key])];
    return next !== undefined && count >= next[0];
  });
}
