import { kindOf } from '../../core/cannonKinds.ts';
import { spend } from '../../core/costs.ts';
import { encodeNum } from '../../core/encoding.ts';
import { lightLevels } from '../../core/growth.ts';
import { NumMath } from '../../core/numMath.ts';
import { addQuestNum } from '../../core/quests.ts';
import type { BigNum } from '../../core/records.ts';
import { boxsMap, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { type Medal, medalOf, updateMedal } from '../medals.ts';
import { refuse } from '../refuse.ts';
import { refreshFieldCannons } from './refreshFieldCannons.ts';

/** Price factor from one level to the next. */
export const COST_GROWTH = 1.084;
/** Damage factor from one level to the next. */
const DAMAGE_GROWTH = 1.07;
/** Every 50th level gives extra damage. */
const LEVELS_PER_MILESTONE = 50;
/** Number of free levels in the tutorial. */
const FREE_LEVELS = 3;

/** Returns the research level, from 0 (players see 1 more), or -1 for a cannon that the player has never owned. */
export function levelOf(id: number): number {
  const { type, lv } = kindOf(id);
  return Main.getResearchLvById(type, lv);
}

/** Returns the price of the next `levels` levels of an ordinary cannon, in gold. */
export function priceOf(id: number, levels = 1): BigNum {
  if (Guide?.lesson === 'research' && lightLevels() + levels <= FREE_LEVELS) return { value: 0, unit: 0 };
  const next = NumMath.multi(NumMath.pow(COST_GROWTH, levelOf(id)), Number(Main.getAttrById(id)!.Gold));
  if (levels === 1) return next;
  const growth = NumMath.minuse(NumMath.pow(COST_GROWTH, levels), 1);
  return NumMath.multi(NumMath.bigNumMulti(next, growth), 1 / (COST_GROWTH - 1));
}

/** Returns whether a displayed level, which counts from 1, brings extra damage. */
export const isMilestone = (displayedLevel: number): boolean => displayedLevel % LEVELS_PER_MILESTONE === 0;

/** Returns the last and the next milestone of a displayed level, and the damage bonus from the next one in percent. */
export function milestonesOf(displayedLevel: number) {
  const last = LEVELS_PER_MILESTONE * Math.floor(displayedLevel / LEVELS_PER_MILESTONE);
  const next = last + LEVELS_PER_MILESTONE;
  return { last, next, damage: Main.getPaoLvDamage(next - 1) };
}

/** Returns the damage factor of all milestones up to this level. */
const milestoneFactor = (level: number): number => 1 + Main.getPaoLvDamage(level) / 100;

/** Returns the attributes from the battle, and what the next level adds. */
export function statsOf(id: number) {
  const level = levelOf(id);
  /** Additional damage factor of the next level; 1 unless it is a milestone. */
  const nextFactor = milestoneFactor(level + 1) / milestoneFactor(level);
  return {
    ...boxsMap.getPaoStats({ ...kindOf(id), d: undefined }),
    /** Damage that the next level adds, in percent. */
    gain: Math.round(100 * (DAMAGE_GROWTH * nextFactor - 1)),
    nextIsMilestone: nextFactor > 1,
  };
}

export type CannonStats = ReturnType<typeof statsOf>;

function setLevel(id: number, level: number): void {
  const entries = PlayerInfo.researchData[`research${kindOf(id).type}`];
  entries.find((entry) => entry.id === id)!.lv = encodeNum(level);
}

const pay = (num: BigNum): boolean => spend({ kind: 'gold', num }) || refuse('金币不足!');

/** Buys the next level. Returns false if the player can't pay. */
export function upgradeCannon(id: number): boolean {
  if (!pay(priceOf(id))) return false;
  setLevel(id, levelOf(id) + 1);
  addQuestNum('lvUpPao');
  updateMedal(kindOf(id).type);
  refreshFieldCannons(id);
  PlayerInfo.saveUserData('researchData');
  return true;
}

/** Returns the price of all research levels that the cannons lack for the medal's next level, in gold. */
export const medalPrice = ({ cannons, neededLevel }: Medal): BigNum =>
  cannons
    .filter(({ level }) => level < neededLevel)
    .reduce((sum, { id, level }) => NumMath.add(sum, priceOf(id, neededLevel - level)), { value: 0, unit: 0 });

/** Buys the medal's next level, that is all research levels that its cannons lack. */
export function upgradeMedal(type: 1 | 2): boolean {
  const medal = medalOf(type);
  if (!pay(medalPrice(medal))) return false;
  const { cannons, neededLevel } = medal;
  for (const { id, level } of cannons) {
    if (level >= neededLevel) continue;
    setLevel(id, neededLevel - 1);
    addQuestNum('lvUpPao', neededLevel - level);
    refreshFieldCannons(id);
  }
  updateMedal(type);
  PlayerInfo.saveUserData('researchData');
  return true;
}
