import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { SET } from '../../data/itemIds.ts';
import { Bullet } from './bullet.ts';
import type { Cannon, Gun } from './gun.ts';
import { rollCrit } from './hits.ts';
import type { Battle, Monster } from './model.ts';
import { petSet } from './petSet.ts';
import { launch } from './shots.ts';

/** Hit distance of a piercing bullet, in x and in y, before the field's scale. */
const PIERCING_HIT_DISTANCE = 40;

/** The bullet of a cannon. Without a target it flies straight ahead and pierces every monster in its way. */
export class CannonBullet extends Bullet {
  source!: Cannon;
  gun!: Gun;
  /** Random result that the skill chose at launch and uses for the hit. */
  skillRoll = 0;
  bounces = 0;
  /** Remaining distance of a piercing bullet. */
  remainingDistance = 0;
  readonly pierced: Monster[] = [];

  get hitKind(): 0 | 1 {
    return this.look < 200 ? 0 : 1;
  }

  initFrom(cannon: Cannon): void {
    const { gun, critRate, critical } = cannon;
    this.source = cannon;
    this.gun = gun;
    this.look = cannon.id;
    this.skillRoll = 0;
    this.bounces = 0;
    this.pierced.length = 0;
    this.init(gun.muzzleX, gun.muzzleY, shotDamage(this.battle, cannon), critRate, critical);
  }

  protected override stepWithoutTarget(): void {
    this.move();
    const monsters = this.battle.wave.monstersJs;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      if (monster.die || !this.isTouching(monster, PIERCING_HIT_DISTANCE) || this.pierced.includes(monster)) continue;
      this.pierced.push(monster);
      this.crit = rollCrit(this.battle, this.critRate);
      this.instantKill = false;
      this.hit(monster);
    }
    this.remainingDistance -= this.speed;
    if (this.remainingDistance <= 0) this.finish(false);
  }

  protected override applyHit(monster: Monster): BigNum {
    return this.gun.skill.onHit?.(this, monster) ?? this.damage;
  }
}

/**
 * Returns the damage of a shot. With the slowing set of the pet equipment, slowing shots gain damage for each star of
 * the slowing cannons on the field.
 */
function shotDamage(battle: Battle, { damage, gun }: Cannon): BigNum {
  if (!gun.skill.slows || petSet(battle) !== SET.slow) return damage;
  return NumMath.multi(damage, 1 + 5 * battle.field.getStarNumById('slow'));
}

/** Fires a bullet that follows its target. */
export function shootAt(battle: Battle, cannon: Cannon, target: Monster): CannonBullet {
  const bullet = launch(battle, CannonBullet);
  bullet.initFrom(cannon);
  bullet.target = target;
  bullet.turnTo(target);
  battle.events.sound(cannon.type === 1 ? 'cannonPao' : 'magicPao');
  return bullet;
}

/**
 * Fires a piercing bullet. `sine` sets the angle between its path and the direction of the target; `ranges` is its
 * reach as a multiple of the cannon's range.
 */
export function shootPiercing(battle: Battle, cannon: Cannon, target: Monster, sine: number, ranges: number): void {
  const bullet = launch(battle, CannonBullet);
  bullet.initFrom(cannon);
  bullet.remainingDistance = ranges * cannon.range;
  bullet.turnTo(target);
  const { dirX, dirY } = bullet;
  const cosine = Math.sqrt(1 - sine * sine);
  bullet.dirX = dirX * cosine - dirY * sine;
  bullet.dirY = dirY * cosine + dirX * sine;
}
