import type { EffectKind } from '../battle/core/model.ts';

/** Effects on a monster are stored as bits. */
export const effectBits: Record<EffectKind, number> = {
  poison: 1,
  chengPoision: 2,
  greatPoison: 4,
  petGreatPoison: 8,
  slow: 16,
  lock: 32,
  mabi: 64,
  freeze: 128,
  burn: 256,
  fire: 512,
  biaoji: 1024,
  xi: 2048,
  haila: 4096,
  pet_4: 8192,
};

/** Groups of effects that look the same. */
export const MARK = {
  poison: effectBits.poison | effectBits.chengPoision | effectBits.greatPoison | effectBits.petGreatPoison,
  slow: effectBits.slow,
  lock: effectBits.lock,
  mabi: effectBits.mabi,
  freeze: effectBits.freeze,
  burn: effectBits.burn,
  fire: effectBits.fire,
  biaoji: effectBits.biaoji,
  xi: effectBits.xi,
} as const;

/** A monster with one of these effects can't move. */
export const STOPS = MARK.lock | MARK.mabi | MARK.freeze;
