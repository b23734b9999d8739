import { addBagItemById, itemCount } from '../../core/bag.ts';
import { isGod } from '../../core/cannonKinds.ts';
import { checkSamePaoType } from '../../core/cannonRules.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { equipStrToList } from '../../core/crystals.ts';
import { encodeNum } from '../../core/encoding.ts';
import { grant } from '../../core/gains.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import { game } from '../../singletons.ts';
import { refuse } from '../refuse.ts';
import { goldSpentOn } from './levels.ts';
import { refundOrb } from './orbs.ts';
import { requireCannon, type StarCannon, saveCannon, starCannons } from './starCannons.ts';

export const MAX_STARS = 13;

/** A material for a star upgrade: `count` cannons with exactly `star` stars. */
export interface MaterialRequirement {
  /** `same`: the same cannon. `class`: the same class (light, shadow, god or demon). `any`: all but gods and demons. */
  accepts: 'same' | 'class' | 'any';
  star: number;
  count: number;
}

const same = (star: number, count = 1): MaterialRequirement => ({ accepts: 'same', star, count });
const ofClass = (star: number, count = 1): MaterialRequirement => ({ accepts: 'class', star, count });
const any = (star: number, count = 1): MaterialRequirement => ({ accepts: 'any', star, count });

/** Star count at which `MATERIALS` and `SCROLLS` begin. Below it, a star costs one equal cannon. */
const FIRST = 5;
/** Materials for the next star. */
const MATERIALS = {
  stars: [
    [same(5)],
    [same(5), ofClass(5)],
    [same(5), ofClass(5, 3)],
    [same(6), ofClass(5, 3)],
    [same(7), ofClass(5, 3), any(6)],
    [same(8), ofClass(5, 3), ofClass(6)],
    [ofClass(5, 3), any(9)],
    [same(6), ofClass(5, 3), any(9)],
  ],
  gods: [
    [same(5)],
    [ofClass(5), any(5)],
    [ofClass(5), any(5, 3)],
    [same(6), any(5, 3)],
    [any(5, 3), ofClass(6), any(7)],
    [ofClass(6), any(5, 3), any(8)],
    [ofClass(5), any(5, 2), any(9)],
    [same(6), any(5, 3), any(9)],
  ],
};
/** Breakthrough scrolls for the next star. */
const SCROLLS = [1, 2, 4, 8, 16, 30, 45, 60];

export const materialsFor = ({ lv, star }: StarCannon): readonly MaterialRequirement[] =>
  MATERIALS[isGod(lv) ? 'gods' : 'stars'][star - FIRST] ?? [same(star)];

export const scrollsFor = (star: number): number => SCROLLS[star - FIRST] ?? 0;

/** Returns whether `other` meets this requirement for an upgrade of `cannon`. */
export function meets({ accepts, star }: MaterialRequirement, cannon: StarCannon, other: StarCannon): boolean {
  if (other.d === cannon.d || other.star !== star) return false;
  if (accepts === 'any') return !isGod(other.lv);
  if (accepts === 'class') return checkSamePaoType(cannon.type, cannon.lv, other.type, other.lv);
  return other.type === cannon.type && other.lv === cannon.lv;
}

/** Returns whether the player has everything for the next star. No cannon counts for two requirements. */
export function canGainStar(cannon: StarCannon, all: readonly StarCannon[]): boolean {
  if (cannon.star >= MAX_STARS || scrollsFor(cannon.star) > itemCount(ITEM.scroll)) return false;
  const used = new Set<StarCannon>();
  return materialsFor(cannon).every((requirement) => {
    const available = all.filter((other) => !used.has(other) && meets(requirement, cannon, other));
    const selected = available.slice(0, requirement.count);
    for (const other of selected) used.add(other);
    return selected.length === requirement.count;
  });
}

/** The selected cannons for each requirement. */
type SelectedMaterials = readonly (readonly StarCannonRecord[])[];

/**
 * Removes a cannon that was used as material. Refunds its gold, crystals and books, but not what was spent on talent
 * and pedestal. Returns what the player has received.
 */
function consumeMaterial(material: StarCannon): { gold: boolean; crystals: boolean; books: boolean } {
  const { d, strength } = material;
  const crystals = equipStrToList(d.eq);
  if (strength > 1) grant([{ kind: 'gold', num: goldSpentOn(material) }]);
  for (const { id, lv } of crystals) addBagItemById('equips', id, 1, `a${lv}`);
  const books = refundOrb(d);
  game.removePaoById(d.i);
  return { gold: strength > 1, crystals: crystals.length > 0, books };
}

/**
 * Adds a star and consumes the selected cannons and the scrolls. Returns a message about the refunded items, which may
 * be empty, or false if the upgrade failed.
 */
export function gainStar(detail: StarCannonRecord, selected: SelectedMaterials): string | false {
  const cannon = requireCannon(detail);
  if (!cannon) return false;
  if (cannon.star >= MAX_STARS) return refuse('星级已满');
  const scrolls: Cost = { kind: 'item', id: ITEM.scroll, num: scrollsFor(cannon.star) };
  if (!canPay(scrolls)) return refuse('突破卷轴不足，可前往神秘商店购买');
  const all = starCannons();
  const requirements = materialsFor(cannon);
  const materials = requirements.map((requirement, index) =>
    all.filter((other) => selected[index]?.includes(other.d) && meets(requirement, cannon, other)),
  );
  const isComplete = requirements.every(
    ({ count }, index) => materials[index].length === count && selected[index].length === count,
  );
  // A cannon that was selected for two requirements counts only once.
  const consumed = new Set(materials.flat());
  if (!isComplete || consumed.size !== materials.flat().length) return refuse('升星材料不足');
  spend(scrolls);

  detail.star = encodeNum(cannon.star + 1);
  const refunds = [...consumed].map(consumeMaterial);
  saveCannon(detail);
  const refunded = [
    refunds.some(({ gold }) => gold) && '升级金币',
    refunds.some(({ crystals }) => crystals) && '装备',
    refunds.some(({ books }) => books) && '古书残卷',
  ].filter(Boolean);
  return refunded.length > 0 ? `已返还材料的${refunded.join('、')}` : '';
}
