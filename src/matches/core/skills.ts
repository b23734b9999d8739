import { matchSkills, SKILL, TECH } from '../../data/matchSkills.ts';
import { SCALE, SECOND } from './constants.ts';
import { distance, round } from './deterministicMath.ts';
import type { Entry } from './entry.ts';
import type { Point, SkillUse } from './frame.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Initial cooldown: nobody can use skills in the first 30 seconds. */
const FIRST_COOLDOWN = 30 * SECOND;

/** Steps for which a lasting skill affects its target. */
const DURATIONS: Readonly<Record<number, number>> = {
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
export const CLEANSED_SKILLS = [SKILL.clouds, SKILL.incite, SKILL.spines, SKILL.pressPrices] as const;

/**
 * Applies a skill. Returns the result for `MatchEvents.skillUsed`, or undefined if the skill can't be used like this.
 */
type SkillEffect = (caster: Side, target: Side, pos: Point) => number | undefined;

const withoutResult =
  (apply: (caster: Side, target: Side, pos: Point) => void): SkillEffect =>
  (caster, target, pos) => {
    apply(caster, target, pos);
    return 0;
  };

/** Returns the radius of a skill's circle in field units. */
export const radiusOf = (skill: number): number => round((matchSkills[skill].range! * SCALE) / 2);
/** Returns the living monsters that overlap a skill's circle. Unlike with bullets, touching it isn't enough. */
const monstersInCircle = ({ monsters }: Side, { x, y }: Point, skill: number): Monster[] =>
  monsters.filter((one) => !one.die && distance(one.x, one.y, x, y) < round(radiusOf(skill) + one.volume));

/** Cannons are hit if their centre is closer than this to the centre of the circle of 哑火, before scaling. */
export const MISFIRE_RADIUS = matchSkills[SKILL.misfire].range! / 2 + 30;

/** Immediate effects of skills. All other skills only have a duration. */
const EFFECTS: Readonly<Record<number, SkillEffect>> = {
  [SKILL.harass]: withoutResult((_, target) => target.spawn(false)),
  [SKILL.misfire](_, target, { x, y }) {
    let hit = 0;
    for (const cannon of target.grid.cannons()) {
      const { gridX, gridY } = cannon.cell;
      if (distance(gridX, gridY, round(x / SCALE), round(y / SCALE)) >= MISFIRE_RADIUS) continue;
      cannon.misfireTime = SECOND;
      hit++;
    }
    return hit;
  },
  [SKILL.shackles]: withoutResult((_, target, pos) => {
    for (const monster of monstersInCircle(target, pos, SKILL.shackles))
      monster.effects.add({ type: 'stun', time: 120 });
  }),
  [SKILL.plot]: withoutResult((_, target) => target.spawn(true)),
  [SKILL.recruit](caster, target) {
    const more = Math.round(0.2 * target.countLiving());
    target.addStock(more);
    caster.addStock(-10);
    return more;
  },
  [SKILL.cleanse]: withoutResult((_, target) => {
    for (const skill of CLEANSED_SKILLS) target.skills.stop(skill);
    for (const cannon of target.grid.cannons()) cannon.misfireTime = 0;
  }),
  [SKILL.trample]: withoutResult((_, target, pos) => {
    for (const monster of monstersInCircle(target, pos, SKILL.trample)) monster.kill(true);
  }),
  [SKILL.heal]: withoutResult((_, target) => target.heal()),
  [SKILL.shareWealth](caster, target) {
    const half = Math.round((caster.silver + target.silver) / 2);
    caster.silver = half;
    target.silver = half;
    return half;
  },
  [SKILL.windfall](caster) {
    const more = caster.reducedByPriceCut(caster.silver);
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
    const near = monstersInCircle(caster, pos, SKILL.gatherSpirit).length;
    caster.spiritBonus += near;
    if (near > 0) for (const cannon of caster.grid.cannons()) cannon.updateBaseDamage();
    return near;
  },
  [SKILL.work](caster) {
    const more = caster.reducedByPriceCut(15);
    caster.earn(more);
    return more;
  },
  [SKILL.rally](_, target) {
    target.addStock(5);
    return 5;
  },
  [SKILL.dragonMight]: withoutResult((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.halveHp();
  }),
  [SKILL.dreamBack]: withoutResult((_, target) => {
    for (const monster of target.monsters) if (!monster.die) monster.rewind();
  }),
  [SKILL.trap]: withoutResult((caster, _, { x, y }) => caster.shots.add({ kind: 'trap', x, y })),
  [SKILL.alliance]({ techs }, _, { x, y }) {
    if (x === y || !techs.owns(x) || !techs.owns(y)) return undefined;
    techs.linked = [x, y];
    return 0;
  },
  [SKILL.tamper](_, target, { x, y }) {
    const cannon = target.grid.cellAt(x, y)?.cannon;
    if (!cannon || cannon.dragged || cannon.turtles > 0) return undefined;
    target.replaceCannon(cannon);
    return target.grid.cells.indexOf(cannon.cell);
  },
  [SKILL.poisonLore]: withoutResult((_, target) => {
    for (const monster of target.monsters) {
      if (!monster.die) monster.effects.add({ type: 'fieldPoison', time: 299, damage: 1 });
    }
  }),
};

/** The skills of one side: their cooldowns, and the lasting skills that affect this side. */
export class Skills {
  readonly #side: Side;
  readonly slots: readonly number[];
  /** Remaining cooldown in steps, by skill id. */
  readonly #cooldowns: number[] = [];
  /** Remaining duration in steps of the skills that affect this side, no matter which side used them. By skill id. */
  readonly #stepsLeft: number[] = [];
  /** Levels of the opponent's 凝滞 and of the side's own 理智. Both change cooldowns. */
  slowLevels = 0;
  hasteLevels = 0;

  constructor(side: Side, { skill }: Entry) {
    this.#side = side;
    this.slots = skill;
    for (const id of skill) this.#cooldowns[id] = FIRST_COOLDOWN;
  }

  /** Returns the full cooldown of a skill in steps. */
  fullCooldown(id: number): number {
    const { other } = this.#side;
    const slower =
      0.04 * this.slowLevels * other.techShare(TECH.stagnation) -
      0.05 * this.hasteLevels * this.#side.techShare(TECH.reason);
    return SECOND * Math.round(matchSkills[id].cd * (1 + slower));
  }

  /** Returns the remaining cooldown of a skill in steps. */
  cooldown(id: number): number {
    return this.#cooldowns[id] ?? 0;
  }

  /** Returns for how many steps a skill still affects this side. */
  stepsLeft(id: number): number {
    return this.#stepsLeft[id] ?? 0;
  }

  stop(id: number): void {
    this.#stepsLeft[id] = 0;
  }

  /** Counts a new level of 凝滞 or 理智 and changes running cooldowns by this share of their full length. */
  changeCooldowns(share: number, count: 'slowLevels' | 'hasteLevels'): void {
    for (const id of this.slots) {
      if (this.#cooldowns[id] <= 0) continue;
      const seconds = Math.sign(share) * Math.round(Math.abs(share) * matchSkills[id].cd);
      // Leave at least one step: the cooldown ends with the next one.
      this.#cooldowns[id] = Math.max(1, this.#cooldowns[id] + SECOND * seconds);
    }
    this[count]++;
  }

  step(): void {
    this.#countDown();
    const stepsLeft = this.#stepsLeft;
    for (let id = 0; id < stepsLeft.length; id++) if (stepsLeft[id] > 0) stepsLeft[id]--;
  }

  #countDown(): void {
    for (const id of this.slots) if (this.#cooldowns[id] > 0) this.#cooldowns[id]--;
  }

  use({ index, pos = { x: 0, y: 0 } }: SkillUse): void {
    const side = this.#side;
    const id = Number(index);
    if (this.stepsLeft(SKILL.silence)) {
      side.match.events.skillSilenced(side);
      return;
    }
    if (!this.slots.includes(id) || this.cooldown(id) > 0) return;
    const target = matchSkills[id].target === 'other' ? side.other : side;
    const effect = EFFECTS[id];
    const value = effect ? effect(side, target, pos) : 0;
    if (value === undefined) return;
    if (DURATIONS[id]) target.skills.#stepsLeft[id] = DURATIONS[id];
    side.match.events.skillUsed(side, id, value);
    this.#cooldowns[id] = this.fullCooldown(id);
    // Using a skill shortens all running cooldowns by one step, including its own.
    this.#countDown();
  }
}
