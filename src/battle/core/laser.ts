import { NumMath } from '../../core/numMath.ts';
import { PIVOT_DEPTH } from './constants.ts';
import { angleOf } from './geometry.ts';
import type { Cannon, Gun } from './gun.ts';
import { rollCrit } from './hits.ts';
import type { Battle, Monster } from './model.ts';
import { BaseShot, launch, retire } from './shots.ts';

const LENGTH = 2000;
const WIDTH = 80;
/** Interval at which the sound is played again, in steps. */
const SOUND_INTERVAL = 60;

/** A laser beam. It lasts as long as its cannon has a target. */
export class Laser extends BaseShot {
  readonly kind = 'laser';
  owner: Gun | undefined;
  dirX = 0;
  dirY = 0;
  /** Monsters on the beam, the nearest first. The array is reused to avoid allocations. */
  private readonly hitMonsters: Monster[] = [];

  get angle(): number {
    return angleOf(this.dirX, this.dirY);
  }

  step(): void {
    if (this.time % SOUND_INTERVAL === 0) this.battle.events.sound('jiguang');
    this.time++;
  }

  /**
   * Hits all monsters on the beam. The damage is multiplied by their number. With `growth`, it also increases from one
   * monster to the next.
   */
  fire(cannon: Cannon, growth: number): void {
    const { battle, hitMonsters } = this;
    this.collectHitMonsters(battle.wave.monstersJs);
    let damage = NumMath.multi(cannon.damage, hitMonsters.length);
    for (let i = 0; i < hitMonsters.length; i++) {
      if (growth > 0 && i > 0) damage = NumMath.multi(damage, 1 + growth * i);
      hitMonsters[i].hit(damage, undefined, rollCrit(battle, cannon.critRate), 0, cannon, true);
    }
    hitMonsters.length = 0;
  }

  private collectHitMonsters(monsters: readonly Monster[]): void {
    for (const monster of monsters) {
      if (monster.die || !this.isOnBeam(monster)) continue;
      const distance = this.squaredDistanceTo(monster);
      let at = this.hitMonsters.length;
      while (at > 0 && this.squaredDistanceTo(this.hitMonsters[at - 1]) > distance) at--;
      this.hitMonsters.splice(at, 0, monster);
    }
  }

  private squaredDistanceTo(monster: Monster): number {
    return (monster.x - this.x) ** 2 + (monster.y - this.y) ** 2;
  }

  private isOnBeam(monster: Monster): boolean {
    const dx = monster.x - this.x;
    const dy = monster.y - this.y;
    const along = dx * this.dirX + dy * this.dirY;
    const beside = Math.abs(dx * this.dirY - dy * this.dirX) - WIDTH / 2;
    const beyond = Math.max(-along, along - LENGTH);
    return Math.max(beside, 0) ** 2 + Math.max(beyond, 0) ** 2 <= monster.volume ** 2;
  }
}

/** Returns the cannon's laser. Undefined without one, also after all shots were removed from the field. */
export const activeLaser = ({ gun }: Cannon): Laser | undefined =>
  gun.laser && !gun.laser.die && gun.laser.owner === gun ? gun.laser : undefined;

/** Points the cannon's laser along its barrel, and creates it if necessary. */
export function aimLaser(battle: Battle, cannon: Cannon): void {
  const { gun } = cannon;
  let laser = activeLaser(cannon);
  if (!laser) {
    laser = gun.laser = launch(battle, Laser);
    laser.owner = gun;
    laser.look = cannon.id;
    laser.x = cannon.px;
    laser.y = cannon.py - PIVOT_DEPTH * battle.field.scale;
  }
  laser.dirX = gun.dirX;
  laser.dirY = gun.dirY;
}

export function removeLaser(battle: Battle, cannon: Cannon): void {
  const laser = activeLaser(cannon);
  if (laser) retire(battle, laser);
  cannon.gun.laser = undefined;
}
