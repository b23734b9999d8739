import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { HIT_TIME } from './constants.ts';
import type { Cannon, Gun } from './gun.ts';
import type { Battle, Colour, Monster } from './model.ts';
import { angleOf, isCrit } from './near.ts';
import { petSet } from './petSet.ts';
import { Flying, fadeOut, launch, retire } from './shots.ts';

/** A step's way, before the field's scale. */
const SPEED = 15;
/** A shot touches what lies less than this beside it, to each side. */
const TOUCH = 10;
const PIERCE_TOUCH = 40;

/** Positions keep two decimals, so that they come out the same everywhere. */
const round2 = (value: number): number => Math.round(value * 100) / 100;

/** Flies after its target, or straight on through everything in its way. */
export class Bullet extends Flying {
  readonly kind = 'bullet';
  source!: Cannon;
  gun!: Gun;
  damage!: BigNum;
  /** Its damage at the start, crit included. */
  oDamage!: BigNum;
  critRate = 0;
  critical = 0;
  crit = false;
  colour: Colour | undefined;
  instantKill = false;
  /** What its skill drew for it at the start. */
  luck = 0;
  bounces = 0;

  startX = 0;
  startY = 0;
  dirX = 0;
  dirY = 0;
  speed = 0;
  /** It aims a little beside its target. */
  besideX = 0;
  besideY = 0;
  /** Way left of a piercing bullet. */
  reach = 0;
  readonly pierced: Monster[] = [];

  get angle(): number {
    return angleOf(this.dirX, this.dirY);
  }

  get hitKind(): 0 | 1 {
    return this.look < 200 ? 0 : 1;
  }

  load(cannon: Cannon): void {
    const { battle } = this;
    const { scale } = battle.field;
    const { gun } = cannon;
    this.source = cannon;
    this.gun = gun;
    this.look = cannon.id;
    this.scale = scale;
    this.speed = SPEED * scale;
    this.x = this.startX = round2(gun.muzzleX);
    this.y = this.startY = round2(gun.muzzleY);
    this.besideX = (30 * battle.random() - 25) * scale;
    this.besideY = (30 * battle.random() - 15) * scale;
    this.critRate = cannon.critRate;
    this.critical = cannon.critical;
    this.crit = isCrit(battle, this.critRate);
    const damage = shotDamage(battle, cannon);
    this.damage = this.oDamage = this.crit ? NumMath.multi(damage, this.critical) : NumMath.sheRu(damage);
    this.instantKill = false;
    this.luck = 0;
    this.bounces = 0;
    this.pierced.length = 0;
  }

  step(): void {
    this.time++;
    const { target } = this;
    if (this.struck) {
      if (this.time >= HIT_TIME) retire(this.battle, this);
    } else if (this.die) {
      this.scale = this.battle.field.scale * (1 + this.time / 300);
      fadeOut(this.battle, this);
    } else if (!target) this.pierce();
    else if (target.die) this.spend(false);
    else if (this.touches(target, TOUCH)) this.arrive(target);
    else {
      this.turnTo(target);
      this.fly();
    }
  }

  override fade(): void {
    if (!this.die) this.spend(false);
  }

  private spend(struck: boolean): void {
    this.target = undefined;
    this.die = true;
    this.struck = struck;
    this.time = 0;
  }

  private arrive(target: Monster): void {
    this.target = undefined;
    this.hit(target);
    // Its skill may have sent it on to another monster.
    if (!this.target && !this.die) this.spend(true);
  }

  private pierce(): void {
    this.fly();
    const monsters = this.battle.wave.monstersJs;
    for (let i = 0; i < monsters.length; i++) {
      const monster = monsters[i];
      if (monster.die || !this.touches(monster, PIERCE_TOUCH) || this.pierced.includes(monster)) continue;
      this.pierced.push(monster);
      this.crit = isCrit(this.battle, this.critRate);
      this.instantKill = false;
      this.hit(monster);
    }
    this.reach -= this.speed;
    if (this.reach <= 0) this.spend(false);
  }

  turnTo(target: Monster): void {
    const dx = target.x - this.besideX - this.x;
    const dy = target.y - this.besideY - this.y;
    const way = Math.sqrt(dx * dx + dy * dy) || 1;
    this.dirX = dx / way;
    this.dirY = dy / way;
  }

  private fly(): void {
    this.x = round2(this.x + this.dirX * this.speed);
    this.y = round2(this.y + this.dirY * this.speed);
  }

  private touches(monster: Monster, within: number): boolean {
    const limit = within * this.battle.field.scale;
    return Math.abs(monster.x - this.besideX - this.x) < limit && Math.abs(monster.y - this.besideY - this.y) < limit;
  }

  private hit(monster: Monster): void {
    this.colour = undefined;
    const damage = this.gun.skill.hit?.(this, monster) ?? this.damage;
    monster.hit(damage, this.colour, this.crit, this.hitKind, this.source, false, this.instantKill);
  }

  /** Hits a monster beside its target, with a crit decision of its own. */
  splash(monster: Monster, damage: BigNum, source?: Cannon): void {
    const crit = isCrit(this.battle, this.critRate);
    const dealt = crit ? NumMath.multi(damage, this.critical) : NumMath.sheRu(damage);
    monster.hit(dealt, this.colour, crit, this.hitKind, source, true);
  }
}

/** One set of pet equipment ties the damage of slowing shots to the stars of the slowing cannons. */
function shotDamage({ env, field }: Battle, cannon: Cannon): BigNum {
  if (!cannon.gun.skill.slows || env.challenge || petSet(env) !== 3) return cannon.damage;
  return NumMath.multi(cannon.damage, 5 * field.getStarNumById('slow'));
}

export function shootAt(battle: Battle, cannon: Cannon, target: Monster): Bullet {
  const bullet = launch(battle, 'bullet', Bullet);
  bullet.load(cannon);
  bullet.target = target;
  bullet.turnTo(target);
  battle.say.sound(cannon.type === 1 ? 'cannonPao' : 'magicPao');
  return bullet;
}

/** A bullet that flies on, at an angle of the given sine to the line to its target; its reach counts in ranges. */
export function shootThrough(battle: Battle, cannon: Cannon, target: Monster, sine: number, ranges: number): void {
  const bullet = launch(battle, 'bullet', Bullet);
  bullet.load(cannon);
  bullet.reach = ranges * cannon.range;
  bullet.turnTo(target);
  const { dirX, dirY } = bullet;
  const cosine = Math.sqrt(1 - sine * sine);
  bullet.dirX = dirX * cosine - dirY * sine;
  bullet.dirY = dirY * cosine + dirX * sine;
}
