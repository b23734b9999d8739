import type { CannonRow } from '../../contracts/services.ts';
import { isGod, isStar } from '../../core/cannonKinds.ts';
import { getTfConfig } from '../../core/cannonRules.ts';
import { equipStrToList, getEquipSingleBuff, getEquipTzBuff } from '../../core/crystals.ts';
import { decodeNum } from '../../core/encoding.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum, StarCannonRecord } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import type { TypeBuffs } from './model.ts';

/** Levels and upgrades of a cannon. */
export interface CannonLevels {
  lv: number;
  star: number;
  /** Strengthening level of a star cannon, or research level of an ordinary one. */
  level: number;
  record: StarCannonRecord | undefined;
}

export interface CannonStats {
  damage: BigNum;
  /** In steps. */
  interval: number;
  critRate: number;
  critical: number;
  mingzhong: number;
  chuantou: number;
}

/** Shortest firing interval, in seconds. */
const MIN_INTERVAL = 0.2;
/** Skills with heavy or paralysing shots. Towers don't make these cannons fire faster. */
const STEADY_SKILLS = ['4', '9'];

const LEVEL_GROWTH = 1.07;

/** Returns the talent of a star cannon, from 0.1 to 1. */
export const talentOf = (record: StarCannonRecord | undefined): number => decodeNum(record?.tf) || 0.1;

/** Returns the bonuses of the crystals in a cannon. */
function crystalBuffs(text: string | undefined) {
  const crystals = equipStrToList(text);
  const set = getEquipTzBuff(crystals);
  const buffOf = (id: number): number => {
    const crystal = crystals.find((other) => other.id === id);
    return crystal ? getEquipSingleBuff(id, crystal.lv) : 0;
  };
  return {
    damage: (1 + set.buff3) * (1 + buffOf(ITEM.soulCrystal)),
    critical: set.buff1 + buffOf(ITEM.focusCrystal),
    critRate: set.buff2,
    mingzhong: buffOf(ITEM.powerCrystal),
    chuantou: buffOf(ITEM.luckCrystal),
  };
}

/**
 * Calculates the attributes of a cannon from its table row, its upgrades and the bonuses of its type. `factor` contains
 * everything else that multiplies the damage.
 */
export function cannonStats(row: CannonRow, levels: CannonLevels, buffs: TypeBuffs, factor: number): CannonStats {
  const { lv, star, level, record } = levels;
  const [starGrowth = 1, starCrit = 0] = row.Grow ? row.Grow.split(',').map(Number) : [];
  const stars = Math.max(0, star - 1);
  const crystals = crystalBuffs(record?.eq);
  const talent = getTfConfig(isGod(lv) || !isStar(lv) || star < 5, Math.round(10 * talentOf(record)));

  const critical = (Number(row.Critical) + buffs.runeCrit + crystals.critical) * (1 + buffs.towerCrit);
  const critRate = Number(row.CritRate) + buffs.runeCritRate + stars * starCrit + talent.baoji + crystals.critRate;
  const speed = STEADY_SKILLS.includes(row.skill) ? 0 : buffs.towerSpeed;
  const seconds = Math.max((Number(row.Interval) - buffs.runeInterval) / (1 + speed), MIN_INTERVAL);
  const power =
    Number(row.Damage) *
    starGrowth ** stars *
    (1 + buffs.towerDamage) *
    (1 + buffs.runeDamage) *
    (1 + buffs.researchDamage / 100) *
    (1 + buffs.medalDamage / 100) *
    (1 + buffs.challengeDamage) *
    crystals.damage *
    // A critical chance above 100% increases the damage instead.
    (1 + 10 * Math.max(0, critRate - 1));

  return {
    damage: NumMath.multi(NumMath.multi(NumMath.pow(LEVEL_GROWTH, level), power), factor),
    interval: 60 * seconds,
    critRate,
    critical: critical * (1 + talent.baoshang),
    mingzhong: crystals.mingzhong,
    chuantou: crystals.chuantou,
  };
}

/** Returns the attributes in the Fun Challenge, where the damage depends only on the level. */
export const challengeStats = (row: CannonRow, lv: number): CannonStats => ({
  damage: { value: Math.min(10 * lv, 130), unit: 0 },
  interval: 60 * Number(row.Interval),
  critRate: Number(row.CritRate),
  critical: Number(row.Critical),
  mingzhong: 0,
  chuantou: 0,
});
