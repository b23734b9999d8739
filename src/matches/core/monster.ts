import { effectBits } from '../../data/marks.ts';
import { CANNON, matchSetup } from '../../data/matches.ts';
import { SKILL, TECH } from '../../data/matchSkills.ts';
import { CELL_SIZE } from './cell.ts';
import { ARRIVE_TIME, BOSS_WIDTH, DEATH_TIME, MONSTER_WIDTH, SCALE, SECOND } from './constants.ts';
import { angleOf, cosOf, distance, power, round, sinOf } from './deterministicMath.ts';
import { Effects } from './effects.ts';
import { HIT_COLOUR, type Hit } from './events.ts';
import type { Side } from './side.ts';

/** Properties of a monster, fixed when its portal opens. */
export interface MonsterData {
  hp: number;
  /** Cells per second. */
  speed: number;
  boss: boolean;
  look: string;
  damage: number;
}

/** Returns the factor for hit points after this many periods of 30 seconds. */
function hpFactor(periods: number): number {
  if (periods < 4) return power(1.2, periods);
  if (periods < 7) return 1.728 * power(1.3, periods - 3);
  if (periods < 9) return 3.8 * power(1.4, periods - 6);
  return 7.44 * power(2, periods - 8);
}

const PERIOD = 30 * SECOND;

/** Returns the properties of a monster that spawns now. The opponent's technologies make it tougher and faster. */
export function monsterData(side: Side, boss: boolean): MonsterData {
  const periods = Math.floor(side.match.time / PERIOD);
  const { other } = side;
  const { hp, speed, damage } = { ...matchSetup.monsterData, ...side.match.record.monsterData };
  return {
    hp:
      hp *
      hpFactor(periods) *
      (boss ? 5 : 1) *
      power(1 + 0.1 * other.techShare(TECH.toughen), other.techLevel(TECH.toughen)),
    speed: speed + other.techEffect(TECH.whip, 0.06),
    boss,
    look: boss ? `boss${Math.min(Math.floor(periods / 2), 2)}` : `${Math.min(periods, 6)}0`,
    damage: damage + 5 * periods,
  };
}

/** Steps between two remembered positions, and how many of them are kept: five seconds in total, for 梦回. */
const TRAIL_INTERVAL = 6;
const TRAIL_LENGTH = 50;

/** Steps for which the health bar stays visible after a hit. */
const HP_BAR_TIME = 180;

export class Monster {
  readonly side: Side;
  readonly serial: number;
  readonly isBoss: boolean;
  readonly look: string;
  readonly damage: number;
  readonly fullHp: number;
  hp: number;
  /** Absorbs damage before the hit points do. The hit that breaks it doesn't carry over. */
  shield: number;
  readonly fullShield: number;
  /** Field units per step, without slows. */
  readonly fullSpeed: number;
  speed: number;
  /** Half its width. Range checks add it to the radius. */
  readonly volume: number;
  x: number;
  y: number;
  facing: 1 | -1 = 1;
  /** Index of the next waypoint, and remaining length of the road. */
  nextWaypoint = 1;
  roadLong: number;
  die = false;
  /** Whether it has reached the end of the road. */
  win = false;
  /** Steps since it appeared or, once it has died or arrived, since then. */
  time = 0;
  /** Steps until the health bar is hidden. */
  hpTime = 0;
  readonly effects = new Effects(this);
  /** Recent positions with the next waypoint, oldest first. */
  readonly #trail: [x: number, y: number, next: number][] = [];

  constructor(side: Side, { hp, speed, boss, look, damage }: MonsterData, serial: number) {
    this.side = side;
    this.serial = serial;
    this.isBoss = boss;
    this.look = look;
    this.damage = damage;
    this.fullHp = hp;
    this.hp = hp;
    this.fullSpeed = round((speed * CELL_SIZE) / SECOND);
    this.speed = this.fullSpeed;
    this.volume = round(((boss ? BOSS_WIDTH : MONSTER_WIDTH) * SCALE) / 2);
    // Each of the opponent's turtles adds a shield of 10% of the hit points.
    this.fullShield = Math.floor(hp * 0.1 * side.other.grid.count(CANNON.turtle));
    this.shield = this.fullShield;
    const { waypoints, roadLength } = side.grid;
    this.x = waypoints[0].x;
    this.y = waypoints[0].y;
    this.roadLong = roadLength;
  }

  /* State for the display */

  /** `MonsterView` needs this field. Matches have no target selection. */
  readonly focused = false;

  get hpPer(): number {
    return this.hp / this.fullHp;
  }

  get marks(): number {
    let bits = 0;
    for (const { type } of this.effects.list) bits |= effectBits[type];
    return bits;
  }

  /** Simulates one step. Returns false when the monster can be removed. */
  step(): boolean {
    this.time++;
    if (this.die) return this.time < (this.win ? ARRIVE_TIME : DEATH_TIME);
    if (this.hpTime > 0) this.hpTime--;
    this.effects.step();
    if (!this.die) this.#move();
    if (!this.die && this.time % TRAIL_INTERVAL === 0) {
      if (this.#trail.length === TRAIL_LENGTH) this.#trail.shift();
      this.#trail.push([this.x, this.y, this.nextWaypoint]);
    }
    return true;
  }

  #move(): void {
    const { side } = this;
    if (this.effects.stunned) return;
    let stepLength = round(this.speed);
    const slowed = side.techEffect(TECH.slowness, this.isBoss ? 0.05 : 0.03);
    if (slowed > 0) stepLength = round(stepLength * (1 - slowed));
    if (side.isAffectedBy(SKILL.incite)) stepLength = round(stepLength + (0.4 * CELL_SIZE) / SECOND);
    const goal = side.grid.waypoints[this.nextWaypoint];
    const angle = angleOf(goal.x - this.x, goal.y - this.y);
    const dx = cosOf(angle) * stepLength;
    if (Math.abs(dx) >= 0.1) this.facing = dx > 0 ? 1 : -1;
    this.x = round(this.x + dx);
    this.y = round(this.y + sinOf(angle) * stepLength);
    this.roadLong -= stepLength;
    if (distance(this.x, this.y, goal.x, goal.y) > stepLength) return;
    this.x = goal.x;
    this.y = goal.y;
    this.nextWaypoint++;
    if (this.nextWaypoint === side.grid.waypoints.length) this.#arrive();
  }

  #arrive(): void {
    this.#removeFromField();
    this.win = true;
    this.side.monsterArrived(this);
  }

  #removeFromField(): void {
    this.die = true;
    this.time = 0;
    this.effects.clear();
    this.side.shots.dropTarget(this);
  }

  /** Kills the monster without a hit and without silver. `sendsNone`: the opponent gets no new monsters for it. */
  kill(sendsNone = false): void {
    if (this.die) return;
    this.#removeFromField();
    this.hp = 0;
    this.side.match.events.monsterDied(this);
    this.side.monsterGone(this, sendsNone);
  }

  hit(hit: Hit): void {
    if (this.die) return;
    const { side } = this;
    const { source } = hit;
    const cannon = source?.cannon;
    let damage = side.isAffectedBy(SKILL.spines) ? hit.damage * 0.5 : hit.damage;
    if (cannon?.hitsOneTarget) {
      if (cannon.id !== CANNON.dragon) {
        const isDeadly = side.techTriggers(TECH.deadly, 0.01);
        if (side.techTriggers(TECH.heavyBlow, 0.02)) this.effects.add({ type: 'stun', time: SECOND });
        if (side.techTriggers(TECH.blast, 0.06)) this.#explode(cannon.damage);
        if (isDeadly) {
          this.hitDeadly(hit);
          return;
        }
        if (!this.isBoss) damage *= round(1 + side.gunBonus);
      }
    } else if (source && this.isBoss) damage *= round(1 + side.huntBonus);
    side.match.events.monsterHit(this, { ...hit, damage });
    this.hpTime = HP_BAR_TIME;
    if (this.shield > 0) {
      this.shield = round(this.shield - damage);
      if (this.shield < 1) this.shield = 0;
      return;
    }
    this.hp = round(this.hp - damage);
    if (this.hp < 1) this.#defeat();
  }

  /** Kills the monster with a hit, regardless of its hit points and shield. */
  hitDeadly(hit: Omit<Hit, 'damage'>): void {
    this.side.match.events.monsterHit(this, { ...hit, damage: this.hp, colour: HIT_COLOUR.deadly });
    this.hpTime = HP_BAR_TIME;
    this.#defeat();
  }

  #defeat(): void {
    this.side.earn(undefined, this.isBoss, this.x, this.y);
    this.kill();
  }

  /** Damages and burns all other monsters within one cell. */
  #explode(damage: number): void {
    const { side } = this;
    // 坠铭 reduces all area damage, here even that of the player who owns it.
    const softened = damage * (1 - side.techEffect(TECH.softening, 0.07));
    for (const other of side.monstersNear(this.x, this.y, CELL_SIZE)) {
      if (other === this) continue;
      other.hit({ damage: softened, kind: 'explosion', colour: HIT_COLOUR.fire });
      other.effects.add({ type: 'fire', time: 40 });
    }
  }

  halveHp(): void {
    this.hp = Math.max(1, round(this.hp / 2));
    this.hpTime = HP_BAR_TIME;
  }

  /**
   * Moves the monster back to where it was five seconds ago. `roadLong` and so its place in the sort order don't
   * change.
   */
  rewind(): void {
    const before = this.#trail[0];
    if (!before) return;
    [this.x, this.y, this.nextWaypoint] = before;
    this.#trail.length = 0;
  }
}
