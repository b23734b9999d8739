import { tip } from '../core/tip.ts';
import { Global, Main } from '../singletons.ts';
import { refreshFieldCannons } from './research/refreshFieldCannons.ts';

const MAX_LEVEL = 999;

/**
 * The medals by cannon type: 1 light, 2 shadow. A medal's level depends on the research levels of the type's ordinary
 * cannons; its damage bonus applies to all cannons of the type.
 */
const MEDALS = {
  1: { name: '正义勋章', effect: '光明、神炮攻击', levelField: 'cannonLv', bonusField: 'cannonDamage' },
  2: { name: '复仇勋章', effect: '暗影、魔炮攻击', levelField: 'magicLv', bonusField: 'magicDamage' },
} as const;

interface MedalCannon {
  id: number;
  name: string;
  /** Research level as displayed, from 1; 0 for a cannon that the player has never owned. */
  level: number;
}

const cannonsOf = (type: 1 | 2): MedalCannon[] =>
  Main.getAttrListByType(type).map(({ id, name }) => ({
    id: Number(id),
    name,
    level: Main.getResearchLvById(type, Number(id) % 100) + 1,
  }));

/** Recalculates the level and the bonus of a medal from the lowest research level of its cannons. */
export function updateMedalBuff(type: 1 | 2): void {
  const { medalConfig, medalBuff } = Global;
  const lowest = Math.min(...cannonsOf(type).map(({ level }) => level));
  let level = 0;
  while (level < MAX_LEVEL && lowest >= medalConfig.getLvUpNeed(level)) level++;

  medalConfig[MEDALS[type].levelField] = level;
  medalBuff[MEDALS[type].bonusField] = medalConfig.getBuffPer(level);
}

/** Updates a medal after research. If its level has changed, updates the cannons on the field and returns true. */
export function updateMedal(type: 1 | 2): boolean {
  const { medalConfig } = Global;
  const { name, levelField } = MEDALS[type];
  const previous = medalConfig[levelField];
  updateMedalBuff(type);
  const level = medalConfig[levelField];
  if (level === previous) return false;
  refreshFieldCannons();
  tip(previous === 0 ? `${name}已解锁` : `${name}升到${level}级`);
  return true;
}

/** Returns the current state of a medal and what its next level requires. */
export function medalOf(type: 1 | 2) {
  const { name, effect, levelField } = MEDALS[type];
  const { [levelField]: level, getLvUpNeed, getBuffPer } = Global.medalConfig;
  const cannons = cannonsOf(type);
  const neededLevel = getLvUpNeed(level);
  const previousLevel = level > 0 ? getLvUpNeed(level - 1) : 0;
  const gained = cannons.reduce((sum, cannon) => sum + Math.min(cannon.level, neededLevel) - previousLevel, 0);
  return {
    type,
    name,
    effect,
    level,
    isMaxLevel: level >= MAX_LEVEL,
    cannons,
    /** Research level that every cannon needs for the next medal level. */
    neededLevel,
    /** Progress towards the next medal level, from 0 to 1. */
    share: gained / (cannons.length * (neededLevel - previousLevel)),
    bonus: `+${getBuffPer(level)}%`,
    nextBonus: `+${getBuffPer(level + 1)}%`,
  };
}

export type Medal = ReturnType<typeof medalOf>;
