import { matchTechs, TECH } from '../../data/matchSkills.ts';
import type { Cannon } from './cannon.ts';
import { type Entry, helpersOf, TECH_SLOTS } from './entry.ts';
import type { Side } from './side.ts';

/** Technologies rise with silver. Each of them may carry a helper, which does the same thing with less strength. */

export const TOP_LEVEL = 10;

/** A technology of a side: its level is its own, or that of the one that it helps. */
interface Carried {
  host: number;
  share: number;
}

/** Of the helper in a slot, from the first on. */
export const shareOf = (slot: number): number => 0.1 + 0.05 * slot;

const own =
  (measure: (cannon: Cannon) => void) =>
  (side: Side): void => {
    for (const cannon of side.grid.cannons()) measure(cannon);
  };
const others = (measure: (cannon: Cannon) => void) => (side: Side) => own(measure)(side.other);

/** What a new level changes at once; all else is read when it is needed. */
const AT_RISE: Readonly<Record<number, (side: Side, share: number) => void>> = {
  [TECH.stagnation]: (side, share) => side.other.skills.shift(0.04 * share, 'slowed'),
  [TECH.gunpowder]: own((cannon) => cannon.measureBase()),
  [TECH.haste]: own((cannon) => cannon.measureInterval()),
  [TECH.reason]: (side, share) => side.skills.shift(-0.05 * share, 'hastened'),
  [TECH.fury]: own((cannon) => cannon.measureCritRate()),
  [TECH.sunChase]: own((cannon) => cannon.measureReach()),
  [TECH.smog]: others((cannon) => cannon.measureReach()),
  [TECH.dullness]: others((cannon) => cannon.measureInterval()),
  [TECH.musket](side, share) {
    side.gunBonus += 0.05 * share;
  },
  [TECH.hunt](side, share) {
    side.huntBonus += 0.1 * share;
  },
  [TECH.wildDance]: own((cannon) => cannon.measureCritical()),
  [TECH.focus](side, share) {
    side.exclusiveRate += 0.01 * share;
  },
};

export class Techs {
  readonly #side: Side;
  /** By slot; 0 where there is none. */
  readonly slots: readonly number[];
  readonly helpers: readonly number[];
  readonly #levels: number[] = [];
  readonly #carried: (Carried | undefined)[] = [];
  /** Two that rise together the next time. */
  linked: readonly number[] = [];

  constructor(side: Side, { bd, zz }: Entry) {
    this.#side = side;
    this.slots = Array.from({ length: TECH_SLOTS }, (_, slot) => bd[slot] ?? 0);
    for (const id of this.slots) if (id) this.#levels[id] = 0;
    const helpers = helpersOf(zz);
    this.helpers = helpers.map((id, slot) => (id && this.slots[slot] && !this.slots.includes(id) ? id : 0));
    for (const [slot, id] of this.helpers.entries()) {
      if (id) this.#carried[id] = { host: this.slots[slot], share: shareOf(slot) };
    }
  }

  owns(id: number): boolean {
    return this.#levels[id] !== undefined;
  }

  level(id: number): number {
    return this.#levels[id] ?? this.#levels[this.#carried[id]?.host ?? 0] ?? 0;
  }

  share(id: number): number {
    return this.#carried[id]?.share ?? 1;
  }

  /** Silver for the next level; of two linked ones the lower price. */
  price(id: number): number {
    const single = (one: number) => matchTechs[one].cost + this.level(one) * matchTechs[one].step;
    return this.linked.includes(id) ? Math.min(...this.linked.map(single)) : single(id);
  }

  canRise(id: number): boolean {
    return this.owns(id) && this.level(id) < TOP_LEVEL && this.#side.silver >= this.price(id);
  }

  rise(id: number): void {
    if (!this.canRise(id)) return;
    const price = this.price(id);
    const { linked } = this;
    const partner = linked.includes(id) ? linked.find((one) => one !== id) : undefined;
    this.#raise(id);
    if (partner !== undefined) {
      this.linked = [];
      this.#raise(partner);
    }
    this.#side.pay(price);
    this.#side.match.say.raised(this.#side, id, partner !== undefined);
  }

  #raise(id: number): void {
    if (this.level(id) >= TOP_LEVEL) return;
    this.#levels[id]++;
    AT_RISE[id]?.(this.#side, 1);
    const helper = this.helpers[this.slots.indexOf(id)];
    if (helper) AT_RISE[helper]?.(this.#side, this.share(helper));
  }
}
