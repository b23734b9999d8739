import { matchSkills, SKILL, TECH } from '../../data/matchSkills.ts';
import { SCALE, SECOND } from './constants.ts';
import { distance, round } from './deterministicMath.ts';
import type { Entry } from './entry.ts';
import type { Move, Point } from './frame.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Initial cooldown: nobody can use skills in the first 30 seconds. */
const FIRST_REST = 30 * SECOND;

/** Steps for which a lasting skill affects its target. */
const LASTS: Readonly<Record<number, number>> = {
  [SKILL.clouds]: 300,
  [SKILL.incite]: 240,
  [SKILL.spines]: 180,
  [SKILL.throttle]: 180,
  [SKILL.inspire]: 180,
  [SKILL.heal]: 120,
  [SKILL.guard]: 180,
  [SKILL.pressPrices]: 600,
  [SKILL.silence]: 300,
  [SKILL.poisonLore]: 300,
};

/** Skills that 净化 removes. */
export const CLEANSED = [SKILL.clouds, SKILL.incite, SKILL.spines, SKILL.pressPrices] as const;

/** Applies a skill. Returns the result for `MatchEvents.used`, or undefined if the skill can't be used like this. */
type Work = (caster: Side, target: Side, pos: Point) => number | undefined;

const done =
  (work: (caster: Side, target: Side, pos: Point) => void): Work =>
  (caster, target, pos) => {
    work(caster, target, pos);
    return 0;
  };

/** Returns the radius of a skill's circle in field units. */
export const reachOf = (skill: number): number => round((matchSkills[skill].range! * SCALE) / 2);
/** Returns the living monsters that overlap a skill's circle. Unlike with bullets, touching it isn't enough. */
const within = ({ monsters }: Side, { x, y }: Point, skill: number): Monster[] =>
  monsters.filter((one) => !one.die && distance(one.x, one.y, x, y) < round(reachOf(skill) + one.volume));

/** Cannons are hit if their centre is closer than this to the centre of the circle of 哑火, before scaling. */
export const MISFIRE_REACH = matchSkills[SKILL.misfire].range! / 2 + 30;

/** Immediate effects of skills. All other skills only have a duration. */
const WORKS: Readonly<Record<number, Work>> = {
  [SKILL.harass]: done((_, target) => target.spawn(false)),
  [SKILL.misfire](_, target, { x, y }) {
    let hit = 0;
    for (const cannon of target.grid.cannons()) {
      const { gridX, gridY } = cannon.cell;
      if (distance(gridX, gridY, round(x / SCALE), round(y / SCALE)) >= MISFIRE_REACH) continue;
      cannon.misfire = SECOND;
      hit++;
    }
    return hit;
  },
  [SKILL.shackles]: done((_, target, pos) => {
    for (const monster of within(target, pos, SKILL.shackles)) monster.effects.add({ type: 'lock', time: 120 });
  }),
  [SKILL.plot]: done((_, target) => target.spawn(true)),
  [SKILL.recruit](caster, target) {
    const more = Math.round(0.2 * target.living());
    target.addStock(more);
    caster.addStock(-10);
    return more;
  },
  [SKILL.cleanse]: done((_, target) => {
    for (const skill of CLEANSED) target.skills.stop(skill);
    for (const cannon of target.grid.cannons()) cannon.misfire = 0;
  }),
  [SKILL.trample]: done((_, target, pos) => {
    for (const monster of within(target, pos, SKILL.trample)) monster.kill(true);
  }),
  [SKILL.heal]: done((_, target) => target.heal()),
  [SKILL.shareWealth](caster, target) {
    const half = Math.round((caster.silver + target.silver) / 2);
    caster.silver = half;
    target.silver = half;
    return half;
  },
  [SKILL.windfall](caster) {
    const more = caster.cheapened(caster.silver);
    caster.earn(more);
    return more;
  },
  [SKILL.snap](_, target) {
    const living = target.monsters.filter(({ die }) => !die);
    const half = living.length > 0 ? Math.max(1, Math.floor(living.length / 2)) : 0;
    for (const monster of living.slice(0, half)) monster.kill(true);
    return half;
  },
  [SKILL.gatherSpirit](caster, _, pos) {
    const near = within(caster, pos, SKILL.gatherSpirit).length;
    caster.spirit += near;
    if (near > 0) for (const cannon of caster.grid.cannons()) cannon.measureBase();
    return near;
  },
  [SKILL.work](caster) {
    const more = caster.cheapened(15);
    caster.earn(more);
    return more;
  },
  [SKILL.rally](_, target) {
    target.addStock(5);
    return 5;
  },
  [SKILL.dragonMight]: done((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.halve();
  }),
  [SKILL.dreamBack]: done((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.rewind();
  }),
  [SKILL.trap]: done((caster, _, { x, y }) => caster.shots.trap(x, y)),
  [SKILL.alliance]({ techs }, _, { x, y }) {
    if (x === y || !techs.owns(x) || !techs.owns(y)) return undefined;
    techs.linked = [x, y];
    return 0;
  },
  [SKILL.tamper](_, target, { x, y }) {
    const cannon = target.grid.at(x, y)?.cannon;
    if (!cannon || cannon.carried || cannon.turtles > 0) return undefined;
    target.redraw(cannon);
    return target.grid.list.indexOf(cannon.cell);
  },
  [SKILL.poisonLore]: done((_, target) => {
    for (const monster of target.monsters) {
      if (!monster.die) monster.effects.add({ type: 'chengPoision', time: 299, damage: 1 });
    }
  }),
};

/** The skills of one side: their cooldowns, and the lasting skills that affect this side. */
export class Skills {
  readonly #side: Side;
  readonly slots: readonly number[];
  /** Remaining cooldown in steps, by skill id. */
  readonly #rests: number[] = [];
  /** Remaining duration in steps of the skills that affect this side, no matter which side used them. By skill id. */
  readonly #runs: number[] = [];
  /** Levels of the opponent's 凝滞 and of the side's own 理智. Both change cooldowns. */
  slowed = 0;
  hastened = 0;

  constructor(side: Side, { skill }: Entry) {
    this.#side = side;
    this.slots = skill;
    for (const id of skill) this.#rests[id] = FIRST_REST;
  }

  /** Returns the full cooldown of a skill in steps. */
  restOf(id: number): number {
    const { other } = this.#side;
    const slower =
      0.04 * this.slowed * other.share(TECH.stagnation) - 0.05 * this.hastened * this.#side.share(TECH.reason);
    return SECOND * Math.round(matchSkills[id].cd * (1 + slower));
  }

  cooldown(id: number): number {
    return this.#rests[id] ?? 0;
  }

  stepsLeft(id: number): number {
    return this.#runs[id] ?? 0;
  }

  stop(id: number): void {
    this.#runs[id] = 0;
  }

  /** Counts a new level of 凝滞 or 理智 and changes running cooldowns by this share of their full length. */
  shift(share: number, count: 'slowed' | 'hastened'): void {
    for (const id of this.slots) {
      if (this.#rests[id] <= 0) continue;
      const seconds = Math.sign(share) * Math.round(Math.abs(share) * matchSkills[id].cd);
      // Leave at least one step: the cooldown ends with the next one.
      this.#rests[id] = Math.max(1, this.#rests[id] + SECOND * seconds);
    }
    this[count]++;
  }

  step(): void {
    this.#countRests();
    const runs = this.#runs;
    for (let id = 0; id < runs.length; id++) if (runs[id] > 0) runs[id]--;
  }

  #countRests(): void {
    for (const id of this.slots) if (this.#rests[id] > 0) this.#rests[id]--;
  }

  use({ index, pos = { x: 0, y: 0 } }: Move): void {
    const side = this.#side;
    const id = Number(index);
    if (this.stepsLeft(SKILL.silence)) {
      side.match.events.silenced(side);
      return;
    }
    if (!this.slots.includes(id) || this.cooldown(id) > 0) return;
    const target = matchSkills[id].target === 'other' ? side.other : side;
    const work = WORKS[id];
    const value = work ? work(side, target, pos) : 0;
    if (value === undefined) return;
    if (LASTS[id]) target.skills.#runs[id] = LASTS[id];
    side.match.events.used(side, id, value);
    this.#rests[id] = this.restOf(id);
    // Using a skill shortens all running cooldowns by one step, including its own.
    this.#countRests();
  }
}
