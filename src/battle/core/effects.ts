import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { SET } from '../../data/itemIds.ts';
import { effectBits } from '../../data/marks.ts';
import { forEachOtherWithin } from './geometry.ts';
import type { Battle, Effect, EffectKind, HitSource, Monster } from './model.ts';
import { petSet } from './petSet.ts';

/** Interval of damage over time, in steps. */
const DAMAGE_INTERVAL = 60;
/** How long the explosion of pet 4 collects damage, in steps. */
const EXPLOSION_TIME = 120;
const EXPLOSION_FIRE: Effect = { type: 'fire', time: 40 };
/** Maximum number of `petGreatPoison` stacks on a monster. */
const MAX_PET_POISONS = 10;

const GREEN = 0x32ff32;
export const FIRE_COLOUR = 0xc86432;

/** One of several doses of poison, or the slow from one cause. */
interface EffectStack {
  time: number;
  damage: BigNum;
  /** Share of the speed that a slow takes. */
  share: number;
  /** Cause of a slow. */
  id: number | undefined;
}

/** An active effect on a monster. */
export interface ActiveEffect {
  readonly type: EffectKind;
  time: number;
  damage: BigNum;
  source: HitSource | undefined;
  per: number;
  range: number;
  readonly stacks: EffectStack[];
}

/** A monster with the fields that effects need. */
export interface EffectTarget extends Monster {
  readonly battle: Battle;
  readonly baseSpeed: number;
  marks: number;
  readonly effects: ActiveEffect[];
}

/** Behaviour of one kind of effect. `merge` is called when the monster already has the effect. */
interface EffectBehaviour {
  start?(monster: EffectTarget, active: ActiveEffect, added: Effect): void;
  merge?(monster: EffectTarget, active: ActiveEffect, added: Effect): void;
  /** Runs one step. Returns false when the effect ends. */
  step(monster: EffectTarget, active: ActiveEffect): boolean;
  /** Called after the effect was removed. */
  end?(monster: EffectTarget, active: ActiveEffect): void;
}

const NO_DAMAGE: BigNum = Object.freeze({ value: 0, unit: 0 });

const copyDamage = (damage: BigNum | undefined): BigNum => ({ value: damage?.value ?? 0, unit: damage?.unit ?? 0 });

function setDamage(target: BigNum, damage: BigNum | undefined): void {
  target.value = damage?.value ?? 0;
  target.unit = damage?.unit ?? 0;
}

/** Returns the factor for stun durations and slows. It is below 1 for the tough monsters of some trials. */
const crowdControlFactor = ({ fight }: Battle): number => 1 - (fight?.traits.toughness ?? 0);

function speedUnderSlows(monster: EffectTarget, slows: readonly EffectStack[]): number {
  const { battle } = monster;
  const strength = (battle.env.tzSkill === SET.slow && !battle.fight ? 1.5 : 1) * crowdControlFactor(battle);
  let speed = monster.baseSpeed;
  for (const slow of slows) speed *= Math.max(0, 1 - slow.share * strength);
  return speed;
}

function countDown(_monster: EffectTarget, active: ActiveEffect): boolean {
  active.time--;
  return active.time > 0;
}

function findStack(stacks: readonly EffectStack[], id: number | undefined): EffectStack | undefined {
  for (const stack of stacks) if (stack.id === id) return stack;
  return undefined;
}

/** Returns whether there were any expired stacks. */
function removeExpiredStacks(stacks: EffectStack[]): boolean {
  const before = stacks.length;
  for (let i = before - 1; i >= 0; i--) if (stacks[i].time <= 0) stacks.splice(i, 1);
  return stacks.length < before;
}

const poison: EffectBehaviour = {
  merge(_monster, active, added) {
    active.time = Math.max(active.time, added.time ?? 0);
    if (added.damage && NumMath.numCompare(added.damage, active.damage) === 1) setDamage(active.damage, added.damage);
  },
  step(monster, active) {
    active.time--;
    if (active.time % DAMAGE_INTERVAL === 0) poisonTick(monster, active.damage, active.source);
    return active.time > 0;
  },
};

const createDose = ({ time = 0, damage }: Effect): EffectStack => ({
  time,
  damage: copyDamage(damage),
  share: 0,
  id: undefined,
});

/** Creates a poison of several doses. Once there are `limit` of them, a new one replaces the next to expire. */
const stackingPoison = (limit: (battle: Battle) => number): EffectBehaviour => ({
  start(_monster, active, added) {
    active.stacks.push(createDose(added));
  },
  merge(monster, active, added) {
    const { stacks } = active;
    if (stacks.length < limit(monster.battle)) {
      stacks.push(createDose(added));
      return;
    }
    let next = stacks[0];
    for (const stack of stacks) if (stack.time < next.time) next = stack;
    next.time = added.time ?? 0;
    setDamage(next.damage, added.damage);
  },
  step(monster, active) {
    for (const stack of active.stacks) {
      stack.time--;
      if (stack.time % DAMAGE_INTERVAL === 0) poisonTick(monster, stack.damage, active.source);
      if (monster.die) return false;
    }
    removeExpiredStacks(active.stacks);
    return active.stacks.length > 0;
  },
});

const standstill: EffectBehaviour = {
  start(monster, active) {
    active.time *= crowdControlFactor(monster.battle);
  },
  merge(monster, active, added) {
    active.time = Math.max(active.time, (added.time ?? 0) * crowdControlFactor(monster.battle));
  },
  step: countDown,
};

const slow: EffectBehaviour = {
  start(monster, active, added) {
    slow.merge!(monster, active, added);
  },
  merge(monster, active, added) {
    const share = added.slow ?? 0;
    const time = added.time ?? 0;
    const known = findStack(active.stacks, added.id);
    if (known) {
      known.time = time;
      known.share = Math.max(known.share, share);
    } else active.stacks.push({ time, share, id: added.id, damage: NO_DAMAGE });
    monster.speed = speedUnderSlows(monster, active.stacks);
  },
  step(monster, active) {
    for (const stack of active.stacks) stack.time--;
    if (removeExpiredStacks(active.stacks)) monster.speed = speedUnderSlows(monster, active.stacks);
    return active.stacks.length > 0;
  },
  end(monster) {
    monster.speed = monster.baseSpeed;
  },
};

const BEHAVIOURS: Record<EffectKind, EffectBehaviour> = {
  poison,
  fieldPoison: {
    merge(_monster, active, added) {
      active.time = added.time ?? 0;
      active.source = added.source;
      setDamage(active.damage, added.damage);
    },
    step: poison.step,
  },
  greatPoison: stackingPoison((battle) => battle.greatPoisonLimit),
  petGreatPoison: stackingPoison(() => MAX_PET_POISONS),
  slow,
  stun: standstill,
  paralysis: standstill,
  freeze: standstill,
  burn: {
    merge(_monster, active, added) {
      const longer = (added.time ?? 0) - active.time;
      if (longer > DAMAGE_INTERVAL) active.time += DAMAGE_INTERVAL * Math.ceil(longer / DAMAGE_INTERVAL);
    },
    step(monster, active) {
      if (active.time % DAMAGE_INTERVAL === 0 && active.damage.value > 0)
        monster.hit(active.damage, FIRE_COLOUR, false, undefined);
      return countDown(monster, active);
    },
  },
  fire: { step: countDown },
  targetMark: {
    merge(_monster, active, added) {
      active.time = added.time ?? 0;
    },
    step: countDown,
  },
  breath: { step: countDown },
  clawMark: { step: () => true },
  explosion: {
    start(_monster, active) {
      active.time = EXPLOSION_TIME;
    },
    step: countDown,
    end: explode,
  },
};

export function addEffect(monster: EffectTarget, added: Effect): void {
  const kind = BEHAVIOURS[added.type];
  const active = findEffect(monster, added.type);
  if (active) {
    kind.merge?.(monster, active, added);
    return;
  }
  const { type, time = 0, source, per = 0, range = 0 } = added;
  const started: ActiveEffect = { type, time, damage: copyDamage(added.damage), source, per, range, stacks: [] };
  kind.start?.(monster, started, added);
  monster.effects.push(started);
  monster.marks |= effectBits[type];
}

export const hasEffect = (monster: EffectTarget, type: EffectKind): boolean => (monster.marks & effectBits[type]) !== 0;

export function findEffect(monster: EffectTarget, type: EffectKind): ActiveEffect | undefined {
  if (hasEffect(monster, type)) for (const active of monster.effects) if (active.type === type) return active;
  return undefined;
}

/** Runs one step of all effects, the newest first. Stops if the monster dies, because that clears its effects. */
export function stepEffects(monster: EffectTarget): void {
  const { effects } = monster;
  for (let i = effects.length - 1; i >= 0; i--) {
    const active = effects[i];
    const kind = BEHAVIOURS[active.type];
    const lasts = kind.step(monster, active);
    if (monster.die) return;
    if (lasts) continue;
    effects.splice(i, 1);
    monster.marks &= ~effectBits[active.type];
    kind.end?.(monster, active);
    // An explosion can set off others, which may have killed this monster.
    if (monster.die) return;
  }
}

export function clearEffects(monster: EffectTarget): void {
  monster.effects.length = 0;
  monster.marks = 0;
}

function poisonTick(monster: EffectTarget, damage: BigNum, source: HitSource | undefined): void {
  const { battle } = monster;
  const { gods } = battle;
  let factor = gods.poison && source && source !== gods.poison.source ? 10 : 1;
  if (hasEffect(monster, 'targetMark')) factor *= gods.markedPoison;
  if (source) factor *= 1 - immunity(battle, source);
  if (petSet(battle) === SET.poison) {
    factor *= 10 + battle.field.getStarNumById('poison');
    if (source?.isPao && source.critical && battle.random() <= (source.critRate ?? 0)) factor *= source.critical;
  }
  monster.hit(factor === 1 ? damage : NumMath.multi(damage, factor), GREEN, false, undefined);
}

/** Returns the share of a cannon's damage that the monsters of a trial stage ignore. */
export function immunity({ fight }: Battle, { type }: HitSource): number {
  if (type === 1) return fight?.traits.lightResistance ?? 0;
  return type === 2 ? (fight?.traits.shadowResistance ?? 0) : 0;
}

/** Adds the damage of a hit to the explosion of pet 4. */
export function addToExplosion(monster: EffectTarget, damage: BigNum): void {
  const blast = findEffect(monster, 'explosion');
  if (blast) blast.damage = NumMath.add(blast.damage, damage);
}

/** Deals the collected damage to all other monsters in range. */
export function explode(monster: EffectTarget, { damage, per, range }: ActiveEffect): void {
  if (damage.value <= 0 || per <= 0) return;
  forEachOtherWithin(monster.battle, monster.x, monster.y, range, monster, scorch, NumMath.multi(damage, per));
}

function scorch(monster: Monster, damage: BigNum): void {
  monster.hit(damage, FIRE_COLOUR, false, 99);
  monster.addBuff(EXPLOSION_FIRE);
}
