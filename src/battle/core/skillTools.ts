import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import type { CannonBullet } from './cannonBullet.ts';
import { forEachOtherWithin } from './geometry.ts';
import type { Battle, Effect, Monster } from './model.ts';

/** Helpers for several skills. */

export const STUN: Effect = { type: 'stun', time: 120 };
export const paralysis = (time: number): Effect => ({ type: 'paralysis', time });

/** Returns the damage after it has grown with each shot. Above `limit` shots, a plain number would overflow. */
export function grownDamage(base: BigNum, factor: number, shots: number, limit: number): BigNum {
  if (shots <= limit) return NumMath.multi(base, factor ** shots);
  return NumMath.bigNumMulti(base, NumMath.pow(factor, shots, limit));
}

/** Applies an effect to the target and to all monsters within `cells` cells of it. */
export function applyAround(battle: Battle, target: Monster, cells: number, effect: Effect): void {
  const give = (monster: Monster): void => monster.addBuff(effect);
  forEachOtherWithin(battle, target.x, target.y, cells * battle.field.cellSize, target, give);
  give(target);
}

/** Applies the gun's effect. This is the whole `onHit` of some skills. */
export function hitWithEffect({ gun, damage }: CannonBullet, target: Monster): BigNum {
  target.addBuff(gun.effect!);
  return damage;
}
