import { type CannonKind, idOf } from '../../core/kinds.ts';
import { paoType } from '../../data/cannons.ts';
import { CANNON, cannonsOf, supportKinds } from '../../data/matches.ts';
import { SKILL, TECH } from '../../data/matchSkills.ts';
import type { Cell } from './cell.ts';
import { CELL, SCALE, SECOND } from './constants.ts';
import { angleOf, cosOf, distance, power, round, sinOf } from './deterministicMath.ts';
import type { Monster } from './monster.ts';
import type { ShotEffect } from './shots.ts';
import type { Side } from './side.ts';

const rows = new Map(paoType.map((row) => [Number(row.id), row]));

/** Cannons whose shots affect several monsters. */
const WIDE = cannonsOf('fire', 'slowAll', 'splash', 'lightning', 'bounce', 'phoenix');

/** Distance from the centre of a cannon to its muzzle. */
const MUZZLE = 50;
/** Maximum number of tigers that a cannon can absorb. */
export const MOST_TIGERS = 10;
const BURST_REST = 270;
const BURST_INTERVAL = 10;

/** A loaded shot. It leaves the barrel after a recoil of 3 × `pace` steps. */
interface Loaded {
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
  readonly single: boolean;
  tigers: number;
  turtles: number;
  /** Range in cells, and in field units. */
  reach = 0;
  range = 0;
  critRate = 0;
  critical = 0;
  /** Steps between two shots: current value, and value outside of a burst. */
  interval = 0;
  fullInterval = 0;
  /** Damage of the next shot, and the base damage that it is derived from. */
  damage = 0;
  base = 0;
  target: Monster | undefined;
  /** Angle of the barrel in degrees, counter-clockwise from upright. */
  angle = 0;
  loaded: Loaded | undefined;
  /** Whether the player is dragging it. */
  carried = false;
  /** Steps for which it still can't fire. */
  misfire = 0;
  /** Steps without a target. The view uses them for its idle animation. */
  holdTime = 0;
  #time = 0;
  #rest: number;
  /** Shots left in the current burst. */
  #burst = 0;
  #hits = 0;
  /** Consecutive shots at the same monster. */
  #streak = 0;
  #last: Monster | undefined;

  constructor(side: Side, cell: Cell, kind: CannonKind, { tigers = 0, turtles = 0 }: Growth = {}) {
    this.side = side;
    this.cell = cell;
    this.type = kind.type;
    this.lv = kind.lv;
    this.id = idOf(kind.type, kind.lv);
    this.single = !WIDE.includes(this.id);
    this.tigers = tigers;
    this.turtles = turtles;
    this.#rest = this.id === CANNON.burst ? BURST_REST : 0;
  }

  /** Calculates all values that depend on technologies and other cannons. The cannon must already be in its cell. */
  updateStats(): void {
    this.measureReach();
    this.measureCritical();
    this.measureCritRate();
    this.measureInterval();
    this.measureBase();
    this.damage = this.base;
  }

  get #row() {
    return this.side.match.record.boxConfig[this.id];
  }

  measureReach(): void {
    const { side } = this;
    // Each level of 雾霾 takes 0.06 cells, although its description says 0.04. Keep it: matches have always used 0.06.
    this.reach = this.#row.Range - side.other.strength(TECH.smog, 0.06);
    if (this.id !== CANNON.dragon) this.reach += side.strength(TECH.sunChase, 0.1);
    this.range = round(this.reach * CELL * SCALE);
  }

  measureCritical(): void {
    const { side } = this;
    const more = this.single || this.id === CANNON.dragon ? 1 : 1 + side.strength(TECH.wildDance, 0.1);
    this.critical = round(Number(rows.get(this.id)!.Critical) * more);
  }

  measureCritRate(): void {
    const { side } = this;
    let rate = Number(rows.get(this.id)!.CritRate);
    if (this.id !== CANNON.dragon) rate += side.strength(TECH.fury, 0.05) + side.hardness(0, 0.08, 0.1);
    this.critRate = round(rate);
  }

  measureInterval(): void {
    const { side } = this;
    let seconds = this.#row.interval + side.other.strength(TECH.dullness, 0.05);
    if (this.id !== CANNON.dragon) seconds -= side.strength(TECH.haste, 0.08);
    this.interval = round(SECOND * seconds);
    this.fullInterval = this.interval;
  }

  /** Updates only `base`. `damage` is derived from it when the cannon fires, see `#effect`. */
  measureBase(): void {
    const { side } = this;
    this.base = this.#row.damage + 50 * Math.min(MOST_TIGERS, this.tigers);
    if (this.id === CANNON.dragon) this.base += 80 * Math.max(0, side.grid.count(CANNON.dragon) - 1);
    else {
      const share = side.share(TECH.gunpowder);
      for (let level = 0; level < side.level(TECH.gunpowder); level++) this.base += Math.round((5 + level) * share);
      this.base += side.spirit;
    }
  }

  /* Simulation */

  step(): void {
    if (this.misfire > 0) this.misfire--;
    if (this.carried) return;
    if (this.loaded) this.#recoil(this.loaded);
    else if (!this.#sees(this.target)) this.target = this.#look();
    this.holdTime = this.target ? 0 : this.holdTime + 1;
    this.#check();
    this.#time++;
    if (this.#rest > 0) this.#rest--;
  }

  #sees(monster: Monster | undefined): boolean {
    if (!monster || monster.die) return false;
    const { gridX, gridY } = this.cell;
    const away = distance(gridX * SCALE, gridY * SCALE, monster.x, monster.y);
    return away <= this.range + monster.volume;
  }

  /** Returns the first monster in range. Monsters are sorted, so it is the one closest to the end of the road. */
  #look(): Monster | undefined {
    if (supportKinds.includes(this.id)) return undefined;
    for (const monster of this.side.monsters) if (this.#sees(monster)) return monster;
    return undefined;
  }

  #recoil(loaded: Loaded): void {
    if (loaded.time < 3 * loaded.pace) loaded.time++;
    else this.#release(loaded);
  }

  /** Fires the loaded shot, or discards it if its target is lost. Lightning always fires: it finds other targets. */
  #release({ target }: Loaded): boolean {
    this.loaded = undefined;
    const fires = this.id === CANNON.lightning || (!target.die && target === this.target);
    if (fires) this.#fire(target);
    return fires;
  }

  #check(): void {
    if (this.#time < this.interval) return;
    this.#time = 0;
    const { target, cell } = this;
    if (!target || target.die) return;
    this.angle = round(90 + angleOf(cell.gridX * SCALE - target.x, cell.gridY * SCALE - target.y));
    if (this.loaded && this.#release(this.loaded) && this.id === CANNON.burst && this.#burst === 0) return;
    const share = Math.floor((this.interval / SECOND) * (100 / 3)) / 100;
    this.loaded = { target, pace: Math.max(1, Math.round(SECOND * Math.min(0.06, share))), time: 0 };
  }

  #fire(target: Monster): void {
    if (this.misfire > 0) return;
    const { side, cell } = this;
    const effect = this.#effect();
    const angle = this.angle + 90;
    const x = round((cell.gridX + MUZZLE * cosOf(angle)) * SCALE);
    const y = round((cell.gridY + MUZZLE * sinOf(angle)) * SCALE);
    if (this.id === CANNON.lightning) this.#strike(x, y, target);
    else if (this.target) side.shots.bullet(this, x, y, this.target, this.#force(), effect);
    if (this.#burst > 0 && --this.#burst === 0) {
      this.interval = this.fullInterval;
      this.damage = this.base;
    }
    side.match.events.fired(cell);
  }

  #force(): number {
    return this.side.runs(SKILL.inspire) && this.id !== CANNON.dragon ? 2 * this.damage : this.damage;
  }

  /** Fires lightning at up to four monsters, the current target first. */
  #strike(x: number, y: number, target: Monster): void {
    const { side } = this;
    let left = 4;
    if (this.target === target && !target.die) {
      side.shots.lightning(this, x, y, target, this.#force());
      left--;
    }
    for (const monster of side.monsters) {
      if (left === 0) return;
      if (monster === this.target || !this.#sees(monster)) continue;
      side.shots.lightning(this, x, y, monster, this.#force());
      left--;
    }
  }

  /** Returns the special effect of the next shot and updates its damage. */
  #effect(): ShotEffect | undefined {
    if (this.#rest > 0) return undefined;
    const { side, base, cell } = this;
    if (this.id === CANNON.burst) {
      this.#rest = BURST_REST;
      this.#burst = 2;
      this.interval = BURST_INTERVAL;
      this.damage = 2 * base;
      return undefined;
    }
    // Dragons keep the damage that they had when they were placed.
    if (this.id === CANNON.dragon) return undefined;
    this.damage = base;
    switch (this.id) {
      case CANNON.poison:
        return { type: 'poison', damage: 0.5 * base, time: 599 };
      case CANNON.fire:
        if (side.match.random() >= side.hardness(0.5, 0.55, 0.65)) return undefined;
        return { type: 'roundFire', range: this.range, x: cell.px, y: cell.py };
      case CANNON.stun:
        return { type: 'fifth' };
      case CANNON.bossKiller:
        this.#streak = this.#last === this.target ? this.#streak + 1 : 0;
        this.#last = this.target;
        this.damage = base * power(1.4, this.#streak);
        return undefined;
      case CANNON.slowAll:
        return { type: 'roundSlow' };
      case CANNON.slow:
        return { type: 'slow', slow: 0.6, time: 180 };
      case CANNON.lightning:
        this.damage = 0.667 * base;
        return undefined;
      case CANNON.stunAll:
        return side.match.random() < side.hardness(0.14, 0.18, 0.2) ? { type: 'roundLock' } : undefined;
      case CANNON.greatPoison:
        return { type: 'greatPoison', damage: 0.3 * base, time: 479 };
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
    this.carried = true;
    this.angle = 0;
    this.holdTime = 0;
    this.loaded = undefined;
  }

  putBack(): void {
    if (this.carried) this.#time = 0;
    this.carried = false;
  }
}
