import { CANNON, cannonsOf } from '../../data/matches.ts';
import { matchSkills, SKILL, TECH } from '../../data/matchSkills.ts';
import { type Cannon, MOST_TIGERS } from './cannon.ts';
import { type Cell, placeOf } from './cell.ts';
import { SCALE } from './constants.ts';
import { distance, round } from './deterministicMath.ts';
import type { Input, Point, Spot } from './frame.ts';
import { FULL_HP, type Side } from './side.ts';
import { CLEANSED, MISFIRE_REACH, reachOf } from './skills.ts';

/**
 * The computer opponent. It uses the same inputs as a player. Its decisions may be random: replays only need the
 * resulting inputs, which are stored in the frames.
 */

/** Steps before the first action, between two decisions, and between two rearrangements of cannons. */
const FIRST = 180;
const THINKS = 6;
const MOVE_REST = 300;

/**
 * Cannons that get a tiger first, and those that come second. With the technology 炸裂 (`blast`), single-target cannons
 * are worth more.
 */
const FED_FIRST = cannonsOf('fire', 'splash', 'phoenix');
const FED = {
  blast: cannonsOf('burst', 'poison', 'stun', 'bossKiller', 'dragon', 'slow', 'stunAll'),
  plain: cannonsOf('dragon', 'lightning', 'greatPoison', 'bounce'),
};
/** Weak cannons that give up a good cell to a better one, and cannons worth replacing by a random one. */
const JUNK = {
  blast: cannonsOf('lightning', 'bounce', 'turtle', 'tiger'),
  plain: cannonsOf('burst', 'poison', 'stun', 'bossKiller', 'slowAll', 'slow', 'greatPoison', 'turtle', 'tiger'),
};
const REDRAWN = {
  blast: cannonsOf('fire', 'slowAll', 'lightning', 'bounce'),
  plain: cannonsOf('slow', 'poison', 'stun', 'slowAll', 'greatPoison'),
};
/** With 炸裂, nothing is replaced before step `KEPT_UNTIL` as long as the first candidate is one of these. */
const KEPT = cannonsOf('fire', 'lightning', 'bounce');
const KEPT_UNTIL = 9000;
const FREE_IS_JUNK = 3600;
const WIDE = cannonsOf('splash', 'fire', 'phoenix', 'stunAll', 'bounce');

/** Technologies in the order in which a strong computer upgrades them. */
const BEST_TECHS: readonly number[] = [TECH.greed, TECH.whip, TECH.gunpowder, TECH.blast, TECH.haste, TECH.toughen];

/** Conditions for using a skill. Skills without a condition are always used. */
const WHEN: Readonly<Record<number, (side: Side) => boolean>> = {
  [SKILL.shareWealth]: (side) => side.other.silver - side.silver >= 100,
  [SKILL.windfall]: (side) => side.silver > 60,
  [SKILL.snap]: (side) => side.living() > 60,
  [SKILL.guard]: (side) => side.monsters.some(({ die, next }) => !die && next >= side.grid.points.length - 2),
  [SKILL.heal]: (side) => side.hp <= 0.95 * FULL_HP,
  [SKILL.recruit]: (side) => side.other.living() >= 15,
  [SKILL.cleanse]: (side) => CLEANSED.some((skill) => side.runs(skill) > 0),
  [SKILL.dragonMight]: (side) => side.living() >= 40,
  [SKILL.poisonLore]: (side) => side.living() >= 40,
  [SKILL.dreamBack]: (side) => side.living() >= 40,
  [SKILL.trap]: () => false,
  [SKILL.alliance]: () => false,
  [SKILL.tamper]: () => false,
};

/** A drag of a cannon to another cell, as a list of touch positions. */
interface Plan {
  points: Spot[];
  at: number;
}

type Action =
  | { kind: 'move'; plan: Plan }
  | { kind: 'add' }
  | { kind: 'change' }
  | { kind: 'skill'; ids: readonly number[] }
  | { kind: 'tech'; ids: readonly number[] };

export class Computer {
  readonly #side: Side;
  readonly #random: () => number;
  readonly #put: (input: Input) => void;
  readonly #style: 'blast' | 'plain';
  #plan: Plan | undefined;
  #opened = false;
  /** Steps until the next decision, and until the next rearrangement of cannons. */
  #rest = 0;
  #moveRest = 0;

  constructor(side: Side, random: () => number, put: (input: Input) => void) {
    this.#side = side;
    this.#random = random;
    this.#put = put;
    this.#style = side.techs.owns(TECH.blast) ? 'blast' : 'plain';
  }

  /** Called after each frame. */
  step(): void {
    const side = this.#side;
    if (side.time < FIRST) return;
    if (this.#rest > 0) this.#rest--;
    if (this.#moveRest > 0) this.#moveRest--;
    if (this.#plan) this.#goOn(this.#plan);
    // Wait while clouds hide the field, as a player would.
    else if (side.runs(SKILL.clouds)) return;
    else if (!this.#opened) this.#open();
    else if (side.time % THINKS === 0 && this.#rest === 0) this.#decide();
  }

  #pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.#random() * list.length)];
  }

  /** Pauses for a random number of steps, fewer at a higher difficulty. */
  #pause(base: number, spread: number): void {
    const { hard } = this.#side;
    const pace = hard >= 10 ? 0.5 : hard >= 5 ? 0.7 : hard >= 2 ? 1 : hard === 1 ? 1.5 : 2;
    this.#rest = Math.round(pace * (base + Math.floor(this.#random() * spread)));
  }

  /* Moving cannons */

  /** Returns a random position near the centre of a cell, like a real finger. */
  #near({ x, y }: Cell): Spot {
    const off = () => 40 * this.#random() - 20;
    return [round((placeOf(x) + off()) * SCALE), round((off() - placeOf(y)) * SCALE)];
  }

  #way(from: Cell, to: Cell): Plan {
    const start = this.#near(from);
    const goal = this.#near(to);
    const steps = Math.floor(8 * this.#random() + 10);
    const between = (at: number): Spot => [
      round(start[0] + ((goal[0] - start[0]) * at) / steps),
      round(start[1] + ((goal[1] - start[1]) * at) / steps),
    ];
    return { at: 0, points: [start, ...Array.from({ length: steps + 1 }, (_, at) => between(at))] };
  }

  #goOn(plan: Plan): void {
    const spot = plan.points[plan.at];
    const first = plan.at === 0;
    const last = plan.at === plan.points.length - 1;
    if (this.#random() >= (first || last ? 0.3 : 0.9)) return;
    this.#put([first ? 'touchS' : last ? 'touchE' : 'touchM', spot]);
    plan.at++;
    if (!last) return;
    this.#plan = undefined;
    this.#pause(60, 120);
    this.#moveRest = MOVE_REST;
  }

  /** Moves the first cannon next to the road. */
  #open(): void {
    this.#opened = true;
    const { grid } = this.#side;
    const cells = grid.besideRoad(1).slice(0, 4);
    const [cannon] = grid.cannons();
    if (cannon && cells.length > 0) this.#plan = this.#way(cannon.cell, this.#pick(cells));
  }

  /** Plans to merge two turtles of the same level. */
  #merging(): Plan | undefined {
    const turtles = [...this.#side.grid.cannons()].filter(({ id }) => id === CANNON.turtle);
    for (const [at, one] of turtles.entries()) {
      const other = turtles.slice(at + 1).find((it) => it.turtles === one.turtles);
      if (other) return this.#way(one.cell, other.cell);
    }
    return undefined;
  }

  /** Plans to merge a tiger into the best cannon near the road. */
  #feeding(): Plan | undefined {
    const { grid } = this.#side;
    const cannons = [...grid.cannons()];
    const tiger = cannons.findLast(({ id }) => id === CANNON.tiger);
    if (!tiger) return undefined;
    const rank = ({ id }: Cannon) => (FED_FIRST.includes(id) ? 1 : FED[this.#style].includes(id) ? 2 : 3);
    const [best] = cannons
      .filter((cannon) => cannon.tigers < MOST_TIGERS && rank(cannon) < 3)
      .sort((a, b) => rank(a) - rank(b) || grid.roadNear(b.cell) - grid.roadNear(a.cell));
    return best && this.#way(tiger.cell, best.cell);
  }

  /** Plans to move a good cannon closer to the road, in place of a weak one. */
  #rearranging(): Plan | undefined {
    const { grid, time } = this.#side;
    const isJunk = ({ cannon }: Cell) => (cannon ? JUNK[this.#style].includes(cannon.id) : time > FREE_IS_JUNK);
    const cells = grid.list
      .filter(({ ground }) => ground === 'free')
      .map((cell) => ({ cell, near: grid.roadNear(cell), junk: isJunk(cell) }))
      .sort((a, b) => b.near - a.near);
    const place = cells.find(({ junk }) => junk);
    if (!place) return undefined;
    const better = cells.findLast(
      ({ cell: { cannon }, near, junk }) => cannon && !junk && cannon.id !== place.cell.cannon?.id && near < place.near,
    );
    return better && this.#way(better.cell, place.cell);
  }

  /* Decisions */

  #actions(): Action[] {
    const side = this.#side;
    const { techs, skills } = side;
    const actions: Action[] = [];
    const plans = [this.#merging(), this.#feeding()];
    for (const plan of plans) if (plan) actions.push({ kind: 'move', plan });
    if (side.silver >= side.addPrice) actions.push({ kind: 'add' });
    const ready = skills.slots.filter((id) => skills.cooldown(id) === 0);
    if (!side.runs(SKILL.silence) && ready.length > 0) actions.push({ kind: 'skill', ids: ready });
    const risers = techs.slots.filter((id) => id > 0 && techs.canRise(id));
    if (risers.length > 0 && this.#random() < 0.1) actions.push({ kind: 'tech', ids: risers });
    if (side.silver >= side.changePrice) actions.push({ kind: 'change' });
    const plan = plans.some(Boolean) || this.#moveRest > 0 ? undefined : this.#rearranging();
    if (plan) actions.push({ kind: 'move', plan });
    return actions;
  }

  /** Chooses moves and new cannons first, then technologies, more often at a higher difficulty. */
  #choose(actions: readonly Action[]): Action {
    const last = actions[actions.length - 1];
    if (last.kind === 'move') return last;
    const { grid, hard } = this.#side;
    for (const action of actions) {
      if (action.kind === 'add' && grid.list.some(({ free }) => free)) return action;
      if (action.kind !== 'tech') continue;
      if (this.#random() < Math.min(0.03 * hard, 0.45)) return action;
      break;
    }
    return this.#pick(actions);
  }

  #decide(): void {
    const actions = this.#actions();
    if (actions.length === 0) return;
    const action = this.#choose(actions);
    if (action.kind === 'move') this.#plan = action.plan;
    else if (action.kind === 'add') this.#add();
    else if (action.kind === 'change') this.#change();
    else if (action.kind === 'skill') this.#use(this.#pick(action.ids));
    else this.#raise(action.ids);
  }

  #spend(index: 'add' | 'change' | number, { x, y }: Point): void {
    this.#put(['skillUse', { index, pos: { x: round(x), y: round(y) } }]);
    this.#pause(60, 90);
  }

  #add(): void {
    const { grid } = this.#side;
    const cell = grid.besideRoad(1)[0] ?? grid.besideRoad(2)[0] ?? grid.list.find(({ free }) => free);
    if (cell) this.#spend('add', { x: cell.px, y: cell.py });
  }

  #change(): void {
    const { grid, time } = this.#side;
    const cannons = [...grid.cannons()];
    if (cannons.length <= 4 || this.#random() >= 0.009 * cannons.length) return;
    const found = cannons.find(({ id }) => REDRAWN[this.#style].includes(id));
    if (!found || (this.#style === 'blast' && time < KEPT_UNTIL && KEPT.includes(found.id))) return;
    this.#spend('change', { x: found.cell.px, y: found.cell.py });
  }

  #use(id: number): void {
    const side = this.#side;
    if (WHEN[id] && !WHEN[id](side)) return;
    if (!matchSkills[id].range) {
      this.#put(['skillUse', { index: id }]);
      this.#pause(60, 30);
      return;
    }
    const spot = id === SKILL.misfire ? this.#amongCannons(side.other) : this.#amongMonsters(id);
    if (spot) this.#spend(id, spot);
  }

  /** Returns the position that hits the most cannons of the opponent. */
  #amongCannons(target: Side): Point | undefined {
    const cells = [...target.grid.cannons()].map(({ cell }) => cell);
    const crowd = (cell: Cell) =>
      cells.filter((one) => distance(one.gridX, one.gridY, cell.gridX, cell.gridY) < MISFIRE_REACH).length;
    const best = mostOf(cells, crowd);
    return best && { x: best.px, y: best.py };
  }

  /** Returns the position of the largest crowd. A crowd of more than 8 that isn't at the very front is good enough. */
  #amongMonsters(id: number): Point | undefined {
    const side = this.#side;
    const living = side.monsters.filter(({ die }) => !die);
    const reach = reachOf(id);
    const crowds = living.map(({ x, y }) => side.monstersNear(x, y, reach).length);
    let best = -1;
    for (const [at, crowd] of crowds.entries()) {
      if (best >= 0 && crowd <= crowds[best]) continue;
      best = at;
      if (id !== SKILL.gatherSpirit && at > 3 && at < 20 && crowd > 8) break;
    }
    return living[best];
  }

  #raise(ids: readonly number[]): void {
    const side = this.#side;
    let id = this.#pick(ids);
    if (side.hard > 3) {
      const wanted = BEST_TECHS.find((one) => ids.includes(one) && (one !== TECH.greed || side.level(TECH.greed) < 3));
      id = wanted ?? id;
    }
    if (id === TECH.venom && side.phoenixes === 0) return;
    if (id === TECH.softening && !this.#softeningHelps()) return;
    this.#put(['bdLvUp', id]);
    this.#pause(20, 20);
  }

  /** Returns whether the opponent deals enough area damage for 坠铭 to be useful. */
  #softeningHelps(): boolean {
    const { other } = this.#side;
    const cannons = [...other.grid.cannons()];
    const wide = cannons.filter(({ id }) => WIDE.includes(id)).length;
    return other.techs.owns(TECH.blast) || cannons.length >= 5 || 2 * wide >= cannons.length;
  }
}

function mostOf<T>(list: readonly T[], count: (it: T) => number): T | undefined {
  let best: T | undefined;
  let most = 0;
  for (const it of list) {
    const here = count(it);
    if (here <= most) continue;
    most = here;
    best = it;
  }
  return best;
}
