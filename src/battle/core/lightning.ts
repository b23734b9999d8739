import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { LIGHTNING_DELAY } from './constants.ts';
import { angleOf } from './geometry.ts';
import type { Cannon } from './gun.ts';
import { rollCrit } from './hits.ts';
import type { Battle, Effect, Monster } from './model.ts';
import { BaseShot, fadeOut, launch } from './shots.ts';

/** Length at which a bolt has its full width. Shorter bolts are narrower, down to `MIN_WIDTH`. */
const FULL_LENGTH = 500;
const MIN_WIDTH = 0.6;

/** A lightning bolt from a point to a monster. It strikes once and fades out. */
export class Lightning extends BaseShot {
  readonly kind = 'lightning';
  angle = 0;
  source!: Cannon;
  damage!: BigNum;
  crit = false;
  effect: Effect | undefined;
  /** Monsters with less than this share of their hit points take ten times the damage. */
  lowHpShare = 0;

  step(): void {
    this.time++;
    const { target } = this;
    if (!target) fadeOut(this.battle, this);
    else if (target.die) this.fade();
    else if (this.time < LIGHTNING_DELAY) this.stretchTo(target);
    else this.strike(target);
  }

  override fade(): void {
    if (this.die) return;
    this.target = undefined;
    this.die = true;
    this.time = 0;
  }

  stretchTo(target: Monster): void {
    const dx = target.x - this.x;
    const dy = target.y - this.y;
    this.angle = angleOf(dx, dy);
    this.length = Math.sqrt(dx * dx + dy * dy);
    this.scale = Math.max(this.length / FULL_LENGTH, MIN_WIDTH);
  }

  private strike(target: Monster): void {
    this.fade();
    if (this.effect) target.addBuff(this.effect);
    const damage = target.hpPer < this.lowHpShare ? NumMath.multi(this.damage, 10) : this.damage;
    target.hit(damage, undefined, this.crit, 2, this.source);
  }
}

/** Launches a lightning bolt from a point to a monster, with the damage of the cannon. */
export function launchLightning(battle: Battle, cannon: Cannon, x: number, y: number, target: Monster): Lightning {
  const bolt = launch(battle, Lightning);
  bolt.x = x;
  bolt.y = y;
  bolt.look = cannon.id;
  bolt.source = cannon;
  bolt.target = target;
  bolt.crit = rollCrit(battle, cannon.critRate);
  bolt.damage = bolt.crit ? NumMath.multi(cannon.damage, cannon.critical) : NumMath.sheRu(cannon.damage);
  bolt.effect = undefined;
  bolt.lowHpShare = 0;
  bolt.stretchTo(target);
  return bolt;
}
