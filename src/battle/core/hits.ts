import { isGod } from '../../core/cannonKinds.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { SET } from '../../data/itemIds.ts';
import { addToExplosion, type EffectTarget, hasEffect, immunity } from './effects.ts';
import type { Battle, Colour, HitKind, HitSource } from './model.ts';
import { petSet } from './petSet.ts';
import { byStar } from './stars.ts';

/** Colour and sound of a hit, and everything that changes its damage. */

const WHITE = 0xffffff;
export const BLACK = 0x000000;
const RED = 0xff1e14;
const PURPLE = 0x8e00ff;

interface HitLook {
  crit: Colour;
  plain: Colour;
  critSound?: string;
  sound?: string;
}

const LOOKS: Record<0 | 1 | 2 | 99, HitLook> = {
  0: { crit: RED, plain: 0xffff00, critSound: 'cannonCritHit', sound: 'cannonHit' },
  1: { crit: PURPLE, plain: 0x00c8ff, critSound: 'MagicCritHit', sound: 'magicHit' },
  2: { crit: PURPLE, plain: 0xcc8cff },
  99: { crit: RED, plain: 0xcc8cff, critSound: 'cannonCritHit', sound: 'cannonHit' },
};

const lookOf = (kind: HitKind): HitLook | undefined =>
  kind === undefined ? undefined : LOOKS[kind === 100 ? 99 : kind];

/** Returns whether this is a black hit of the pet. It stays black and sounds like a critical hit. */
const isBlackPetHit = (kind: HitKind, colour: Colour | undefined): boolean => (kind ?? 0) >= 99 && colour === BLACK;

export function hitColour(kind: HitKind, crit: boolean, colour: Colour | undefined): Colour {
  const look = lookOf(kind);
  if (!look || isBlackPetHit(kind, colour)) return colour ?? WHITE;
  return crit ? look.crit : (colour ?? look.plain);
}

export function hitSound(kind: HitKind, crit: boolean, colour: Colour | undefined): string | undefined {
  const look = lookOf(kind);
  return crit || isBlackPetHit(kind, colour) ? look?.critSound : look?.sound;
}

/** Decides at random whether a hit is critical. Some monsters of a trial turn it into a normal hit. */
export function rollCrit(battle: Battle, rate: number): boolean {
  if (!(battle.random() < rate)) return false;
  const cancelled = battle.fight?.traits.critResistance ?? 0;
  return !(cancelled > 0 && battle.random() < cancelled);
}

/** Decides at random whether a monster of a trial dodges a hit. Accurate cannons may hit it anyway. */
export function rollDodge({ fight, random }: Battle, source: HitSource | undefined): boolean {
  const chance = fight?.traits.dodge ?? 0;
  return chance > 0 && random() < chance && !(random() < (source?.mingzhong ?? 0));
}

const isFromGod = (source: HitSource): boolean => source.isPao === true && isGod(source.lv ?? 0);

/** Decides at random whether cannon 133 kills a stunned or frozen monster at once. Bosses are immune. */
export function rollExecution(monster: EffectTarget, source: HitSource | undefined): boolean {
  const { fight, random } = monster.battle;
  if (fight?.levelsOnly || monster.isBoss || !source || !isFromGod(source) || source.skill !== 15) return false;
  const chance = byStar(source.star ?? 0, 0, 0.001, 0.002, 0.005);
  return chance > 0 && monster.isStunnedOrFrozen() && random() < chance;
}

/**
 * Returns the damage of a critical hit with set 6 of the pet equipment: twice the damage, plus a limited share of the
 * hit points already lost.
 */
function critBonus({ hp, fullHp }: EffectTarget, damage: BigNum, star: number): BigNum {
  const doubled = NumMath.multi(damage, 2);
  const lost = NumMath.multi(NumMath.minuse(fullHp, hp), 0.01 * star);
  const limit = NumMath.multi(doubled, 2 * star);
  return NumMath.numCompare(lost, limit) === 1 ? limit : NumMath.add(doubled, lost);
}

const SPLASH_SKILLS = new Set<number | undefined>([8, 11, 12]);

/**
 * Returns the damage of a hit with set 5 of the pet equipment: shots at several monsters also take a limited share of
 * each one's hit points.
 */
function splashBonus(
  { hp }: EffectTarget,
  damage: BigNum,
  { isPao, skill, star = 0, damage: cannonDamage }: HitSource,
): BigNum {
  if (!isPao || !cannonDamage || star <= 0 || !SPLASH_SKILLS.has(skill)) return damage;
  const share = NumMath.multi(hp, 0.01 * star);
  const limit = NumMath.multi(cannonDamage, 100 * star);
  return NumMath.add(damage, NumMath.numCompare(share, limit) === 1 ? limit : share);
}

/** Adds the bonus damage of gods and demons, which is a share of the monster's remaining hit points. */
function godBonus(monster: EffectTarget, damage: BigNum, { type, skill, star = 0, talent = 0 }: HitSource): BigNum {
  const { gods } = monster.battle;
  const factor = skill === 14 && monster.hasAnyBuff() ? byStar(star, 1, 2, 5, 10) : 1;
  const percent = talent * (type === 1 ? gods.lightTalent : gods.shadowTalent);
  return NumMath.add(NumMath.multi(damage, factor), NumMath.multi(monster.hp, 0.01 * percent));
}

/** Returns the damage of a hit after all bonuses from the monster's status effects, the source and the boosts. */
export function applyBonuses(
  monster: EffectTarget,
  plain: BigNum,
  crit: boolean,
  kind: HitKind,
  source: HitSource | undefined,
): BigNum {
  const { env, fight, random } = monster.battle;
  if (fight?.levelsOnly) return plain;
  let damage = hasEffect(monster, 'targetMark') ? NumMath.multi(plain, 100) : plain;
  if (source) {
    const set = petSet(monster.battle);
    if (set === SET.burst && crit) damage = critBonus(monster, damage, source.star || 1);
    else if (set === SET.spread) damage = splashBonus(monster, damage, source);
    if (isFromGod(source)) damage = godBonus(monster, damage, source);
  }
  if (env.doubleDamage && !fight) damage = NumMath.multi(damage, 2);
  if (hasEffect(monster, 'explosion')) addToExplosion(monster, damage);
  const weakSpot = kind === 99 ? (source?.weakSpot ?? 0) : 0;
  return weakSpot > 0 && random() < weakSpot ? NumMath.add(damage, NumMath.multi(monster.hp, 0.25)) : damage;
}

/** Returns the damage of a hit in a trial: earlier losses increase it, the immunities of the stage reduce it. */
export function applyTrialModifiers(battle: Battle, damage: BigNum, source: HitSource | undefined): BigNum {
  const { fight } = battle;
  if (!fight) return damage;
  let factor = 1 + 0.1 * fight.losses;
  if (source) factor *= 1 - Math.max(0, immunity(battle, source) - (source.chuantou ?? 0));
  return factor === 1 ? damage : NumMath.multi(damage, factor);
}
