import { decodeNum } from '../core/encoding.ts';
import { SET } from '../data/itemIds.ts';
import { petAttr, petColours, petKinds } from '../data/pets.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/*
 * Attributes of the current pet, for the pet screen and for the battle. They depend on its kind, level, washes,
 * equipment and relics.
 */

/** Maximum level of a relic. */
export const MAX_RELIC_LEVEL = 100;
/** The pet kind whose skill is a higher chance of critical hits. */
const CRIT_SKILL = { kind: 9, normal: 0.35, high: 0.7 };

const hundredths = (share: number): number => Math.round(100 * share);

export const petLevel = (): number => decodeNum(PlayerInfo.userData.pet.lv);

/** Returns the level of a relic. Relics are numbered from 1 to 5. */
export function relicLevel(relic: number): number {
  const level = decodeNum(PlayerInfo.userData.pet[`sq${relic}`]);
  return Math.min(MAX_RELIC_LEVEL, Math.max(0, level));
}

/**
 * Returns the pet's damage as a multiple of the strongest cannon's damage. Calculated in hundredths to avoid rounding
 * errors: 1.15 has to be shown as 115 %.
 */
export function damageRate(): number {
  const fromLevel = hundredths(petAttr.damagePer) + hundredths(petAttr.damagePerDis) * (petLevel() - 1);
  const fromWashing = hundredths(decodeNum(PlayerInfo.userData.pet.dp));
  const fromSet = Global.tzSkill === SET.swoop ? 1000 : 0;
  return ((fromLevel + fromWashing + fromSet) * (100 + 5 * relicLevel(4))) / 10000;
}

/** Chance of critical hits without the bonus of the pet's own skill. */
const baseCritRate = (): number => petAttr.critRate + Global.euipBuff.petCritRate;

export function critRate(): number {
  const { id, highSkill } = PlayerInfo.userData.pet;
  if (id !== CRIT_SKILL.kind) return Math.min(1, baseCritRate());
  return Math.min(1, baseCritRate() + (highSkill ? CRIT_SKILL.high : CRIT_SKILL.normal));
}

/** Damage factor of critical hits. */
export const critical = (): number => petAttr.critical + Global.euipBuff.petCritical;

/** Seconds between two attacks. */
export const interval = (): number => hundredths(petAttr.interval - Global.euipBuff.petInterval) / 100;

/** Returns the name of a skill as rich text, in brackets; empty for a kind without a skill. */
export function skillTitle(kind: number, high: boolean): string {
  const skill = petKinds[kind]?.skill;
  if (!skill) return '';
  return `<color=${high ? petColours.high : petColours.normal}>【${high ? '高级' : ''}${skill.name}】</c>`;
}

/** Returns the description of a skill as rich text. */
export function skillEffect(kind: number, high: boolean): string {
  const skill = petKinds[kind]?.skill;
  return skill ? skill.text.replace('AA', high ? skill.high : skill.normal) : '';
}

/** All attributes of the pet that the battle needs. */
export interface PetTraits {
  kind: number;
  /** Whether the pet has the advanced skill of its kind. */
  high: boolean;
  /** Number of the complete equipment set, 0 for none. */
  set: number;
  damageRate: number;
  critRate: number;
  baseCritRate: number;
  critical: number;
  /** Battle steps between two attacks. */
  interval: number;
  /** Damage bonus of the bracelet against bosses, and against all other monsters. */
  bossDamage: number;
  otherDamage: number;
  /** Levels of the relics that have an effect in battle. */
  blast: number;
  weakSpot: number;
  rage: number;
}

/** Returns the attributes of the current pet, or undefined if the player has none. */
export function petTraits(): PetTraits | undefined {
  const { id, highSkill } = PlayerInfo.userData.pet;
  if (id < 0) return undefined;
  return {
    kind: id,
    high: highSkill,
    set: Global.tzSkill,
    damageRate: damageRate(),
    critRate: critRate(),
    baseCritRate: baseCritRate(),
    critical: critical(),
    interval: Math.floor((60 * hundredths(interval())) / 100),
    bossDamage: Global.euipBuff.petBossDamage,
    otherDamage: Global.euipBuff.petBingDamage,
    blast: relicLevel(1),
    weakSpot: relicLevel(2),
    rage: relicLevel(3),
  };
}
