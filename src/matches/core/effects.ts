import { SKILL, TECH } from '../../data/matchSkills.ts';
import { SECOND } from './constants.ts';
import { HIT_COLOUR } from './events.ts';
import type { Monster } from './monster.ts';
import type { Side } from './side.ts';

/** Temporary effects that cannons, technologies and skills put on a monster. */

export type EffectKind = 'poison' | 'greatPoison' | 'fieldPoison' | 'slow' | 'stun' | 'paralysis' | 'fire';

export interface Effect {
  type: EffectKind;
  /** Remaining steps. */
  time: number;
  /** Poison damage per second, before bonuses. */
  damage?: number;
  /** Share by which the speed is reduced, from 0 to 1. */
  slow?: number;
}

/** Maximum number of great poisons on one monster. A further one replaces the oldest. */
const MAX_STACKS = 5;

const POISONS: readonly EffectKind[] = ['poison', 'greatPoison', 'fieldPoison'];

/** Adds the side's bonuses to poison damage: 毒伤 and 毒经, both increased by each phoenix. */
export function poisonDamage(side: Side, damage: number): number {
  const phoenixes = 1 + 0.1 * side.phoenixCount;
  const hurt = damage * (1 + side.techEffect(TECH.venom, 0.1) * phoenixes);
  return side.isAffectedBy(SKILL.poisonLore) ? hurt * (1 + 0.2 * phoenixes) : hurt;
}

/** Deals poison damage once per second. */
function dealPoisonDamage(monster: Monster, { type, time, damage = 0 }: Effect): void {
  if (time % SECOND !== 0) return;
  const hurt = type === 'fieldPoison' ? Math.max(1, 0.2 * monster.hp) : poisonDamage(monster.side, damage);
  monster.hit({ damage: hurt, kind: 'overTime', colour: HIT_COLOUR.poison });
}

/**
 * The effects on one monster. Effects of the same type are merged, except great poison and slows of different strength.
 */
export class Effects {
  readonly #monster: Monster;
  readonly list: Effect[] = [];

  constructor(monster: Monster) {
    this.#monster = monster;
  }

  get stunned(): boolean {
    for (const { type } of this.list) if (type === 'stun' || type === 'paralysis') return true;
    return false;
  }

  add(effect: Effect): void {
    const { list } = this;
    const { type, time } = effect;
    if (type === 'greatPoison') this.#stack(effect);
    else {
      const existing = list.find((one) => one.type === type && one.slow === effect.slow);
      if (!existing) list.push({ ...effect });
      else if (type === 'slow' || type === 'fieldPoison') existing.time = time;
      else if (type !== 'fire') {
        existing.time = Math.max(existing.time, time);
        existing.damage = Math.max(existing.damage ?? 0, effect.damage ?? 0);
      }
    }
    if (type === 'slow') this.#updateSpeed();
  }

  #stack(effect: Effect): void {
    const stacks = this.list.filter(({ type }) => type === 'greatPoison');
    if (stacks.length < MAX_STACKS) this.list.push({ ...effect });
    else {
      let oldest = stacks[0];
      for (const stack of stacks) if (stack.time < oldest.time) oldest = stack;
      oldest.time = effect.time;
      oldest.damage = effect.damage;
    }
  }

  #updateSpeed(): void {
    const monster = this.#monster;
    monster.speed = monster.fullSpeed;
    for (const { slow = 0 } of this.list) monster.speed *= 1 - slow;
  }

  step(): void {
    const { list } = this;
    for (let index = list.length - 1; index >= 0; index--) {
      const effect = list[index];
      effect.time--;
      if (POISONS.includes(effect.type)) dealPoisonDamage(this.#monster, effect);
      // The poison may have killed the monster.
      if (this.#monster.die) return;
      if (effect.time > 0) continue;
      list.splice(index, 1);
      if (effect.type === 'slow') this.#updateSpeed();
    }
  }

  clear(): void {
    this.list.length = 0;
  }
}
