import { matchTechs, TECH } from '../../data/matchSkills.ts';
import type { Cannon } from './cannon.ts';
import { type Entry, helpersOf, TECH_SLOTS } from './entry.ts';
import type { Side } from './side.ts';

/**
 * Technologies are upgraded with silver during a match. Each can have a helper: a second technology that shares its
 * level but has a weaker effect.
 */

export const MAX_TECH_LEVEL = 10;

/** A helper technology: `host` determines its level, `share` is its strength from 0 to 1. */
interface Helper {
  host: number;
  share: number;
}

/** Returns the strength of the helper in a slot. Slots count from 0. */
export const helperShare = (slot: number): number => 0.1 + 0.05 * slot;

const forOwnCannons =
  (update: (cannon: Cannon) => void) =>
  (side: Side): void => {
    for (const cannon of side.grid.cannons()) update(cannon);
  };
const forOpponentCannons = (update: (cannon: Cannon) => void) => (side: Side) => forOwnCannons(update)(side.other);

/** Immediate effects of a new level. All other technologies are read when they are needed. */
const ON_UPGRADE: Readonly<Record<number, (side: Side, share: number) => void>> = {
  [TECH.stagnation]: (side, share) => side.other.skills.changeCooldowns(0.04 * share, 'slowLevels'),
  [TECH.gunpowder]: forOwnCannons((cannon) => cannon.updateBaseDamage()),
  [TECH.haste]: forOwnCannons((cannon) => cannon.updateInterval()),
  [TECH.reason]: (side, share) => side.skills.changeCooldowns(-0.05 * share, 'hasteLevels'),
  [TECH.fury]: forOwnCannons((cannon) => cannon.updateCritRate()),
  [TECH.sunChase]: forOwnCannons((cannon) => cannon.updateReach()),
  [TECH.smog]: forOpponentCannons((cannon) => cannon.updateReach()),
  [TECH.dullness]: forOpponentCannons((cannon) => cannon.updateInterval()),
  [TECH.musket](side, share) {
    side.gunBonus += 0.05 * share;
  },
  [TECH.hunt](side, share) {
    side.huntBonus += 0.1 * share;
  },
  [TECH.wildDance]: forOwnCannons((cannon) => cannon.updateCritical()),
  [TECH.focus](side, share) {
    side.exclusiveRate += 0.01 * share;
  },
};

export class Techs {
  readonly #side: Side;
  /** Ids by slot, 0 for an empty slot. */
  readonly slots: readonly number[];
  readonly helpers: readonly number[];
  readonly #levels: number[] = [];
  readonly #helpersById: (Helper | undefined)[] = [];
  /** Two technologies that 合纵 has linked: the next upgrade of one also upgrades the other. */
  linked: readonly number[] = [];

  constructor(side: Side, { bd, zz }: Entry) {
    this.#side = side;
    this.slots = Array.from({ length: TECH_SLOTS }, (_, slot) => bd[slot] ?? 0);
    for (const id of this.slots) if (id) this.#levels[id] = 0;
    const helpers = helpersOf(zz);
    this.helpers = helpers.map((id, slot) => (id && this.slots[slot] && !this.slots.includes(id) ? id : 0));
    for (const [slot, id] of this.helpers.entries()) {
      if (id) this.#helpersById[id] = { host: this.slots[slot], share: helperShare(slot) };
    }
  }

  owns(id: number): boolean {
    return this.#levels[id] !== undefined;
  }

  level(id: number): number {
    return this.#levels[id] ?? this.#levels[this.#helpersById[id]?.host ?? 0] ?? 0;
  }

  share(id: number): number {
    return this.#helpersById[id]?.share ?? 1;
  }

  /** Returns the silver for the next level. Linked technologies cost the lower of their two prices. */
  price(id: number): number {
    const single = (one: number) => matchTechs[one].cost + this.level(one) * matchTechs[one].step;
    return this.linked.includes(id) ? Math.min(...this.linked.map(single)) : single(id);
  }

  canUpgrade(id: number): boolean {
    return this.owns(id) && this.level(id) < MAX_TECH_LEVEL && this.#side.silver >= this.price(id);
  }

  upgrade(id: number): void {
    if (!this.canUpgrade(id)) return;
    const price = this.price(id);
    const { linked } = this;
    const partner = linked.includes(id) ? linked.find((one) => one !== id) : undefined;
    this.#addLevel(id);
    if (partner !== undefined) {
      this.linked = [];
      this.#addLevel(partner);
    }
    this.#side.pay(price);
    this.#side.match.events.techUpgraded(this.#side, id, partner !== undefined);
  }

  #addLevel(id: number): void {
    if (this.level(id) >= MAX_TECH_LEVEL) return;
    this.#levels[id]++;
    ON_UPGRADE[id]?.(this.#side, 1);
    const helper = this.helpers[this.slots.indexOf(id)];
    if (helper) ON_UPGRADE[helper]?.(this.#side, this.share(helper));
  }
}
