import { matchSkills } from '../../data/matchSkills.ts';
import { SCALE, SECOND } from './constants.ts';
import type { Entry } from './entry.ts';
import { distance, round } from './exact.ts';
import type { Move } from './frame.ts';
import type { Side } from './side.ts';

/** Nobody uses a skill in the first half minute. */
const FIRST_REST = 30 * SECOND;

/** Steps for which a skill works on the field that it is meant for. */
const LASTS: Readonly<Record<number, number>> = {
  2: 300,
  7: 240,
  8: 180,
  9: 180,
  12: 180,
  13: 120,
  14: 180,
  21: 600,
  26: 300,
  28: 300,
};

/** What is taken away by 净化. */
const CLEANSED = [2, 7, 8, 21] as const;

interface Spot {
  x: number;
  y: number;
}

/** Works on `target`; gives back what it came to, or nothing where it can't be used like that. */
type Work = (caster: Side, target: Side, pos: Spot) => number | undefined;

const done =
  (work: (caster: Side, target: Side, pos: Spot) => void): Work =>
  (caster, target, pos) => {
    work(caster, target, pos);
    return 0;
  };

const within = (side: Side, { x, y }: Spot, skill: number) =>
  side.monstersNear(x, y, round((matchSkills[skill].range! * SCALE) / 2));

/** All others only last for a while. */
const WORKS: Readonly<Record<number, Work>> = {
  1: done((_, target) => target.open(false)),
  3(_, target, { x, y }) {
    const reach = matchSkills[3].range! / 2 + 30;
    let hit = 0;
    for (const cannon of target.grid.cannons()) {
      const { gridX, gridY } = cannon.cell;
      if (distance(gridX, gridY, round(x / SCALE), round(y / SCALE)) >= reach) continue;
      cannon.misfire = SECOND;
      hit++;
    }
    return hit;
  },
  4: done((_, target, pos) => {
    for (const monster of within(target, pos, 4)) monster.effects.add({ type: 'lock', time: 120 });
  }),
  5: done((_, target) => target.open(true)),
  6(caster, target) {
    const more = Math.round(0.2 * target.living());
    target.addStock(more);
    caster.addStock(-10);
    return more;
  },
  10: done((_, target) => {
    for (const skill of CLEANSED) target.skills.stop(skill);
    for (const cannon of target.grid.cannons()) cannon.misfire = 0;
  }),
  11: done((_, target, pos) => {
    for (const monster of within(target, pos, 11)) monster.kill(true);
  }),
  13: done((_, target) => target.heal()),
  15(caster, target) {
    const half = Math.round((caster.silver + target.silver) / 2);
    caster.silver = half;
    target.silver = half;
    return half;
  },
  16(caster) {
    const more = caster.cheapened(caster.silver);
    caster.earn(more);
    return more;
  },
  17(_, target) {
    const living = target.monsters.filter(({ die }) => !die);
    const half = living.length > 0 ? Math.max(1, Math.floor(living.length / 2)) : 0;
    for (const monster of living.slice(0, half)) monster.kill(true);
    return half;
  },
  18(caster, _, pos) {
    const near = within(caster, pos, 18).length;
    caster.spirit += near;
    if (near > 0) for (const cannon of caster.grid.cannons()) cannon.measureBase();
    return near;
  },
  19(caster) {
    const more = caster.cheapened(15);
    caster.earn(more);
    return more;
  },
  20(_, target) {
    target.addStock(5);
    return 5;
  },
  22: done((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.halve();
  }),
  23: done((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.rewind();
  }),
  24: done((caster, _, { x, y }) => caster.shots.trap(x, y)),
  25({ techs }, _, { x, y }) {
    if (x === y || !techs.owns(x) || !techs.owns(y)) return undefined;
    techs.linked = [x, y];
    return 0;
  },
  27(_, target, { x, y }) {
    const cannon = target.grid.at(x, y)?.cannon;
    if (!cannon || cannon.carried || cannon.turtles > 0) return undefined;
    target.redraw(cannon);
    return target.grid.list.indexOf(cannon.cell);
  },
  28: done((_, target) => {
    for (const monster of target.monsters) {
      if (!monster.die) monster.effects.add({ type: 'chengPoision', time: 299, damage: 1 });
    }
  }),
};

/** The skills of a side: when each can be used again, and what works on its field. */
export class Skills {
  readonly #side: Side;
  readonly slots: readonly number[];
  /** Steps until it can be used, by skill. */
  readonly #rests: number[] = [];
  /** Steps that it still works on this field, whoever has used it. */
  readonly #runs: number[] = [];
  /** Levels of 凝滞 that it suffers from, and of 理智 that it has. */
  slowed = 0;
  hastened = 0;

  constructor(side: Side, { skill }: Entry) {
    this.#side = side;
    this.slots = skill;
    for (const id of skill) this.#rests[id] = FIRST_REST;
  }

  /** Steps that a use costs. */
  restOf(id: number): number {
    const { other } = this.#side;
    const slower = 0.04 * this.slowed * other.share(3) - 0.05 * this.hastened * this.#side.share(7);
    return SECOND * Math.round(matchSkills[id].cd * (1 + slower));
  }

  rest(id: number): number {
    return this.#rests[id] ?? 0;
  }

  runs(id: number): number {
    return this.#runs[id] ?? 0;
  }

  stop(id: number): void {
    this.#runs[id] = 0;
  }

  /** A new level of 凝滞 or 理智 also changes what rests already, by a share of its whole rest. */
  shift(share: number, count: 'slowed' | 'hastened'): void {
    for (const id of this.slots) {
      if (this.#rests[id] <= 0) continue;
      const seconds = Math.sign(share) * Math.round(Math.abs(share) * matchSkills[id].cd);
      // It ends with the next step at the earliest.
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
    if (this.runs(26)) {
      side.match.say.silenced(side);
      return;
    }
    if (!this.slots.includes(id) || this.rest(id) > 0) return;
    const target = matchSkills[id].target === 'other' ? side.other : side;
    const value = WORKS[id]?.(side, target, pos) ?? (id in WORKS ? undefined : 0);
    if (value === undefined) return;
    if (LASTS[id]) target.skills.#runs[id] = LASTS[id];
    side.match.say.used(side, id, value);
    this.#rests[id] = this.restOf(id);
    this.#countRests();
  }
}
