import { decodeNum } from '../core/encoding.ts';
import { SET } from '../data/itemIds.ts';
import { petAttr, petColours, petKinds } from '../data/pets.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** What the chosen pet can do, as its room shows it and as it fights: kind, level, washes, equipment and artifacts. */

const MOST_ARTIFACT = 100;
/** Its skill is a greater chance of criticals. */
const SHARP = { kind: 9, normal: 0.35, high: 0.7 };

const hundredths = (share: number): number => Math.round(100 * share);

export const petLevel = (): number => decodeNum(PlayerInfo.userData.pet.lv);

/** Level of an artifact, 1 to 5. */
export function artifact(n: number): number {
  const level = decodeNum(PlayerInfo.userData.pet[`sq${n}`]);
  return Math.min(MOST_ARTIFACT, Math.max(0, level));
}

/** Its damage as a share of the strongest cannon's. Counted in hundredths, so that 1.15 is shown as 115 %. */
export function damageRate(): number {
  const grown = hundredths(petAttr.damagePer) + hundredths(petAttr.damagePerDis) * (petLevel() - 1);
  const washed = hundredths(decodeNum(PlayerInfo.userData.pet.dp));
  const set = Global.tzSkill === SET.swoop ? 1000 : 0;
  return ((grown + washed + set) * (100 + 5 * artifact(4))) / 10000;
}

/** Without what the pet's own skill adds. */
export const wornCritRate = (): number => petAttr.critRate + Global.euipBuff.petCritRate;

export function critRate(): number {
  const { id, highSkill } = PlayerInfo.userData.pet;
  const skill = id === SHARP.kind ? (highSkill ? SHARP.high : SHARP.normal) : 0;
  return Math.min(1, wornCritRate() + skill);
}

/** How many times its damage a critical deals. */
export const critical = (): number => petAttr.critical + Global.euipBuff.petCritical;

/** Seconds between its attacks. */
export const interval = (): number => hundredths(petAttr.interval - Global.euipBuff.petInterval) / 100;

/** A kind's skill by name, in its brackets; empty for a kind without one. */
export function skillTitle(kind: number, high: boolean): string {
  const skill = petKinds[kind]?.skill;
  if (!skill) return '';
  return `<color=${high ? petColours.high : petColours.normal}>【${high ? '高级' : ''}${skill.name}】</c>`;
}

/** What it does, for a label that reads colours. */
export function skillEffect(kind: number, high: boolean): string {
  const skill = petKinds[kind]?.skill;
  return skill ? skill.text.replace('AA', high ? skill.high : skill.normal) : '';
}

/** All that counts in the battle. */
export interface PetTraits {
  kind: number;
  high: boolean;
  /** Set bonus of its equipment, 0 for none. */
  set: number;
  damageRate: number;
  critRate: number;
  wornCritRate: number;
  critical: number;
  /** Steps between its attacks. */
  interval: number;
  /** What its bracelet adds against bosses or against everybody else. */
  bossDamage: number;
  otherDamage: number;
  /** Levels of the artifacts that act in the battle. */
  blast: number;
  weakSpot: number;
  rage: number;
}

/** None while the player has no pet. */
export function petTraits(): PetTraits | undefined {
  const { id, highSkill } = PlayerInfo.userData.pet;
  if (id < 0) return undefined;
  return {
    kind: id,
    high: highSkill,
    set: Global.tzSkill,
    damageRate: damageRate(),
    critRate: critRate(),
    wornCritRate: wornCritRate(),
    critical: critical(),
    interval: Math.floor((60 * hundredths(interval())) / 100),
    bossDamage: Global.euipBuff.petBossDamage,
    otherDamage: Global.euipBuff.petBingDamage,
    blast: artifact(1),
    weakSpot: artifact(2),
    rage: artifact(3),
  };
}
