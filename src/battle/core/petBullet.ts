import type { BigNum } from '../../core/records.ts';
import { Bullet } from './bullet.ts';
import { forEachOtherWithin } from './geometry.ts';
import type { BattlePet, Monster, PetHit, PetShot } from './model.ts';

/** Id of the cannon whose bullet picture is the default. */
const DEFAULT_LOOK = 101;

/** A bullet of the pet. It runs the pet's skill when it hits. */
export class PetBullet extends Bullet implements PetHit {
  readonly hitKind = 99;
  source!: BattlePet;
  shot!: PetShot;
  /** The monster that it has hit. */
  private victim!: Monster;

  initFrom(pet: BattlePet, shot: PetShot): void {
    this.source = pet;
    this.shot = shot;
    this.look = shot.look ?? DEFAULT_LOOK;
    this.target = shot.target;
    this.init(shot.x, shot.y, shot.damage, shot.critRate, shot.critical);
    this.turnTo(shot.target);
  }

  protected override applyHit(monster: Monster): BigNum {
    this.victim = monster;
    this.shot.onHit?.(this, monster);
    return this.damage;
  }

  burst(reach: number): void {
    const { x, y } = this.victim;
    forEachOtherWithin(this.battle, x, y, reach, this.victim, (monster) =>
      this.splash(monster, this.damage, this.source),
    );
  }
}
