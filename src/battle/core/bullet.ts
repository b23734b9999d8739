import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { HIT_TIME } from './constants.ts';
import { angleOf } from './geometry.ts';
import { rollCrit } from './hits.ts';
import type { Colour, HitKind, HitSource, Monster } from './model.ts';
import { BaseShot, fadeOut, retire } from './shots.ts';

/** Distance per step, before the field's scale. */
const SPEED = 15;
/** Hit distance in x and in y, before the field's scale. */
const HIT_DISTANCE = 10;

/** Rounds a position to two decimals, so that it is the same on every device. */
const round2 = (value: number): number => Math.round(value * 100) / 100;

/** A bullet that follows its target until it hits. */
export abstract class Bullet extends BaseShot {
  readonly kind = 'bullet';
  abstract readonly source: HitSource;
  abstract readonly hitKind: HitKind;
  damage!: BigNum;
  /** Damage at launch, including that of a critical hit. */
  baseDamage!: BigNum;
  critRate = 0;
  critical = 0;
  crit = false;
  colour: Colour | undefined;
  instantKill = false;

  startX = 0;
  startY = 0;
  dirX = 0;
  dirY = 0;
  speed = 0;
  /** Random offset from the target's position, so that bullets don't all hit the same point. */
  offsetX = 0;
  offsetY = 0;

  get angle(): number {
    return angleOf(this.dirX, this.dirY);
  }

  /** Applies the other effects of a hit and returns its damage. */
  protected abstract applyHit(monster: Monster): BigNum;

  protected init(x: number, y: number, damage: BigNum, critRate: number, critical: number): void {
    const { battle } = this;
    const { scale } = battle.field;
    this.scale = scale;
    this.speed = SPEED * scale;
    this.x = this.startX = round2(x);
    this.y = this.startY = round2(y);
    this.offsetX = (30 * battle.random() - 25) * scale;
    this.offsetY = (30 * battle.random() - 15) * scale;
    this.critRate = critRate;
    this.critical = critical;
    this.crit = rollCrit(battle, critRate);
    this.damage = this.baseDamage = this.crit ? NumMath.multi(damage, critical) : NumMath.sheRu(damage);
    this.instantKill = false;
  }

  step(): void {
    this.time++;
    const { target } = this;
    if (this.struck) {
      if (this.time >= HIT_TIME) retire(this.battle, this);
    } else if (this.die) {
      this.scale = this.battle.field.scale * (1 + this.time / 300);
      fadeOut(this.battle, this);
    } else if (!target) this.stepWithoutTarget();
    else if (target.die) this.finish(false);
    else if (this.isTouching(target, HIT_DISTANCE)) this.hitTarget(target);
    else {
      this.turnTo(target);
      this.move();
    }
  }

  /** Runs one step without a target. */
  protected stepWithoutTarget(): void {
    this.finish(false);
  }

  override fade(): void {
    if (!this.die) this.finish(false);
  }

  protected finish(struck: boolean): void {
    this.target = undefined;
    this.die = true;
    this.struck = struck;
    this.time = 0;
  }

  private hitTarget(target: Monster): void {
    this.target = undefined;
    this.hit(target);
    // The skill may have set another monster as the next target.
    if (!this.target && !this.die) this.finish(true);
  }

  turnTo(target: Monster): void {
    const dx = target.x - this.offsetX - this.x;
    const dy = target.y - this.offsetY - this.y;
    const distance = Math.sqrt(dx * dx + dy * dy) || 1;
    this.dirX = dx / distance;
    this.dirY = dy / distance;
  }

  protected move(): void {
    this.x = round2(this.x + this.dirX * this.speed);
    this.y = round2(this.y + this.dirY * this.speed);
  }

  protected isTouching(monster: Monster, distance: number): boolean {
    const limit = distance * this.battle.field.scale;
    return Math.abs(monster.x - this.offsetX - this.x) < limit && Math.abs(monster.y - this.offsetY - this.y) < limit;
  }

  protected hit(monster: Monster): void {
    this.colour = undefined;
    const damage = this.applyHit(monster);
    monster.hit(damage, this.colour, this.crit, this.hitKind, this.source, false, this.instantKill);
  }

  /** Hits a monster near the target, with its own chance of a critical hit. */
  splash(monster: Monster, damage: BigNum, source?: HitSource): void {
    const crit = rollCrit(this.battle, this.critRate);
    const dealt = crit ? NumMath.multi(damage, this.critical) : NumMath.sheRu(damage);
    monster.hit(dealt, this.colour, crit, this.hitKind, source, true);
  }
}
