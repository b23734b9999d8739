import { CANNON } from '../../data/matches.ts';
import { TECH } from '../../data/matchSkills.ts';
import type { Cannon } from './cannon.ts';
import type { Cell } from './cell.ts';
import { CELL, FADE_TIME, HIT_TIME, LIGHTNING_FRAMES, SCALE } from './constants.ts';
import { angleOf, cosOf, distance, round, sinOf } from './deterministicMath.ts';
import { type Effect, poisonDamage } from './effects.ts';
import { HIT_COLOUR, type Hit, type HitKind } from './events.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Effect of a shot in addition to its damage. */
export type ShotEffect =
  | Effect
  /** Bounces to up to `left` more monsters, one after the other. */
  | { type: 'bounce'; left: number }
  /** Every fifth hit is stronger and stuns. */
  | { type: 'fifth' }
  /** Burns all monsters around the cannon. */
  | { type: 'roundFire'; range: number; x: number; y: number }
  /** The following affect all monsters around the target. */
  | { type: 'roundSlow' }
  | { type: 'roundLock' }
  | { type: 'round' }
  | { type: 'roundPoison' };

/** Radius of area effects. */
const AREA_RADIUS = CELL * SCALE;
const BULLET_SCALE = round(SCALE);
/** Field units per step. */
const BULLET_SPEED = 15 * BULLET_SCALE;
/** Distance from its target at which a bullet hits. */
const HIT_DISTANCE = 10 * BULLET_SCALE;

const BOUNCES = 4;
const BOUNCE_REACH = 200;
/** Traps: trigger radius, steps between two checks, and steps from the trigger to the explosion. */
const TRAP_RADIUS = 60;
const TRAP_CHECK_INTERVAL = 30;
const TRAP_DELAY = 90;

/** Exclusive cannons use the bullet pictures of other cannons. */
const BULLET_LOOKS: Readonly<Record<number, number>> = {
  [CANNON.dragon]: CANNON.slowAll,
  [CANNON.phoenix]: CANNON.burst,
};

export interface ShotOptions {
  kind: 'bullet' | 'lightning' | 'trap';
  x: number;
  y: number;
  /** Traps have neither a cannon nor a target. */
  cannon?: Cannon;
  target?: Monster;
  damage?: number;
  effect?: ShotEffect | undefined;
}

/** A bullet, a lightning bolt or a trap. */
export class Shot {
  readonly side: Side;
  readonly kind: ShotOptions['kind'];
  /** Id of the cannon whose bullet picture it uses. */
  readonly look: number;
  readonly length: number;
  x: number;
  y: number;
  angle = 0;
  target: Monster | undefined;
  /** Set when the shot is over: it either hit its target or lost it and fades out. */
  spent: 'struck' | 'lost' | undefined;
  /** Steps since it was fired, triggered or spent, whichever came last. */
  time = 0;
  /** Whether a monster has triggered the trap. */
  triggered = false;
  crit = false;
  damage = 0;
  readonly #source: Cell | undefined;
  readonly #critRate: number;
  readonly #critical: number;
  readonly #hitKind: HitKind;
  /** Distance from the point that a bullet flies to, to the centre of its target. */
  readonly #aimX: number = 0;
  readonly #aimY: number = 0;
  /** Damage at launch. Later hits can change `damage`. */
  readonly #launchDamage: number;
  #effect: ShotEffect | undefined;

  constructor(side: Side, { kind, x, y, cannon, target, damage = 0, effect }: ShotOptions) {
    this.side = side;
    this.kind = kind;
    this.x = x;
    this.y = y;
    const id = cannon?.id ?? 0;
    this.look = BULLET_LOOKS[id] ?? id;
    this.target = target;
    this.length = target ? distance(x, y, target.x, target.y) : 0;
    this.#source = cannon?.cell;
    this.#critRate = cannon?.critRate ?? 0;
    this.#critical = cannon?.critical ?? 0;
    this.#hitKind = kind === 'lightning' ? 'lightning' : cannon?.type === 1 ? 'light' : 'shadow';
    this.#effect = effect;
    if (kind !== 'lightning') {
      this.#aimX = (30 * side.match.random() - 25) * BULLET_SCALE;
      this.#aimY = (30 * side.match.random() - 15) * BULLET_SCALE;
    }
    this.crit = this.#rollCrit();
    this.damage = this.#withCrit(damage, this.crit);
    this.#launchDamage = this.damage;
    this.#turnToTarget();
  }

  #rollCrit(): boolean {
    return this.side.match.random() < this.#critRate;
  }

  #withCrit(damage: number, crit: boolean): number {
    return crit ? damage * this.#critical : Math.floor(damage);
  }

  #turnToTarget(): void {
    const { target } = this;
    if (target) this.angle = angleOf(target.x - this.#aimX - this.x, target.y - this.#aimY - this.y);
  }

  /* State for the display */

  get struck(): boolean {
    return this.spent === 'struck';
  }

  get opacity(): number {
    return this.spent === 'lost' ? 1 - this.time / FADE_TIME : 1;
  }

  get scale(): number {
    return this.triggered && !this.spent ? 1 + this.time / TRAP_DELAY : BULLET_SCALE;
  }

  /** Simulates one step. Returns false when the shot can be removed. */
  step(): boolean {
    this.time++;
    if (this.spent) return this.time < (this.spent === 'struck' ? HIT_TIME : FADE_TIME);
    if (this.kind === 'trap') this.#stepTrap();
    else if (this.kind === 'lightning') this.#stepLightning();
    else if (this.#hasReachedTarget()) {
      const effect = this.#effect;
      if (effect?.type === 'bounce') this.#bounce(effect.left);
      else if (effect?.type === 'roundPoison') this.#poisonAround();
      else this.#hitTarget(effect);
    } else {
      this.#turnToTarget();
      this.x = round(this.x + cosOf(this.angle) * BULLET_SPEED);
      this.y = round(this.y + sinOf(this.angle) * BULLET_SPEED);
    }
    return true;
  }

  #hasReachedTarget(): boolean {
    const { target } = this;
    if (!target) return false;
    return (
      Math.abs(target.x - this.#aimX - this.x) < HIT_DISTANCE && Math.abs(target.y - this.#aimY - this.y) < HIT_DISTANCE
    );
  }

  /* Bullets */

  /** Returns the factor that the opponent's 坠铭 leaves of area damage. */
  #softening(each: number): number {
    const { other } = this.side;
    return 1 - other.techEffect(TECH.softening, each);
  }

  #monstersAround(): Monster[] {
    const { x, y } = this.target!;
    return this.side.monstersNear(x, y, AREA_RADIUS);
  }

  /** Damages another monster. It uses the damage at launch, with a critical hit roll of its own. */
  #splash(monster: Monster, colour: number): void {
    const crit = this.#rollCrit();
    const damage = this.#withCrit(this.#launchDamage, crit) * this.#softening(0.07);
    monster.hit({ damage, kind: this.#hitKind, crit, colour, silent: true });
  }

  #hitTarget(effect: Exclude<ShotEffect, { type: 'bounce' | 'roundPoison' }> | undefined): void {
    const target = this.target!;
    this.#end('struck');
    let colour: number | undefined;
    switch (effect?.type) {
      case 'fifth':
        if (this.#source?.cannon?.countHit()) {
          this.damage *= 3.5;
          target.effects.add({ type: 'stun', time: 120 });
        }
        break;
      case 'roundSlow':
        for (const monster of this.#monstersAround()) monster.effects.add({ type: 'slow', slow: 0.2, time: 240 });
        break;
      case 'roundFire':
        colour = HIT_COLOUR.fire;
        for (const monster of this.side.monstersNear(effect.x, effect.y, effect.range)) {
          if (monster !== target) this.#splash(monster, HIT_COLOUR.fire);
          if (!monster.die) monster.effects.add({ type: 'fire', time: 40 });
        }
        break;
      case 'roundLock':
        colour = HIT_COLOUR.paralysis;
        for (const monster of this.#monstersAround()) {
          if (monster !== target) this.#splash(monster, HIT_COLOUR.paralysis);
          if (!monster.die) monster.effects.add({ type: 'paralysis', time: 120 });
        }
        break;
      case 'round':
        for (const monster of this.#monstersAround()) {
          if (monster === target) continue;
          const crit = this.#rollCrit();
          const damage = this.damage * (crit ? this.#critical : 1) * this.#softening(0.035);
          monster.hit({ damage, kind: this.#hitKind, crit, source: this.#source, silent: true });
        }
        break;
      default:
        if (effect) target.effects.add(effect);
    }
    this.target?.hit({ damage: this.damage, kind: this.#hitKind, crit: this.crit, colour, source: this.#source });
  }

  /** Deals the poison damage of a phoenix to the target and all monsters around it. There is no ordinary hit. */
  #poisonAround(): void {
    this.#end('struck');
    const { side } = this;
    const damage = poisonDamage(side, this.damage * 0.8 * this.#softening(0.035));
    const hit: Hit = { damage, kind: this.#hitKind, colour: HIT_COLOUR.poison, source: this.#source, silent: true };
    for (const monster of this.#monstersAround()) monster.hit(hit);
  }

  #bounce(left: number): void {
    const target = this.target!;
    let { damage } = this;
    let next: Monster | undefined;
    if (left > 0) {
      if (left < BOUNCES) damage *= this.#softening(0.035);
      next = this.#nextTarget(target);
    }
    this.#effect = { type: 'bounce', left: left - 1 };
    // Set the next target first: if the hit monster dies, all shots that still aim at it are removed.
    this.target = next;
    target.hit({ damage, kind: this.#hitKind, crit: this.crit, source: this.#source });
    this.damage *= 0.75;
    if (!next || next.die) this.#end('struck');
  }

  /** Returns the next living monster ahead of or behind the one that was hit, if it is close enough. */
  #nextTarget(hit: Monster): Monster | undefined {
    const { monsters } = this.side;
    const index = monsters.indexOf(hit);
    const look = (way: 1 | -1): Monster | undefined => {
      for (let i = index + way; i >= 0 && i < monsters.length; i += way) {
        const monster = monsters[i];
        if (!monster.die) return distance(monster.x, monster.y, this.x, this.y) > BOUNCE_REACH ? undefined : monster;
      }
      return undefined;
    };
    const [before, behind] = [look(-1), look(1)];
    if (!before || !behind) return before ?? behind;
    return this.side.match.random() < 0.5 ? before : behind;
  }

  /* Lightning is visible for a moment before it hits. */

  #stepLightning(): void {
    const { target } = this;
    if (!target || target.die) {
      this.#end('lost');
      return;
    }
    this.#turnToTarget();
    if (this.time < 4 * LIGHTNING_FRAMES) return;
    const aimed = this.#source?.cannon?.target === target;
    // Unlike `#softening`, this treats a helper technology as a full one.
    const damage = aimed ? this.damage : this.damage * (1 - 0.035 * this.side.other.techLevel(TECH.softening));
    target.hit({ damage, kind: 'lightning', crit: this.crit, source: this.#source });
    this.#end('lost');
  }

  /* A trap is triggered by a monster and later kills all monsters near it. */

  #stepTrap(): void {
    const { side, x, y } = this;
    const near = (monster: Monster) => !monster.die && distance(monster.x, monster.y, x, y) < TRAP_RADIUS;
    if (!this.triggered) {
      if (this.time % TRAP_CHECK_INTERVAL !== 0 || !side.monsters.some(near)) return;
      this.triggered = true;
      this.time = 0;
    } else if (this.time >= TRAP_DELAY) {
      for (const monster of side.monsters.filter(near)) monster.hitDeadly({ kind: 'shadow' });
      this.#end('struck');
    }
  }

  #end(how: 'struck' | 'lost'): void {
    if (this.spent) return;
    this.spent = how;
    this.time = 0;
  }

  /** Ends the shot because its target is gone. */
  loseTarget(): void {
    this.target = undefined;
    this.#end('lost');
  }
}

/** All shots on one side's field. */
export class Shots {
  readonly #side: Side;
  list: Shot[] = [];

  constructor(side: Side) {
    this.#side = side;
  }

  add(options: ShotOptions): void {
    this.list.push(new Shot(this.#side, options));
  }

  dropTarget(monster: Monster): void {
    for (const shot of this.list) if (shot.target === monster && !shot.spent) shot.loseTarget();
  }

  step(): void {
    const { list } = this;
    for (let index = list.length - 1; index >= 0; index--) if (!list[index].step()) list.splice(index, 1);
  }
}
