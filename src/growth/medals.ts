import { tip } from '../core/tip.ts';
import { Global, Main } from '../singletons.ts';
import { refreshFieldCannons } from './research/field.ts';

const MAX_LEVEL = 999;

/**
 * The medals by cannon type: 1 light, 2 shadow. The research levels of the type's ordinary cannons raise the medal; its
 * damage bonus applies to all cannons of the type.
 */
const MEDALS = {
  1: { name: '正义勋章', effect: '光明、神炮攻击', level: 'cannonLv', buff: 'cannonDamage' },
  2: { name: '复仇勋章', effect: '暗影、魔炮攻击', level: 'magicLv', buff: 'magicDamage' },
} as const;

export interface MedalCannon {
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

/** Updates the level and the bonus of a medal. The ordinary cannon with the lowest research level determines them. */
export function updateMedalBuff(type: 1 | 2): void {
  const { medalConfig, medalBuff } = Global;
  const lowest = Math.min(...cannonsOf(type).map(({ level }) => level));
  let level = 0;
  while (level < MAX_LEVEL && lowest >= medalConfig.getLvUpNeed(level)) level++;

  medalConfig[MEDALS[type].level] = level;
  medalBuff[MEDALS[type].buff] = medalConfig.getBuffPer(level);
}

/** Updates a medal after research. If its level has changed, updates the cannons on the field and returns true. */
export function updateMedal(type: 1 | 2): boolean {
  const { medalConfig } = Global;
  const { name, level } = MEDALS[type];
  const old = medalConfig[level];
  updateMedalBuff(type);
  if (medalConfig[level] === old) return false;
  refreshFieldCannons();
  tip(old === 0 ? `${name}已解锁` : `${name}升到${medalConfig[level]}级`);
  return true;
}

/** Returns the current state of a medal and what its next level requires. */
export function medalOf(type: 1 | 2) {
  const { name, effect, level: field } = MEDALS[type];
  const { [field]: level, getLvUpNeed, getBuffPer } = Global.medalConfig;
  const kinds = cannonsOf(type);
  const need = getLvUpNeed(level);
  const from = level > 0 ? getLvUpNeed(level - 1) : 0;
  const reached = kinds.reduce((sum, kind) => sum + Math.min(kind.level, need) - from, 0);
  return {
    type,
    name,
    effect,
    level,
    full: level >= MAX_LEVEL,
    kinds,
    /** Research level that every cannon needs for the next medal level. */
    need,
    /** Progress towards the next medal level, from 0 to 1. */
    share: reached / (kinds.length * (need - from)),
    now: `+${getBuffPer(level)}%`,
    next: `+${getBuffPer(level + 1)}%`,
  };
}

export type Medal = ReturnType<typeof medalOf>;
