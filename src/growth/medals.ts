import { tip } from '../core/tip.ts';
import { Global, Main } from '../singletons.ts';
import { strengthenField } from './research/field.ts';

const TOP_LEVEL = 999;

/** By type: every ordinary cannon of it counts, and every cannon of it gains. */
const MEDALS = {
  1: { name: '正义勋章', effect: '光明、神炮攻击', level: 'cannonLv', buff: 'cannonDamage' },
  2: { name: '复仇勋章', effect: '暗影、魔炮攻击', level: 'magicLv', buff: 'magicDamage' },
} as const;

export interface MedalKind {
  id: number;
  name: string;
  /** As it is shown: 0 for a kind that the player hasn't met. */
  level: number;
}

const kindsOf = (type: 1 | 2): MedalKind[] =>
  Main.getAttrListByType(type).map(({ id, name }) => ({
    id: Number(id),
    name,
    level: Main.getResearchLvById(type, Number(id) % 100) + 1,
  }));

/** The medal of a type rises with the least researched of its ordinary cannons. */
export function updateMedalBuff(type: 1 | 2): void {
  const { medalConfig, medalBuff } = Global;
  const lowest = Math.min(...kindsOf(type).map(({ level }) => level));
  let level = 0;
  while (level < TOP_LEVEL && lowest >= medalConfig.getLvUpNeed(level)) level++;

  medalConfig[MEDALS[type].level] = level;
  medalBuff[MEDALS[type].buff] = medalConfig.getBuffPer(level);
}

/** After a level of research. True when the medal has risen, and all cannons with it. */
export function updateMedal(type: 1 | 2): boolean {
  const { medalConfig } = Global;
  const { name, level } = MEDALS[type];
  const old = medalConfig[level];
  updateMedalBuff(type);
  if (medalConfig[level] === old) return false;
  strengthenField();
  tip(old === 0 ? `${name}已解锁` : `${name}升到${medalConfig[level]}级`);
  return true;
}

/** A medal as it stands, and what it lacks. */
export function medalOf(type: 1 | 2) {
  const { name, effect, level: field } = MEDALS[type];
  const { [field]: level, getLvUpNeed, getBuffPer } = Global.medalConfig;
  const kinds = kindsOf(type);
  const need = getLvUpNeed(level);
  const from = level > 0 ? getLvUpNeed(level - 1) : 0;
  const reached = kinds.reduce((sum, kind) => sum + Math.min(kind.level, need) - from, 0);
  return {
    type,
    name,
    effect,
    level,
    full: level >= TOP_LEVEL,
    kinds,
    /** Level that every kind needs for the next one. */
    need,
    /** Of the way there. */
    share: reached / (kinds.length * (need - from)),
    now: `+${getBuffPer(level)}%`,
    next: `+${getBuffPer(level + 1)}%`,
  };
}

export type Medal = ReturnType<typeof medalOf>;
