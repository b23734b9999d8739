import type { BigNum } from '../../core/records.ts';
import { Bullet } from './bullet.ts';
import type { BattlePet, Monster, PetHit, PetShot } from './model.ts';
import { forOthersWithin } from './near.ts';

/** Id of the cannon whose bullet picture is the default. */
const BALL = 101;

/** A bullet of the pet. It runs the pet's skill when it hits. */
export class PetBullet extends Bullet implements PetHit {
  readonly hitKind = 99;
  source!: BattlePet;
  shot!: PetShot;
  /** The monster that it has hit. */
  private met!: Monster;

  leave(pet: BattlePet, shot: PetShot): void {
    this.source = pet;
    this.shot = shot;
    this.look = shot.look ?? BALL;
    this.target = shot.target;
    this.load(shot.x, shot.y, shot.damage, shot.critRate, shot.critical);
    this.turnTo(shot.target);
  }

  protected override meet(monster: Monster): BigNum {
    this.met = monster;
    this.shot.meet?.(this, monster);
    return this.damage;
  }

  burst(reach: number): void {
    const { x, y } = this.met;
    forOthersWithin(this.battle, x, y, reach, this.met, (monster) => this.splash(monster, this.damage, this.source));
  }
}
