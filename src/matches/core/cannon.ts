import { type CannonKind, cannonId } from '../../core/cannonKinds.ts';
import { paoType } from '../../data/cannons.ts';
import { CANNON, cannonsOf, supportKinds } from '../../data/matches.ts';
import { SKILL, TECH } from '../../data/matchSkills.ts';
import type { Cell } from './cell.ts';
import { CELL, SCALE, SECOND } from './constants.ts';
import { angleOf, cosOf, distance, power, round, sinOf } from './deterministicMath.ts';
import type { Monster } from './monster.ts';
import type { ShotEffect } from './shots.ts';
import type { Side } from './side.ts';

const cannonRows = new Map(paoType.map((row) => [Number(row.id), row]));

/** Cannons whose shots affect several monsters. */
const AREA_CANNONS = cannonsOf('fire', 'slowAll', 'splash', 'lightning', 'bounce', 'phoenix');

/** Distance from the centre of a cannon to its muzzle. */
const MUZZLE = 50;
/** Maximum number of tigers that a cannon can absorb. */
export const MAX_TIGERS = 10;
/** Steps between two bursts, and between two shots of a burst. */
const BURST_COOLDOWN = 270;
const BURST_INTERVAL = 10;

/** A loaded shot. It leaves the barrel after a recoil of 3 × `pace` steps. */
interface LoadedShot {
  target: Monster;
  pace: number;
  time: number;
}

/** Upgrades of a cannon. They are kept when it moves. */
export interface Growth {
  /**
   * `tigers`: absorbed tigers, each adds damage. `turtles`: merge level; at level n the cannon counts as 2^n turtles.
   */
  tigers?: number;
  turtles?: number;
}

export class Cannon {
  readonly side: Side;
  readonly cell: Cell;
  readonly type: 1 | 2;
  readonly lv: number;
  readonly id: number;
  /** Whether its shots only affect their target. */
  readonly hitsOneTarget: boolean;
  tigers: number;
  turtles: number;
  /** Range in cells, and in field units. */
  reach = 0;
  range = 0;
  /** Chance of a critical hit, and the factor for its damage. */
  critRate = 0;
  critical = 0;
  /** Steps between two shots: current value, and value outside of a burst. */
  interval = 0;
  fullInterval = 0;
  /** Damage of the next shot, and the base damage that it is derived from. */
  damage = 0;
  baseDamage = 0;
  target: Monster | undefined;
  /** Angle of the barrel in degrees, counter-clockwise from upright. */
  angle = 0;
  loaded: LoadedShot | undefined;
  /** Whether the player is dragging it. */
  dragged = false;
  /** Steps for which it still can't fire. */
  misfireTime = 0;
  /** Steps without a target. The view uses them for its idle animation. */
  holdTime = 0;
  #time = 0;
  /** Steps until a shot can have a special effect again. */
  #effectCooldown: number;
  /** Shots left in the current burst. */
  #burstShots = 0;
  #hits = 0;
  /** Consecutive shots at the same monster. */
  #streak = 0;
  #lastTarget: Monster | undefined;

  constructor(side: Side, cell: Cell, kind: CannonKind, { tigers = 0, turtles = 0 }: Growth = {}) {
    this.side = side;
    this.cell = cell;
    this.type = kind.type;
    this.lv = kind.lv;
    this.id = cannonId(kind.type, kind.lv);
    this.hitsOneTarget = !AREA_CANNONS.includes(this.id);
    this.tigers = tigers;
    this.turtles = turtles;
    this.#effectCooldown = this.id === CANNON.burst ? BURST_COOLDOWN : 0;
  }

  /** Calculates all values that depend on technologies and other cannons. The cannon must already be in its cell. */
  updateStats(): void {
    this.updateReach();
    this.updateCritical();
    this.updateCritRate();
    this.updateInterval();
    this.updateBaseDamage();
    this.damage = this.baseDamage;
  }

  get #settings() {
    return this.side.match.record.boxConfig[this.id];
  }

  updateReach(): void {
    const { side } = this;
    this.reach = this.#settings.Range - side.other.techEffect(TECH.smog, 0.06);
    if (this.id !== CANNON.dragon) this.reach += side.techEffect(TECH.sunChase, 0.1);
    this.range = round(this.reach * CELL * SCALE);
  }

  updateCritical(): void {
    const { side } = this;
    const more = this.hitsOneTarget || this.id === CANNON.dragon ? 1 : 1 + side.techEffect(TECH.wildDance, 0.1);
    this.critical = round(Number(cannonRows.get(this.id)!.Critical) * more);
  }

  updateCritRate(): void {
    const { side } = this;
    let rate = Number(cannonRows.get(this.id)!.CritRate);
    if (this.id !== CANNON.dragon) rate += side.techEffect(TECH.fury, 0.05) + side.byDifficulty(0, 0.08, 0.1);
    this.critRate = round(rate);
  }

  updateInterval(): void {
    const { side } = this;
    let seconds = this.#settings.interval + side.other.techEffect(TECH.dullness, 0.05);
    if (this.id !== CANNON.dragon) seconds -= side.techEffect(TECH.haste, 0.08);
    this.interval = round(SECOND * seconds);
    this.fullInterval = this.interval;
  }

  /** Updates only `baseDamage`. `damage` is derived from it when the cannon fires, see `#prepareEffect`. */
  updateBaseDamage(): void {
    const { side } = this;
    this.baseDamage = this.#settings.damage + 50 * Math.min(MAX_TIGERS, this.tigers);
    if (this.id === CANNON.dragon) this.baseDamage += 80 * Math.max(0, side.grid.count(CANNON.dragon) - 1);
    else {
      const share = side.techShare(TECH.gunpowder);
      for (let level = 0; level < side.techLevel(TECH.gunpowder); level++)
        this.baseDamage += Math.round((5 + level) * share);
      this.baseDamage += side.spiritBonus;
    }
  }

  /* Simulation */

  step(): void {
    if (this.misfireTime > 0) this.misfireTime--;
    if (this.dragged) return;
    if (this.loaded) this.#recoil(this.loaded);
    else if (!this.#isInRange(this.target)) this.target = this.#findTarget();
    this.holdTime = this.target ? 0 : this.holdTime + 1;
    this.#load();
    this.#time++;
    if (this.#effectCooldown > 0) this.#effectCooldown--;
  }

  #isInRange(monster: Monster | undefined): boolean {
    if (!monster || monster.die) return false;
    const { gridX, gridY } = this.cell;
    const away = distance(gridX * SCALE, gridY * SCALE, monster.x, monster.y);
    return away <= this.range + monster.volume;
  }

  /** Returns the first monster in range. Monsters are sorted, so it is the one closest to the end of the road. */
  #findTarget(): Monster | undefined {
    if (supportKinds.includes(this.id)) return undefined;
    for (const monster of this.side.monsters) if (this.#isInRange(monster)) return monster;
    return undefined;
  }

  #recoil(loaded: LoadedShot): void {
    if (loaded.time < 3 * loaded.pace) loaded.time++;
    else this.#fireLoaded(loaded);
  }

  /** Fires the loaded shot, or discards it if its target is lost. Lightning always fires: it finds other targets. */
  #fireLoaded({ target }: LoadedShot): boolean {
    this.loaded = undefined;
    const fires = this.id === CANNON.lightning || (!target.die && target === this.target);
    if (fires) this.#fire(target);
    return fires;
  }

  /** Aims and loads the next shot when the interval has passed. */
  #load(): void {
    if (this.#time < this.interval) return;
    this.#time = 0;
    const { target, cell } = this;
    if (!target || target.die) return;
    this.angle = round(90 + angleOf(cell.gridX * SCALE - target.x, cell.gridY * SCALE - target.y));
    if (this.loaded && this.#fireLoaded(this.loaded) && this.id === CANNON.burst && this.#burstShots === 0) return;
    const share = Math.floor((this.interval / SECOND) * (100 / 3)) / 100;
    this.loaded = { target, pace: Math.max(1, Math.round(SECOND * Math.min(0.06, share))), time: 0 };
  }

  #fire(target: Monster): void {
    if (this.misfireTime > 0) return;
    const { side, cell } = this;
    const effect = this.#prepareEffect();
    const angle = this.angle + 90;
    const x = round((cell.gridX + MUZZLE * cosOf(angle)) * SCALE);
    const y = round((cell.gridY + MUZZLE * sinOf(angle)) * SCALE);
    if (this.id === CANNON.lightning) this.#fireLightning(x, y, target);
    else if (this.target)
      side.shots.add({ kind: 'bullet', cannon: this, x, y, target: this.target, damage: this.#shotDamage(), effect });
    if (this.#burstShots > 0 && --this.#burstShots === 0) {
      this.interval = this.fullInterval;
      this.damage = this.baseDamage;
    }
    side.match.events.cannonFired(cell);
  }

  #shotDamage(): number {
    return this.side.isAffectedBy(SKILL.inspire) && this.id !== CANNON.dragon ? 2 * this.damage : this.damage;
  }

  /** Fires lightning at up to four monsters, the current target first. */
  #fireLightning(x: number, y: number, target: Monster): void {
    const { side } = this;
    let left = 4;
    if (this.target === target && !target.die) {
      side.shots.add({ kind: 'lightning', cannon: this, x, y, target, damage: this.#shotDamage() });
      left--;
    }
    for (const monster of side.monsters) {
      if (left === 0) return;
      if (monster === this.target || !this.#isInRange(monster)) continue;
      side.shots.add({ kind: 'lightning', cannon: this, x, y, target: monster, damage: this.#shotDamage() });
      left--;
    }
  }

  /** Returns the special effect of the next shot and updates its damage. */
  #prepareEffect(): ShotEffect | undefined {
    if (this.#effectCooldown > 0) return undefined;
    const { side, baseDamage, cell } = this;
    if (this.id === CANNON.burst) {
      this.#effectCooldown = BURST_COOLDOWN;
      this.#burstShots = 2;
      this.interval = BURST_INTERVAL;
      this.damage = 2 * baseDamage;
      return undefined;
    }
    // Dragons keep the damage that they had when they were placed.
    if (this.id === CANNON.dragon) return undefined;
    this.damage = baseDamage;
    switch (this.id) {
      case CANNON.poison:
        return { type: 'poison', damage: 0.5 * baseDamage, time: 599 };
      case CANNON.fire:
        if (side.match.random() >= side.byDifficulty(0.5, 0.55, 0.65)) return undefined;
        return { type: 'roundFire', range: this.range, x: cell.px, y: cell.py };
      case CANNON.stun:
        return { type: 'fifth' };
      case CANNON.bossKiller:
        this.#streak = this.#lastTarget === this.target ? this.#streak + 1 : 0;
        this.#lastTarget = this.target;
        this.damage = baseDamage * power(1.4, this.#streak);
        return undefined;
      case CANNON.slowAll:
        return { type: 'roundSlow' };
      case CANNON.slow:
        return { type: 'slow', slow: 0.6, time: 180 };
      case CANNON.lightning:
        this.damage = 0.667 * baseDamage;
        return undefined;
      case CANNON.stunAll:
        return side.match.random() < side.byDifficulty(0.14, 0.18, 0.2) ? { type: 'roundLock' } : undefined;
      case CANNON.greatPoison:
        return { type: 'greatPoison', damage: 0.3 * baseDamage, time: 479 };
      case CANNON.bounce:
        return { type: 'bounce', left: 4 };
      case CANNON.splash:
        return { type: 'round' };
      case CANNON.phoenix:
        return side.match.random() <= 0.6 ? { type: 'roundPoison' } : undefined;
    }
    return undefined;
  }

  /** Counts the hits of a stun cannon. Returns true for every fifth one, which is stronger and stuns. */
  countHit(): boolean {
    if (this.id !== CANNON.stun) return false;
    this.#hits = (this.#hits + 1) % 5;
    return this.#hits === 0;
  }

  /* Dragging */

  lift(): void {
    this.dragged = true;
    this.angle = 0;
    this.holdTime = 0;
    this.loaded = undefined;
  }

  putBack(): void {
    if (this.dragged) this.#time = 0;
    this.dragged = false;
  }
}
