import { spend } from '../../core/costs.ts';
import { decodeNum, encodeNum } from '../../core/encoding.ts';
import { type Gain, grant, together } from '../../core/gains.ts';
import type { SeasonRecord } from '../../core/records.ts';
import { type Pack, passRewards, TOP_LEVEL } from '../../data/battlePass.ts';
import { Global, PlayerInfo } from '../../singletons.ts';

export type ItemGain = Extract<Gain, { kind: 'item' }>;

export const season = (): SeasonRecord => PlayerInfo.userData.zhanling;
export const passLevel = (): number => Math.min(TOP_LEVEL, decodeNum(season().lv));
export const isAdvanced = (): boolean => season().jinJie === 1;

export const gainOf = ([id, num]: Pack): ItemGain => ({ kind: 'item', id, num });

/** What of a level can be taken now. The records count levels from 0. */
export function waitsAt(level: number): { basic: boolean; advanced: boolean } {
  const { geted, h_geted } = season();
  const reached = level <= passLevel();
  return {
    basic: reached && !geted.includes(level - 1),
    advanced: reached && isAdvanced() && !h_geted.includes(level - 1),
  };
}

/** Gives what waits at these levels. */
export function claim(levels: readonly number[]): ItemGain[] {
  const { geted, h_geted } = season();
  const packs: Pack[] = [];
  for (const level of levels) {
    const waits = waitsAt(level);
    const { basic, advanced } = passRewards(level);
    if (waits.basic) {
      geted.push(level - 1);
      packs.push(basic);
    }
    if (waits.advanced) {
      h_geted.push(level - 1);
      packs.push(...advanced);
    }
  }
  const gains = together(packs.map(gainOf));
  grant(gains);
  return gains;
}

export const claimAll = (): ItemGain[] => claim(Array.from({ length: passLevel() }, (_, at) => at + 1));

/** Experience becomes levels. Tells how many. */
export function gainExp(gained: number): number {
  const record = season();
  const exp = decodeNum(record.exp) + gained;
  const levels = Math.floor(exp / Global.zhanLingLvUpNeed);
  record.exp = encodeNum(exp % Global.zhanLingLvUpNeed);
  record.lv = encodeNum(Math.min(TOP_LEVEL, passLevel() + levels));
  PlayerInfo.saveUserData('userData');
  return levels;
}

export const LEVEL_PRICE = 80;
const LEVELS_A_DAY = 10;

/** A level for diamonds. Says why not, or how many more there are today. */
export function buyLevel(): { refusal: string } | { left: number } {
  const record = season();
  const bought = record.todyLvUp ?? 0;
  if (bought >= LEVELS_A_DAY) return { refusal: '每日最多购买升级10次' };
  if (passLevel() >= TOP_LEVEL) return { refusal: '战令等级已满，无法再升级' };
  if (!spend({ kind: 'diamond', num: LEVEL_PRICE })) return { refusal: '钻石不足' };
  record.lv = encodeNum(passLevel() + 1);
  record.todyLvUp = bought + 1;
  PlayerInfo.saveUserData('userData');
  return { left: LEVELS_A_DAY - record.todyLvUp };
}
