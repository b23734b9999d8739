import { paoType } from '../../data/cannons.ts';
import type { Cell } from './cell.ts';
import { CELL, SCALE, SECOND } from './constants.ts';
import { angleOf, cosOf, distance, power, round, sinOf } from './exact.ts';
import type { Monster } from './monster.ts';
import type { ShotEffect } from './shots.ts';
import type { Side } from './side.ts';

const rows = new Map(paoType.map((row) => [Number(row.id), row]));

/** Several monsters suffer from each of their shots. */
const WIDE: readonly number[] = [115, 118, 213, 215, 218, 221];
/** They help, but never fire. */
const HELPERS: readonly number[] = [122, 222];
const DRAGON = 121;

/** From a cannon's middle to its muzzle. */
const MUZZLE = 50;
const MOST_TIGER = 10;
const BURST_REST = 270;
const BURST_INTERVAL = 10;

/** A shot on its way out of the barrel: a recoil of three times `pace` steps. */
interface Loaded {
  target: Monster;
  pace: number;
  time: number;
}

export interface CannonKind {
  type: 1 | 2;
  lv: number;
}

/** Its own strength, and what others have given it. */
export interface Growth {
  /** Tigers that it has taken in, and turtles that it has merged with. */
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
  /** In cells, and on the field. */
  reach = 0;
  range = 0;
  critRate = 0;
  critical = 0;
  /** Steps between two shots; in a burst fewer. */
  interval = 0;
  fullInterval = 0;
  /** Of the next shot, and of any. */
  damage = 0;
  base = 0;
  target: Monster | undefined;
  /** Degrees of its barrel, counter-clockwise from upright. */
  angle = 0;
  loaded: Loaded | undefined;
  /** A finger carries it. */
  carried = false;
  /** Steps that it can't fire. */
  misfire = 0;
  #time = 0;
  #rest: number;
  /** Shots left of a burst. */
  #burst = 0;
  #hits = 0;
  /** Shots at the same monster. */
  #streak = 0;
  #last: Monster | undefined;

  constructor(side: Side, cell: Cell, { type, lv }: CannonKind, { tigers = 0, turtles = 0 }: Growth = {}) {
    this.side = side;
    this.cell = cell;
    this.type = type;
    this.lv = lv;
    this.id = 100 * type + lv;
    this.single = !WIDE.includes(this.id);
    this.tigers = tigers;
    this.turtles = turtles;
    this.#rest = this.id === 113 ? BURST_REST : 0;
  }

  /** Everything that technologies and neighbours change. Called once it stands. */
  measure(): void {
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
    this.reach = this.#row.Range - 0.06 * side.other.level(15) * side.other.share(15);
    if (this.id !== DRAGON) this.reach += 0.1 * side.level(14) * side.share(14);
    this.range = round(this.reach * CELL * SCALE);
  }

  measureCritical(): void {
    const { side } = this;
    const more = this.single || this.id === DRAGON ? 1 : 1 + 0.1 * side.level(22) * side.share(22);
    this.critical = round(Number(rows.get(this.id)!.Critical) * more);
  }

  measureCritRate(): void {
    const { side } = this;
    let rate = Number(rows.get(this.id)!.CritRate);
    if (this.id !== DRAGON) rate += 0.05 * side.level(11) * side.share(11) + side.hardness(0, 0.08, 0.1);
    this.critRate = round(rate);
  }

  measureInterval(): void {
    const { side } = this;
    let seconds = this.#row.interval + 0.05 * side.other.level(16) * side.other.share(16);
    if (this.id !== DRAGON) seconds -= 0.08 * side.level(5) * side.share(5);
    this.interval = round(SECOND * seconds);
    this.fullInterval = this.interval;
  }

  /** The next shot may have been loaded before. */
  measureBase(): void {
    const { side } = this;
    this.base = this.#row.damage + 50 * Math.min(MOST_TIGER, this.tigers);
    if (this.id === DRAGON) this.base += 80 * Math.max(0, side.grid.count(DRAGON) - 1);
    else {
      const share = side.share(4);
      for (let level = 0; level < side.level(4); level++) this.base += Math.round((5 + level) * share);
      this.base += side.spirit;
    }
  }

  /* The step */

  step(): void {
    if (this.misfire > 0) this.misfire--;
    if (this.carried) return;
    if (this.loaded) this.#recoil(this.loaded);
    else if (!this.#sees(this.target)) this.target = this.#look();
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

  /** The first in the order of the monsters: the one nearest to the end of the road. */
  #look(): Monster | undefined {
    if (HELPERS.includes(this.id)) return undefined;
    for (const monster of this.side.monsters) if (this.#sees(monster)) return monster;
    return undefined;
  }

  #recoil(loaded: Loaded): void {
    if (loaded.time < 3 * loaded.pace) loaded.time++;
    else this.#release(loaded);
  }

  /** Whoever has lost his target keeps the shot; lightning finds another one. */
  #release({ target }: Loaded): boolean {
    this.loaded = undefined;
    const fires = this.id === 215 || (!target.die && target === this.target);
    if (fires) this.#fire(target);
    return fires;
  }

  #check(): void {
    if (this.#time < this.interval) return;
    this.#time = 0;
    const { target, cell } = this;
    if (!target || target.die) return;
    this.angle = round(90 + angleOf(cell.gridX * SCALE - target.x, cell.gridY * SCALE - target.y));
    if (this.loaded && this.#release(this.loaded) && this.id === 113 && this.#burst === 0) return;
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
    if (this.id === 215) this.#strike(x, y, target);
    else if (this.target) side.shots.bullet(this, x, y, this.target, this.#force(), effect);
    if (this.#burst > 0 && --this.#burst === 0) {
      this.interval = this.fullInterval;
      this.damage = this.base;
    }
    side.match.say.fired(cell);
  }

  #force(): number {
    return this.side.runs(12) && this.id !== DRAGON ? 2 * this.damage : this.damage;
  }

  /** Bolts for up to four monsters, the aimed one first. */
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

  /** What the cannon's skill makes of its next shot. */
  #effect(): ShotEffect | undefined {
    if (this.#rest > 0) return undefined;
    const { side, base, cell } = this;
    if (this.id === 113) {
      this.#rest = BURST_REST;
      this.#burst = 2;
      this.interval = BURST_INTERVAL;
      this.damage = 2 * base;
      return undefined;
    }
    // Dragons keep the strength that they had when they were put down.
    if (this.id === DRAGON) return undefined;
    this.damage = base;
    switch (this.id) {
      case 114:
        return { type: 'poison', damage: 0.5 * base, time: 599 };
      case 115:
        if (side.match.random() >= side.hardness(0.5, 0.55, 0.65)) return undefined;
        return { type: 'roundFire', range: this.range, x: cell.px, y: cell.py };
      case 116:
        return { type: 'fifth' };
      case 117:
        this.#streak = this.#last === this.target ? this.#streak + 1 : 0;
        this.#last = this.target;
        this.damage = base * power(1.4, this.#streak);
        return undefined;
      case 118:
        return { type: 'roundSlow' };
      case 214:
        return { type: 'slow', slow: 0.6, time: 180 };
      case 215:
        this.damage = 0.667 * base;
        return undefined;
      case 216:
        return side.match.random() < side.hardness(0.14, 0.18, 0.2) ? { type: 'roundLock' } : undefined;
      case 217:
        return { type: 'greatPoison', damage: 0.3 * base, time: 479 };
      case 218:
        return { type: 'bounce', left: 4 };
      case 213:
        return { type: 'round' };
      case 221:
        return side.match.random() <= 0.6 ? { type: 'roundPoison' } : undefined;
    }
    return undefined;
  }

  /** Every fifth hit of this cannon is a heavy one. */
  countHit(): boolean {
    if (this.id !== 116) return false;
    this.#hits = (this.#hits + 1) % 5;
    return this.#hits === 0;
  }

  /* What its player does with it */

  lift(): void {
    this.carried = true;
    this.angle = 0;
    this.loaded = undefined;
  }

  putBack(): void {
    if (this.carried) this.#time = 0;
    this.carried = false;
  }
}
