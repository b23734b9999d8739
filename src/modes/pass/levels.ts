import { NOT_ENOUGH, spend } from '../../core/costs.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { grant, mergeGains } from '../../core/gains.ts';
import type { SeasonRecord } from '../../core/records.ts';
import { passRewards, TOP_LEVEL } from '../../data/battlePass.ts';
import type { ItemGain } from '../../data/gains.ts';
import { Global, PlayerInfo } from '../../singletons.ts';

/** Returns the current season of the battle pass from the save. */
export const season = (): SeasonRecord => PlayerInfo.userData.zhanling;
export const passLevel = (): number => Math.min(TOP_LEVEL, decodeNum(season().lv));
export const isMaxLevel = (): boolean => passLevel() === TOP_LEVEL;
/** Returns whether the player has unlocked the advanced rewards of this season. */
export const isAdvanced = (): boolean => season().jinJie === 1;

/** Returns which rewards of a level can be claimed. Levels start at 1, but the save counts them from 0. */
export function claimableAt(level: number): { basic: boolean; advanced: boolean } {
  const { geted, h_geted } = season();
  const reached = level <= passLevel();
  return {
    basic: reached && !geted.includes(level - 1),
    advanced: reached && isAdvanced() && !h_geted.includes(level - 1),
  };
}

/**
 * Returns whether any rewards can be claimed. It is enough to compare counts, as only reached levels can be claimed.
 */
export function hasClaimableLevel(): boolean {
  const { geted, h_geted } = season();
  return geted.length < passLevel() || (isAdvanced() && h_geted.length < passLevel());
}

/** Grants all unclaimed rewards of these levels. */
export function claim(levels: readonly number[]): ItemGain[] {
  const { geted, h_geted } = season();
  const claimed: ItemGain[] = [];
  for (const level of levels) {
    const claimable = claimableAt(level);
    const { basic, advanced } = passRewards(level);
    if (claimable.basic) {
      geted.push(level - 1);
      claimed.push(basic);
    }
    if (claimable.advanced) {
      h_geted.push(level - 1);
      claimed.push(...advanced);
    }
  }
  return grant(mergeGains(claimed));
}

export const claimAll = (): ItemGain[] => claim(Array.from({ length: passLevel() }, (_, index) => index + 1));

/** Adds experience and returns the number of levels gained. */
export function gainExp(gained: number): number {
  const record = season();
  const exp = decodeNum(record.exp) + gained;
  const levels = Math.floor(exp / Global.zhanLingLvUpNeed);
  record.exp = encodeNum(exp % Global.zhanLingLvUpNeed);
  record.lv = encodeNum(Math.min(TOP_LEVEL, passLevel() + levels));
  PlayerInfo.saveUserData('userData');
  return levels;
}

/** Price of a level in diamonds. */
const LEVEL_PRICE = 80;
const LEVELS_A_DAY = 10;

/** Returns how many more levels the player can buy today. */
export const levelsLeft = (): number => Math.max(0, LEVELS_A_DAY - (season().todyLvUp ?? 0));

/** Buys a level for diamonds. Returns an error message if that isn't possible. */
export function buyLevel(): string | undefined {
  const record = season();
  if (levelsLeft() === 0) return `每日最多购买升级${LEVELS_A_DAY}次`;
  if (isMaxLevel()) return '战令等级已满，无法再升级';
  if (!spend({ kind: 'diamond', num: LEVEL_PRICE })) return NOT_ENOUGH.diamond;
  record.lv = encodeNum(passLevel() + 1);
  record.todyLvUp = (record.todyLvUp ?? 0) + 1;
  PlayerInfo.saveUserData('userData');
  return undefined;
}
