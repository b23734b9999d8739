import { type CannonKind, idOf, kindOf } from '../../core/kinds.ts';
import { CANNON, exclusiveKinds, matchKinds, supportKinds } from '../../data/matches.ts';
import { SKILL, TECH } from '../../data/matchSkills.ts';
import type { Cannon } from './cannon.ts';
import type { Cell } from './cell.ts';
import { PORTAL_FRAMES, SECOND } from './constants.ts';
import { distance } from './deterministicMath.ts';
import type { Entry } from './entry.ts';
import type { Reason } from './events.ts';
import type { Move, PlayerNumber } from './frame.ts';
import { Grid } from './grid.ts';
import type { Match } from './match.ts';
import { Monster, type MonsterData, monsterData } from './monster.ts';
import { Shots } from './shots.ts';
import { Skills } from './skills.ts';
import { Techs } from './techs.ts';

export const FULL_HP = 100;
const KILL = 10;
/** Steps for which there may be too many monsters before the side loses. */
const OVERFLOW = 3 * SECOND;
/** Steps between two checks for too many monsters, and between two payments for an empty field. */
const CHECKS = 30;
/** Silver for an empty field, paid every half second after the first ten seconds. */
const EMPTY = 20;
const EMPTY_FROM = 600;
const BOSS_STOCK = 50;
/** Steps between two bosses that appear in place of ordinary monsters. The first one takes twice as long. */
const BOSS_EVERY = 600;

/** A spawn portal with the monster that comes out of it. */
export interface Portal {
  time: number;
  data: MonsterData;
}

/** One player's part of a match: field, cannons, monsters, silver, technologies and skills. */
export class Side {
  readonly match: Match;
  readonly player: PlayerNumber;
  readonly entry: Entry;
  /** Difficulty of the computer, which also gives its cannons small bonuses. 0 for human players. */
  readonly hard: number;
  readonly grid: Grid;
  readonly shots = new Shots(this);
  readonly techs: Techs;
  readonly skills: Skills;
  readonly monsters: Monster[] = [];
  readonly portals: Portal[] = [];
  hp = FULL_HP;
  silver = 0;
  /** Monsters waiting to spawn. */
  stock = 0;
  monsterCount = 0;
  time = 0;
  /** Steps until the side loses because of too many monsters, or 0 if there aren't too many. */
  overflow = 0;
  #interval = SECOND;
  #bosses = 0;
  #emptyFor = 0;
  #serial = 0;
  /** Cannons bought and cannons replaced so far. They determine the next prices. */
  adds = 0;
  changes = 0;
  readonly #exclusives: readonly CannonKind[];
  exclusiveRate: number;
  /** Damage bonuses: 火枪 against ordinary monsters, 猎杀 against bosses, 聚灵 for each cannon. */
  gunBonus = 0;
  huntBonus = 0;
  spirit = 0;
  phoenixes = 0;

  constructor(match: Match, player: PlayerNumber, entry: Entry, hard: number) {
    this.match = match;
    this.player = player;
    this.entry = entry;
    this.hard = hard;
    this.techs = new Techs(this, entry);
    this.skills = new Skills(this, entry);
    this.grid = new Grid(this, entry.map.path);
    this.#exclusives = exclusiveKinds.filter((_, at) => entry.zs[at] > 0).map(kindOf);
    const levels = entry.zs.reduce((sum, level) => sum + Math.max(0, level - 1), 0);
    this.exclusiveRate = this.#exclusives.length > 0 ? 0.1 + 0.01 * levels + 0.005 * Math.min(hard, 20) : 0;
  }

  /** Places the first cannon. The constructor can't do this: it needs both sides. */
  begin(): void {
    this.grid.put(this.grid.list.find(({ free }) => free)!, kindOf(CANNON.dragon));
  }

  get other(): Side {
    return this.match.sides[this.player === 1 ? 1 : 0];
  }

  /* Technologies and skills */

  level(tech: number): number {
    return this.techs.level(tech);
  }

  share(tech: number): number {
    return this.techs.share(tech);
  }

  /** Returns the steps for which a skill still affects this side, or 0. */
  runs(skill: number): number {
    return this.skills.stepsLeft(skill);
  }

  /** Returns the total effect of a technology at `each` per level. A helper technology has only part of it. */
  strength(tech: number, each: number): number {
    return each * this.level(tech) * this.share(tech);
  }

  /** Rolls whether a technology triggers, at a chance of `each` per level. */
  strikes(tech: number, each: number): boolean {
    const chance = this.strength(tech, each);
    return chance > 0 && this.match.random() <= chance;
  }

  /** Returns one of three values, depending on the difficulty of the computer. */
  hardness(plain: number, hard: number, hardest: number): number {
    return this.hard > 12 ? hardest : this.hard > 8 ? hard : plain;
  }

  /* Simulation */

  step(): void {
    this.phoenixes = this.grid.count(CANNON.phoenix);
    this.shots.step();
    this.grid.step();
    for (let at = this.monsters.length - 1; at >= 0; at--) {
      if (!this.monsters[at].step()) this.monsters.splice(at, 1);
    }
    this.#openPortals();
    this.time++;
    this.#releaseStock();
    this.#sort();
    this.#checkOverflow();
    this.#payForEmptiness();
    this.skills.step();
  }

  #openPortals(): void {
    const { portals } = this;
    const halfway = 2 * Math.floor(PORTAL_FRAMES / 2) - 1;
    for (const portal of portals) {
      if (++portal.time !== halfway) continue;
      this.monsters.push(new Monster(this, portal.data, ++this.#serial));
      this.monsterCount++;
      this.#emptyFor = 0;
    }
    while (portals.length > 0 && portals[0].time >= 2 * PORTAL_FRAMES - 1) portals.shift();
  }

  /** Opens a portal for a monster. At regular intervals a boss takes the place of an ordinary monster. */
  spawn(boss: boolean): void {
    const due = !boss && this.match.time > BOSS_EVERY * (this.#bosses + 2);
    if (due) this.#bosses++;
    this.portals.push({ time: 0, data: monsterData(this, boss || due) });
  }

  #releaseStock(): void {
    if (this.time % this.#interval !== 0 || this.stock === 0 || this.runs(SKILL.throttle)) return;
    const boss = this.stock >= BOSS_STOCK;
    this.spawn(boss);
    this.addStock(boss ? -5 : -1);
  }

  addStock(more: number): void {
    this.stock = Math.max(0, this.stock + more);
    this.#interval = SECOND - 10 * Math.min(4, Math.floor(this.stock / 10));
  }

  /**
   * Sorts living monsters first, and those closest to the end of the road first. Uses insertion sort because the order
   * hardly changes between two steps.
   */
  #sort(): void {
    const { monsters } = this;
    for (let at = 1; at < monsters.length; at++) {
      const monster = monsters[at];
      let to = at;
      while (to > 0 && isBehind(monsters[to - 1], monster)) {
        monsters[to] = monsters[to - 1];
        to--;
      }
      monsters[to] = monster;
    }
  }

  #checkOverflow(): void {
    const { monsterMax } = this.match.record;
    if (this.overflow > 0 && --this.overflow === 0) this.lose('lastTime');
    if (this.time % CHECKS !== 0) return;
    if (this.monsterCount > monsterMax) this.overflow ||= OVERFLOW;
    else if (this.monsterCount < monsterMax) this.overflow = 0;
  }

  #payForEmptiness(): void {
    if (this.#emptyFor === 0 || this.time <= EMPTY_FROM || --this.#emptyFor > 0) return;
    const silver = this.cheapened(EMPTY);
    this.match.events.bonus(this, silver);
    this.earn(silver);
    if (this.monsterCount === 0) this.#emptyFor = CHECKS;
  }

  /* Monsters */

  living(): number {
    let count = 0;
    for (const { die } of this.monsters) if (!die) count++;
    return count;
  }

  /** Returns the living monsters that overlap or touch a circle, in sort order. */
  monstersNear(x: number, y: number, range: number): Monster[] {
    return this.monsters.filter((one) => !one.die && distance(one.x, one.y, x, y) <= range + one.volume);
  }

  monsterArrived(monster: Monster): void {
    const { x, y, damage } = monster;
    const { events } = this.match;
    events.hurt(this);
    if (!this.runs(SKILL.heal) && !this.runs(SKILL.guard)) this.hp = Math.max(0, this.hp - damage);
    if (this.runs(SKILL.guard)) {
      const silver = this.cheapened(2 * damage);
      this.earn(silver, false, x, y);
      events.guarded(this, silver);
    }
    if (this.hp === 0) this.lose('arrive');
    else this.monsterGone(monster, false);
  }

  /** Removes a monster from the count and, unless `unsent`, sends new monsters to the opponent. */
  monsterGone({ x, y }: Monster, unsent: boolean): void {
    this.monsterCount--;
    if (this.monsterCount === 0) this.#emptyFor ||= CHECKS;
    if (unsent) return;
    const { other } = this;
    if (this.strikes(TECH.mutation, 0.03)) {
      other.spawn(true);
      return;
    }
    const count = this.strikes(TECH.split, 0.05) ? 3 : 2;
    other.addStock(count);
    this.match.events.sent(this, x, y, count);
  }

  /* Silver */

  /** Reduces an amount of silver while the opponent's 压价 is active. */
  cheapened(silver: number): number {
    return this.runs(SKILL.pressPrices) ? Math.round(0.8 * silver) : silver;
  }

  /** Adds silver and its bonuses. The default is the amount for a kill. */
  earn(silver = KILL, boss = false, x = 0, y = 0): void {
    let amount = Math.round(this.cheapened(silver) * (1 + this.strength(TECH.greed, 0.1)));
    if (boss) amount += Math.round(this.strength(TECH.amends, 4));
    this.silver += amount;
    this.match.events.earned(this, amount, x, y);
  }

  pay(silver: number): void {
    this.silver = Math.max(0, this.silver - silver);
  }

  heal(): void {
    this.hp = FULL_HP;
  }

  /* Cannons */

  /** Price of the next cannon. The first two are free. */
  get addPrice(): number {
    return this.adds < 2 ? 0 : 30 * (this.adds - 1);
  }

  get changePrice(): number {
    return 5 + 5 * this.changes;
  }

  move({ index, pos = { x: 0, y: 0 } }: Move): void {
    const buys = index === 'add' || index === 'change';
    if (!buys) this.skills.use({ index, pos });
    const cell = buys && this.grid.at(pos.x, pos.y);
    if (cell && (index === 'add' ? this.#add(cell) : this.#change(cell))) this.match.events.bought(this, index, cell);
  }

  #add(cell: Cell): boolean {
    const price = this.addPrice;
    if (!cell.free || this.silver < price) return false;
    const exclusive = price > 0 && this.#exclusives.length > 0 && this.match.random() <= this.exclusiveRate;
    this.grid.put(cell, exclusive ? this.match.pick(this.#exclusives) : this.match.drawKind());
    this.grid.refreshDragons();
    this.adds++;
    this.pay(price);
    return true;
  }

  #change({ cannon }: Cell): boolean {
    const price = this.changePrice;
    if (!cannon || cannon.turtles > 0 || this.silver < price) return false;
    this.redraw(cannon);
    this.changes++;
    this.pay(price);
    return true;
  }

  /** Replaces a cannon by a random one of another kind. It keeps the bonus from tigers. */
  redraw({ cell, type, lv, tigers }: Cannon): void {
    // An exclusive replacement must differ in both type and level. A cannon with tigers can't become a turtle or a
    // tiger.
    const exclusives = this.#exclusives.filter(
      (kind) =>
        kind.type !== type && kind.lv !== lv && !(tigers > 0 && supportKinds.includes(idOf(kind.type, kind.lv))),
    );
    let kind: CannonKind;
    if (exclusives.length > 0 && this.match.random() <= this.exclusiveRate) kind = this.match.pick(exclusives);
    else {
      do kind = this.match.drawKind();
      while (kind.type === type && kind.lv === lv);
    }
    this.grid.put(cell, kind, { tigers });
    this.grid.refreshDragons();
  }

  lose(reason: Reason): void {
    this.match.end(this.player, reason);
  }
}

const isBehind = (a: Monster, b: Monster): boolean =>
  a.die === b.die ? Math.round((a.roadLong - b.roadLong) * 1e7) > 0 : a.die;

/**
 * Returns the kinds that can be drawn. Bans that leave fewer than two kinds are ignored, because a cannon must be able
 * to change into another kind.
 */
export function drawableKinds(banned: readonly number[]): CannonKind[] {
  const left = matchKinds.filter((_, at) => !banned.includes(at + 1));
  return (left.length > 1 ? left : matchKinds).map(kindOf);
}
