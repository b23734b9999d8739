import { type CannonKind, cannonId, kindOf } from '../../core/cannonKinds.ts';
import { CANNON, exclusiveKinds, matchKinds, supportKinds } from '../../data/matches.ts';
import { SKILL, TECH } from '../../data/matchSkills.ts';
import type { Cannon } from './cannon.ts';
import type { Cell } from './cell.ts';
import { PORTAL_FRAMES, SECOND } from './constants.ts';
import { distance } from './deterministicMath.ts';
import type { Entry } from './entry.ts';
import type { Reason } from './events.ts';
import type { PlayerNumber, SkillUse } from './frame.ts';
import { Grid } from './grid.ts';
import type { Match } from './match.ts';
import { Monster, type MonsterData, monsterData } from './monster.ts';
import { Shots } from './shots.ts';
import { Skills } from './skills.ts';
import { Techs } from './techs.ts';

export const FULL_HP = 100;
/** Silver for a kill. */
const KILL_SILVER = 10;
/** Steps for which there may be too many monsters before the side loses. */
const OVERFLOW_TIME = 3 * SECOND;
/** Steps between two checks for too many monsters, and between two payments for an empty field. */
const CHECK_INTERVAL = 30;
/** Silver for an empty field, paid every half second after the first ten seconds. */
const EMPTY_FIELD_SILVER = 20;
const EMPTY_FIELD_FROM = 600;
/** Stock from which five waiting monsters are replaced by one boss. */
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
  overflowTimer = 0;
  /** Steps between two monsters from the stock. */
  #spawnInterval = SECOND;
  #bossCount = 0;
  /** Steps until the next payment for an empty field, or 0 if there are monsters. */
  #emptyFieldTimer = 0;
  #lastSerial = 0;
  /** Cannons bought and cannons replaced so far. They determine the next prices. */
  cannonsBought = 0;
  cannonsReplaced = 0;
  readonly #exclusives: readonly CannonKind[];
  /** Chance that a bought cannon is an exclusive one. */
  exclusiveRate: number;
  /** Damage bonuses: 火枪 against ordinary monsters, 猎杀 against bosses, 聚灵 for each cannon. */
  gunBonus = 0;
  huntBonus = 0;
  spiritBonus = 0;
  phoenixCount = 0;

  constructor(match: Match, player: PlayerNumber, entry: Entry, hard: number) {
    this.match = match;
    this.player = player;
    this.entry = entry;
    this.hard = hard;
    this.techs = new Techs(this, entry);
    this.skills = new Skills(this, entry);
    this.grid = new Grid(this, entry.map.path);
    this.#exclusives = exclusiveKinds.filter((_, index) => entry.zs[index] > 0).map(kindOf);
    const levels = entry.zs.reduce((sum, exclusiveLevel) => sum + Math.max(0, exclusiveLevel - 1), 0);
    this.exclusiveRate = this.#exclusives.length > 0 ? 0.1 + 0.01 * levels + 0.005 * Math.min(hard, 20) : 0;
  }

  /** Places the first cannon. The constructor can't do this: it needs both sides. */
  placeFirstCannon(): void {
    this.grid.placeCannon(this.grid.cells.find(({ free }) => free)!, kindOf(CANNON.dragon));
  }

  get other(): Side {
    return this.match.sides[this.player === 1 ? 1 : 0];
  }

  /* Technologies and skills */

  techLevel(tech: number): number {
    return this.techs.level(tech);
  }

  techShare(tech: number): number {
    return this.techs.share(tech);
  }

  /** Returns whether a lasting skill currently affects this side, no matter which side used it. */
  isAffectedBy(skill: number): boolean {
    return this.skills.stepsLeft(skill) > 0;
  }

  /** Returns the total effect of a technology at `perLevel` for each level. A helper technology has only part of it. */
  techEffect(tech: number, perLevel: number): number {
    return perLevel * this.techLevel(tech) * this.techShare(tech);
  }

  /** Rolls whether a technology triggers, at a chance of `perLevel` for each level. */
  techTriggers(tech: number, perLevel: number): boolean {
    const chance = this.techEffect(tech, perLevel);
    return chance > 0 && this.match.random() <= chance;
  }

  /** Returns one of three values, depending on the difficulty of the computer. */
  byDifficulty(plain: number, hard: number, hardest: number): number {
    return this.hard > 12 ? hardest : this.hard > 8 ? hard : plain;
  }

  /* Simulation */

  step(): void {
    this.phoenixCount = this.grid.count(CANNON.phoenix);
    this.shots.step();
    this.grid.step();
    for (let index = this.monsters.length - 1; index >= 0; index--) {
      if (!this.monsters[index].step()) this.monsters.splice(index, 1);
    }
    this.#openPortals();
    this.time++;
    this.#releaseStock();
    this.#sortMonsters();
    this.#checkOverflow();
    this.#payForEmptyField();
    this.skills.step();
  }

  #openPortals(): void {
    const { portals } = this;
    const halfway = 2 * Math.floor(PORTAL_FRAMES / 2) - 1;
    for (const portal of portals) {
      if (++portal.time !== halfway) continue;
      this.monsters.push(new Monster(this, portal.data, ++this.#lastSerial));
      this.monsterCount++;
      this.#emptyFieldTimer = 0;
    }
    while (portals.length > 0 && portals[0].time >= 2 * PORTAL_FRAMES - 1) portals.shift();
  }

  /** Opens a portal for a monster. At regular intervals a boss takes the place of an ordinary monster. */
  spawn(boss: boolean): void {
    const due = !boss && this.match.time > BOSS_EVERY * (this.#bossCount + 2);
    if (due) this.#bossCount++;
    this.portals.push({ time: 0, data: monsterData(this, boss || due) });
  }

  #releaseStock(): void {
    if (this.time % this.#spawnInterval !== 0 || this.stock === 0 || this.isAffectedBy(SKILL.throttle)) return;
    const boss = this.stock >= BOSS_STOCK;
    this.spawn(boss);
    this.addStock(boss ? -5 : -1);
  }

  addStock(more: number): void {
    this.stock = Math.max(0, this.stock + more);
    this.#spawnInterval = SECOND - 10 * Math.min(4, Math.floor(this.stock / 10));
  }

  /**
   * Sorts living monsters first, and those closest to the end of the road first. Uses insertion sort because the order
   * hardly changes between two steps.
   */
  #sortMonsters(): void {
    const { monsters } = this;
    for (let index = 1; index < monsters.length; index++) {
      const monster = monsters[index];
      let to = index;
      while (to > 0 && isBehind(monsters[to - 1], monster)) {
        monsters[to] = monsters[to - 1];
        to--;
      }
      monsters[to] = monster;
    }
  }

  #checkOverflow(): void {
    const { monsterMax } = this.match.record;
    if (this.overflowTimer > 0 && --this.overflowTimer === 0) this.lose('lastTime');
    if (this.time % CHECK_INTERVAL !== 0) return;
    if (this.monsterCount > monsterMax) this.overflowTimer ||= OVERFLOW_TIME;
    else if (this.monsterCount < monsterMax) this.overflowTimer = 0;
  }

  #payForEmptyField(): void {
    if (this.#emptyFieldTimer === 0 || this.time <= EMPTY_FIELD_FROM || --this.#emptyFieldTimer > 0) return;
    const silver = this.reducedByPriceCut(EMPTY_FIELD_SILVER);
    this.match.events.emptyFieldPaid(this, silver);
    this.earn(silver);
    if (this.monsterCount === 0) this.#emptyFieldTimer = CHECK_INTERVAL;
  }

  /* Monsters */

  countLiving(): number {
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
    events.palaceHit(this);
    if (!this.isAffectedBy(SKILL.heal) && !this.isAffectedBy(SKILL.guard)) this.hp = Math.max(0, this.hp - damage);
    if (this.isAffectedBy(SKILL.guard)) {
      const silver = this.reducedByPriceCut(2 * damage);
      this.earn(silver, false, x, y);
      events.guardPaid(this, silver);
    }
    if (this.hp === 0) this.lose('arrive');
    else this.monsterGone(monster, false);
  }

  /** Removes a monster from the count and, unless `sendsNone` is set, sends new monsters to the opponent. */
  monsterGone({ x, y }: Monster, sendsNone: boolean): void {
    this.monsterCount--;
    if (this.monsterCount === 0) this.#emptyFieldTimer ||= CHECK_INTERVAL;
    if (sendsNone) return;
    const { other } = this;
    if (this.techTriggers(TECH.mutation, 0.03)) {
      other.spawn(true);
      return;
    }
    const count = this.techTriggers(TECH.split, 0.05) ? 3 : 2;
    other.addStock(count);
    this.match.events.monstersSent(this, x, y, count);
  }

  /* Silver */

  /** Reduces an amount of silver while the opponent's 压价 is active. */
  reducedByPriceCut(silver: number): number {
    return this.isAffectedBy(SKILL.pressPrices) ? Math.round(0.8 * silver) : silver;
  }

  /** Adds silver and its bonuses. The default is the amount for a kill. */
  earn(silver = KILL_SILVER, boss = false, x = 0, y = 0): void {
    let amount = Math.round(this.reducedByPriceCut(silver) * (1 + this.techEffect(TECH.greed, 0.1)));
    if (boss) amount += Math.round(this.techEffect(TECH.amends, 4));
    this.silver += amount;
    this.match.events.silverEarned(this, amount, x, y);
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
    return this.cannonsBought < 2 ? 0 : 30 * (this.cannonsBought - 1);
  }

  get changePrice(): number {
    return 5 + 5 * this.cannonsReplaced;
  }

  /** Handles the input `skillUse`, which also buys and replaces cannons. */
  useSkillOrBuy({ index, pos = { x: 0, y: 0 } }: SkillUse): void {
    if (index !== 'add' && index !== 'change') {
      this.skills.use({ index, pos });
      return;
    }
    const cell = this.grid.cellAt(pos.x, pos.y);
    const isDone = cell && (index === 'add' ? this.#add(cell) : this.#change(cell));
    if (isDone) this.match.events.cannonBought(this, index, cell);
  }

  #add(cell: Cell): boolean {
    const price = this.addPrice;
    if (!cell.free || this.silver < price) return false;
    const exclusive = price > 0 && this.#exclusives.length > 0 && this.match.random() <= this.exclusiveRate;
    this.grid.placeCannon(cell, exclusive ? this.match.pick(this.#exclusives) : this.match.drawKind());
    this.grid.refreshDragons();
    this.cannonsBought++;
    this.pay(price);
    return true;
  }

  #change({ cannon }: Cell): boolean {
    const price = this.changePrice;
    if (!cannon || cannon.turtles > 0 || this.silver < price) return false;
    this.replaceCannon(cannon);
    this.cannonsReplaced++;
    this.pay(price);
    return true;
  }

  /** Replaces a cannon by a random one of another kind. It keeps the bonus from tigers. */
  replaceCannon({ cell, type, lv, tigers }: Cannon): void {
    // An exclusive replacement must differ in both type and level. A cannon with tigers can't become a turtle or a
    // tiger.
    const exclusives = this.#exclusives.filter(
      (kind) =>
        kind.type !== type && kind.lv !== lv && !(tigers > 0 && supportKinds.includes(cannonId(kind.type, kind.lv))),
    );
    let kind: CannonKind;
    if (exclusives.length > 0 && this.match.random() <= this.exclusiveRate) kind = this.match.pick(exclusives);
    else {
      do kind = this.match.drawKind();
      while (kind.type === type && kind.lv === lv);
    }
    this.grid.placeCannon(cell, kind, { tigers });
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
  const left = matchKinds.filter((_, index) => !banned.includes(index + 1));
  return (left.length > 1 ? left : matchKinds).map(kindOf);
}
