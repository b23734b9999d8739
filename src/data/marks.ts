import type { EffectKind } from '../battle/core/model.ts';

/** Effects on a monster are stored as bits. */
export const effectBits: Record<EffectKind, number> = {
  poison: 1,
  fieldPoison: 2,
  greatPoison: 4,
  petGreatPoison: 8,
  slow: 16,
  stun: 32,
  paralysis: 64,
  freeze: 128,
  burn: 256,
  fire: 512,
  targetMark: 1024,
  clawMark: 2048,
  breath: 4096,
  explosion: 8192,
};

/** Groups of effects that look the same. */
export const MARK = {
  poison: effectBits.poison | effectBits.fieldPoison | effectBits.greatPoison | effectBits.petGreatPoison,
  slow: effectBits.slow,
  stun: effectBits.stun,
  paralysis: effectBits.paralysis,
  freeze: effectBits.freeze,
  burn: effectBits.burn,
  fire: effectBits.fire,
  target: effectBits.targetMark,
  claw: effectBits.clawMark,
} as const;

/** A monster with one of these effects can't move. */
export const STOPS = MARK.stun | MARK.paralysis | MARK.freeze;
