import { CANNON, cannonsOf } from '../../data/matches.ts';
import { matchSkills, SKILL, TECH } from '../../data/matchSkills.ts';
import { type Cannon, MAX_TIGERS } from './cannon.ts';
import { type Cell, centreOf } from './cell.ts';
import { SCALE } from './constants.ts';
import { distance, round } from './deterministicMath.ts';
import type { Input, Point, Spot } from './frame.ts';
import { FULL_HP, type Side } from './side.ts';
import { CLEANSED_SKILLS, MISFIRE_RADIUS, radiusOf } from './skills.ts';

/**
 * The computer opponent. It uses the same inputs as a player. Its decisions may be random: replays only need the
 * resulting inputs, which are stored in the frames.
 */

/** Steps before the first action, between two decisions, and between two rearrangements of cannons. */
const FIRST_ACTION = 180;
const DECISION_INTERVAL = 6;
const MOVE_PAUSE = 300;

/**
 * Cannons that get a tiger first, and those that come second. With the technology 炸裂 (`blast`), single-target cannons
 * are worth more.
 */
const TIGER_TARGETS_FIRST = cannonsOf('fire', 'splash', 'phoenix');
const TIGER_TARGETS = {
  blast: cannonsOf('burst', 'poison', 'stun', 'bossKiller', 'dragon', 'slow', 'stunAll'),
  plain: cannonsOf('dragon', 'lightning', 'greatPoison', 'bounce'),
};
/** Weak cannons that give up a good cell to a better one, and cannons worth replacing by a random one. */
const WEAK_CANNONS = {
  blast: cannonsOf('lightning', 'bounce', 'turtle', 'tiger'),
  plain: cannonsOf('burst', 'poison', 'stun', 'bossKiller', 'slowAll', 'slow', 'greatPoison', 'turtle', 'tiger'),
};
const REPLACED_CANNONS = {
  blast: cannonsOf('fire', 'slowAll', 'lightning', 'bounce'),
  plain: cannonsOf('slow', 'poison', 'stun', 'slowAll', 'greatPoison'),
};
/** With 炸裂, nothing is replaced before step `KEPT_UNTIL` as long as the first candidate is one of these. */
const KEPT_CANNONS = cannonsOf('fire', 'lightning', 'bounce');
const KEPT_UNTIL = 9000;
/** Step from which good cannons also move to free cells. */
const FREE_IS_WEAK_FROM = 3600;
/** Cannons whose damage 坠铭 reduces. */
const WEAKENED_BY_SOFTENING = cannonsOf('splash', 'fire', 'phoenix', 'stunAll', 'bounce');

/** Technologies in the order in which a strong computer upgrades them. */
const BEST_TECHS: readonly number[] = [TECH.greed, TECH.whip, TECH.gunpowder, TECH.blast, TECH.haste, TECH.toughen];

/** Conditions for using a skill. Skills without a condition are always used. */
const CONDITIONS: Readonly<Record<number, (side: Side) => boolean>> = {
  [SKILL.shareWealth]: (side) => side.other.silver - side.silver >= 100,
  [SKILL.windfall]: (side) => side.silver > 60,
  [SKILL.snap]: (side) => side.countLiving() > 60,
  [SKILL.guard]: (side) =>
    side.monsters.some(({ die, nextWaypoint }) => !die && nextWaypoint >= side.grid.waypoints.length - 2),
  [SKILL.heal]: (side) => side.hp <= 0.95 * FULL_HP,
  [SKILL.recruit]: (side) => side.other.countLiving() >= 15,
  [SKILL.cleanse]: (side) => CLEANSED_SKILLS.some((skill) => side.isAffectedBy(skill)),
  [SKILL.dragonMight]: (side) => side.countLiving() >= 40,
  [SKILL.poisonLore]: (side) => side.countLiving() >= 40,
  [SKILL.dreamBack]: (side) => side.countLiving() >= 40,
  [SKILL.trap]: () => false,
  [SKILL.alliance]: () => false,
  [SKILL.tamper]: () => false,
};

/** A drag of a cannon to another cell, as a list of touch positions. */
interface Drag {
  positions: Spot[];
  next: number;
}

type Action =
  | { kind: 'move'; drag: Drag }
  | { kind: 'add' }
  | { kind: 'change' }
  | { kind: 'skill'; ids: readonly number[] }
  | { kind: 'tech'; ids: readonly number[] };

export class Computer {
  readonly #side: Side;
  readonly #random: () => number;
  readonly #send: (input: Input) => void;
  readonly #style: 'blast' | 'plain';
  #drag: Drag | undefined;
  #hasMovedFirst = false;
  /** Steps until the next decision, and until the next rearrangement of cannons. */
  #pauseLeft = 0;
  #movePauseLeft = 0;

  constructor(side: Side, random: () => number, send: (input: Input) => void) {
    this.#side = side;
    this.#random = random;
    this.#send = send;
    this.#style = side.techs.owns(TECH.blast) ? 'blast' : 'plain';
  }

  /** Called after each frame. */
  step(): void {
    const side = this.#side;
    if (side.time < FIRST_ACTION) return;
    if (this.#pauseLeft > 0) this.#pauseLeft--;
    if (this.#movePauseLeft > 0) this.#movePauseLeft--;
    if (this.#drag) this.#continueDrag(this.#drag);
    // Wait while clouds hide the field, as a player would.
    else if (side.isAffectedBy(SKILL.clouds)) return;
    else if (!this.#hasMovedFirst) this.#moveFirstCannon();
    else if (side.time % DECISION_INTERVAL === 0 && this.#pauseLeft === 0) this.#decide();
  }

  #pick<T>(list: readonly T[]): T {
    return list[Math.floor(this.#random() * list.length)];
  }

  /** Pauses for a random number of steps, fewer at a higher difficulty. */
  #pause(base: number, spread: number): void {
    const { hard } = this.#side;
    const pace = hard >= 10 ? 0.5 : hard >= 5 ? 0.7 : hard >= 2 ? 1 : hard === 1 ? 1.5 : 2;
    this.#pauseLeft = Math.round(pace * (base + Math.floor(this.#random() * spread)));
  }

  /* Moving cannons */

  /** Returns a random position near the centre of a cell, like a real finger. */
  #fingerAt({ x, y }: Cell): Spot {
    const off = () => 40 * this.#random() - 20;
    return [round((centreOf(x) + off()) * SCALE), round((off() - centreOf(y)) * SCALE)];
  }

  #dragBetween(from: Cell, to: Cell): Drag {
    const start = this.#fingerAt(from);
    const goal = this.#fingerAt(to);
    const steps = Math.floor(8 * this.#random() + 10);
    const between = (index: number): Spot => [
      round(start[0] + ((goal[0] - start[0]) * index) / steps),
      round(start[1] + ((goal[1] - start[1]) * index) / steps),
    ];
    return { next: 0, positions: [start, ...Array.from({ length: steps + 1 }, (_, index) => between(index))] };
  }

  #continueDrag(drag: Drag): void {
    const spot = drag.positions[drag.next];
    const first = drag.next === 0;
    const last = drag.next === drag.positions.length - 1;
    if (this.#random() >= (first || last ? 0.3 : 0.9)) return;
    this.#send([first ? 'touchS' : last ? 'touchE' : 'touchM', spot]);
    drag.next++;
    if (!last) return;
    this.#drag = undefined;
    this.#pause(60, 120);
    this.#movePauseLeft = MOVE_PAUSE;
  }

  /** Moves the first cannon next to the road. */
  #moveFirstCannon(): void {
    this.#hasMovedFirst = true;
    const { grid } = this.#side;
    const cells = grid.freeCellsNearRoad(1).slice(0, 4);
    const [cannon] = grid.cannons();
    if (cannon && cells.length > 0) this.#drag = this.#dragBetween(cannon.cell, this.#pick(cells));
  }

  /** Plans to merge two turtles of the same level. */
  #planMerge(): Drag | undefined {
    const turtles = [...this.#side.grid.cannons()].filter(({ id }) => id === CANNON.turtle);
    for (const [index, one] of turtles.entries()) {
      const other = turtles.slice(index + 1).find(({ turtles }) => turtles === one.turtles);
      if (other) return this.#dragBetween(one.cell, other.cell);
    }
    return undefined;
  }

  /** Plans to merge a tiger into the best cannon near the road. */
  #planTigerMerge(): Drag | undefined {
    const { grid } = this.#side;
    const cannons = [...grid.cannons()];
    const tiger = cannons.findLast(({ id }) => id === CANNON.tiger);
    if (!tiger) return undefined;
    const rank = ({ id }: Cannon) =>
      TIGER_TARGETS_FIRST.includes(id) ? 1 : TIGER_TARGETS[this.#style].includes(id) ? 2 : 3;
    const [best] = cannons
      .filter((cannon) => cannon.tigers < MAX_TIGERS && rank(cannon) < 3)
      .sort((a, b) => rank(a) - rank(b) || grid.countRoadInReach(b.cell) - grid.countRoadInReach(a.cell));
    return best && this.#dragBetween(tiger.cell, best.cell);
  }

  /** Plans to move a good cannon closer to the road, in place of a weak one. */
  #planRearrangement(): Drag | undefined {
    const { grid, time } = this.#side;
    const isWeak = ({ cannon }: Cell) =>
      cannon ? WEAK_CANNONS[this.#style].includes(cannon.id) : time > FREE_IS_WEAK_FROM;
    const cells = grid.cells
      .filter(({ ground }) => ground === 'free')
      .map((cell) => ({ cell, near: grid.countRoadInReach(cell), weak: isWeak(cell) }))
      .sort((a, b) => b.near - a.near);
    const place = cells.find(({ weak }) => weak);
    if (!place) return undefined;
    const better = cells.findLast(
      ({ cell: { cannon }, near, weak }) => cannon && !weak && cannon.id !== place.cell.cannon?.id && near < place.near,
    );
    return better && this.#dragBetween(better.cell, place.cell);
  }

  /* Decisions */

  #possibleActions(): Action[] {
    const side = this.#side;
    const { techs, skills } = side;
    const actions: Action[] = [];
    const merges = [this.#planMerge(), this.#planTigerMerge()];
    for (const drag of merges) if (drag) actions.push({ kind: 'move', drag });
    if (side.silver >= side.addPrice) actions.push({ kind: 'add' });
    const ready = skills.slots.filter((id) => skills.cooldown(id) === 0);
    if (!side.isAffectedBy(SKILL.silence) && ready.length > 0) actions.push({ kind: 'skill', ids: ready });
    const upgradable = techs.slots.filter((id) => id > 0 && techs.canUpgrade(id));
    if (upgradable.length > 0 && this.#random() < 0.1) actions.push({ kind: 'tech', ids: upgradable });
    if (side.silver >= side.changePrice) actions.push({ kind: 'change' });
    const canRearrange = !merges.some(Boolean) && this.#movePauseLeft === 0;
    const rearrangement = canRearrange ? this.#planRearrangement() : undefined;
    if (rearrangement) actions.push({ kind: 'move', drag: rearrangement });
    return actions;
  }

  /** Chooses moves and new cannons first, then technologies, more often at a higher difficulty. */
  #choose(actions: readonly Action[]): Action {
    const last = actions[actions.length - 1];
    if (last.kind === 'move') return last;
    const { grid, hard } = this.#side;
    for (const action of actions) {
      if (action.kind === 'add' && grid.cells.some(({ free }) => free)) return action;
      if (action.kind !== 'tech') continue;
      if (this.#random() < Math.min(0.03 * hard, 0.45)) return action;
      break;
    }
    return this.#pick(actions);
  }

  #decide(): void {
    const actions = this.#possibleActions();
    if (actions.length === 0) return;
    const action = this.#choose(actions);
    if (action.kind === 'move') this.#drag = action.drag;
    else if (action.kind === 'add') this.#buyCannon();
    else if (action.kind === 'change') this.#replaceCannon();
    else if (action.kind === 'skill') this.#useSkill(this.#pick(action.ids));
    else this.#upgradeTech(action.ids);
  }

  #useAt(index: 'add' | 'change' | number, { x, y }: Point): void {
    this.#send(['skillUse', { index, pos: { x: round(x), y: round(y) } }]);
    this.#pause(60, 90);
  }

  #buyCannon(): void {
    const { grid } = this.#side;
    const cell = grid.freeCellsNearRoad(1)[0] ?? grid.freeCellsNearRoad(2)[0] ?? grid.cells.find(({ free }) => free);
    if (cell) this.#useAt('add', { x: cell.px, y: cell.py });
  }

  #replaceCannon(): void {
    const { grid, time } = this.#side;
    const cannons = [...grid.cannons()];
    if (cannons.length <= 4 || this.#random() >= 0.009 * cannons.length) return;
    const found = cannons.find(({ id }) => REPLACED_CANNONS[this.#style].includes(id));
    if (!found || (this.#style === 'blast' && time < KEPT_UNTIL && KEPT_CANNONS.includes(found.id))) return;
    this.#useAt('change', { x: found.cell.px, y: found.cell.py });
  }

  #useSkill(id: number): void {
    const side = this.#side;
    if (CONDITIONS[id] && !CONDITIONS[id](side)) return;
    if (!matchSkills[id].range) {
      this.#send(['skillUse', { index: id }]);
      this.#pause(60, 30);
      return;
    }
    const spot = id === SKILL.misfire ? this.#mostCannons(side.other) : this.#largestCrowd(id);
    if (spot) this.#useAt(id, spot);
  }

  /** Returns the position that hits the most cannons of the opponent. */
  #mostCannons(target: Side): Point | undefined {
    const cells = [...target.grid.cannons()].map(({ cell }) => cell);
    const crowd = (cell: Cell) =>
      cells.filter((one) => distance(one.gridX, one.gridY, cell.gridX, cell.gridY) < MISFIRE_RADIUS).length;
    const best = maxBy(cells, crowd);
    return best && { x: best.px, y: best.py };
  }

  /** Returns the position of the largest crowd. A crowd of more than 8 that isn't at the very front is good enough. */
  #largestCrowd(id: number): Point | undefined {
    const side = this.#side;
    const living = side.monsters.filter(({ die }) => !die);
    const reach = radiusOf(id);
    const crowds = living.map(({ x, y }) => side.monstersNear(x, y, reach).length);
    let best = -1;
    for (const [index, crowd] of crowds.entries()) {
      if (best >= 0 && crowd <= crowds[best]) continue;
      best = index;
      if (id !== SKILL.gatherSpirit && index > 3 && index < 20 && crowd > 8) break;
    }
    return living[best];
  }

  #upgradeTech(ids: readonly number[]): void {
    const side = this.#side;
    let id = this.#pick(ids);
    if (side.hard > 3) {
      const wanted = BEST_TECHS.find(
        (one) => ids.includes(one) && (one !== TECH.greed || side.techLevel(TECH.greed) < 3),
      );
      id = wanted ?? id;
    }
    if (id === TECH.venom && side.phoenixCount === 0) return;
    if (id === TECH.softening && !this.#softeningHelps()) return;
    this.#send(['bdLvUp', id]);
    this.#pause(20, 20);
  }

  /** Returns whether the opponent deals enough area damage for 坠铭 to be useful. */
  #softeningHelps(): boolean {
    const { other } = this.#side;
    const cannons = [...other.grid.cannons()];
    const wide = cannons.filter(({ id }) => WEAKENED_BY_SOFTENING.includes(id)).length;
    return other.techs.owns(TECH.blast) || cannons.length >= 5 || 2 * wide >= cannons.length;
  }
}

/** Returns the first item with the highest value above 0. */
function maxBy<T>(list: readonly T[], getValue: (item: T) => number): T | undefined {
  let best: T | undefined;
  let bestValue = 0;
  for (const item of list) {
    const value = getValue(item);
    if (value <= bestValue) continue;
    bestValue = value;
    best = item;
  }
  return best;
}
