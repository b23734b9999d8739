import { addBagItemById, held } from '../../core/bag.ts';
import { checkSamePaoType } from '../../core/cannonRules.ts';
import { type Cost, canPay, spend } from '../../core/costs.ts';
import { equipStrToList } from '../../core/crystals.ts';
import { encodeNum } from '../../core/encoding.ts';
import { grant } from '../../core/gains.ts';
import { isGod } from '../../core/kinds.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { ITEM } from '../../data/itemIds.ts';
import { game } from '../../singletons.ts';
import { goldSpentOn } from './levels.ts';
import { refundOrb } from './orbs.ts';
import { refuse, requireCannon, type StarCannon, saveCannon, starCannons } from './owned.ts';

export const MAX_STARS = 13;

/** A material for a star upgrade: `count` cannons with exactly `star` stars. */
export interface MaterialRequirement {
  /** `kind`: the same cannon. `line`: the same class (light, shadow, god or demon). `any`: all but gods and demons. */
  of: 'kind' | 'line' | 'any';
  star: number;
  count: number;
}

const need =
  (of: MaterialRequirement['of']) =>
  (star: number, count = 1): MaterialRequirement => ({ of, star, count });
const kind = need('kind');
const line = need('line');
const any = need('any');

/** Star count at which `NEEDS` and `SCROLLS` begin. Below it, a star costs one equal cannon. */
const FIRST = 5;
const NEEDS = {
  stars: [
    [kind(5)],
    [kind(5), line(5)],
    [kind(5), line(5, 3)],
    [kind(6), line(5, 3)],
    [kind(7), line(5, 3), any(6)],
    [kind(8), line(5, 3), line(6)],
    [line(5, 3), any(9)],
    [kind(6), line(5, 3), any(9)],
  ],
  gods: [
    [kind(5)],
    [line(5), any(5)],
    [line(5), any(5, 3)],
    [kind(6), any(5, 3)],
    [any(5, 3), line(6), any(7)],
    [line(6), any(5, 3), any(8)],
    [line(5), any(5, 2), any(9)],
    [kind(6), any(5, 3), any(9)],
  ],
};
/** Price of the next star in breakthrough scrolls. */
const SCROLLS = [1, 2, 4, 8, 16, 30, 45, 60];

export const materialsFor = ({ lv, star }: StarCannon): readonly MaterialRequirement[] =>
  NEEDS[isGod(lv) ? 'gods' : 'stars'][star - FIRST] ?? [kind(star)];

export const scrollsFor = (star: number): number => SCROLLS[star - FIRST] ?? 0;

/** Returns whether `other` can serve as this material for an upgrade of `raised`. */
export function isMaterialFor({ of, star }: MaterialRequirement, raised: StarCannon, other: StarCannon): boolean {
  if (other.d === raised.d || other.star !== star) return false;
  if (of === 'any') return !isGod(other.lv);
  if (of === 'line') return checkSamePaoType(raised.type, raised.lv, other.type, other.lv);
  return other.type === raised.type && other.lv === raised.lv;
}

/** Returns whether the player has everything for the next star. No cannon counts for two requirements. */
export function canGainStar(cannon: StarCannon, all: readonly StarCannon[]): boolean {
  if (cannon.star >= MAX_STARS || scrollsFor(cannon.star) > held(ITEM.scroll)) return false;
  const taken = new Set<StarCannon>();
  return materialsFor(cannon).every((one) => {
    const found = all.filter((other) => !taken.has(other) && isMaterialFor(one, cannon, other)).slice(0, one.count);
    for (const other of found) taken.add(other);
    return found.length === one.count;
  });
}

/** The selected cannons for each requirement. */
export type SelectedMaterials = readonly (readonly StarCannonRecord[])[];

/**
 * Removes a cannon that was used as material. Returns its gold, crystals and books to the player, but not what was
 * spent on talent and pedestal.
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
export function gainStar(detail: StarCannonRecord, chosen: SelectedMaterials): string | false {
  const cannon = requireCannon(detail);
  if (!cannon) return false;
  if (cannon.star >= MAX_STARS) return refuse('星级已满');
  const scrolls: Cost = { kind: 'item', id: ITEM.scroll, num: scrollsFor(cannon.star) };
  if (!canPay(scrolls)) return refuse('突破卷轴不足，可前往神秘商店购买');
  const all = starCannons();
  const needs = materialsFor(cannon);
  const materials = needs.map((one, index) =>
    all.filter((other) => chosen[index]?.includes(other.d) && isMaterialFor(one, cannon, other)),
  );
  const full = needs.every(({ count }, index) => materials[index].length === count && chosen[index].length === count);
  const eaten = new Set(materials.flat());
  if (!full || eaten.size !== materials.flat().length) return refuse('升星材料不足');
  spend(scrolls);

  detail.star = encodeNum(cannon.star + 1);
  const back = [...eaten].map(consumeMaterial);
  saveCannon(detail);
  const words = [
    back.some(({ gold }) => gold) && '升级金币',
    back.some(({ crystals }) => crystals) && '装备',
    back.some(({ books }) => books) && '古书残卷',
  ].filter(Boolean);
  return words.length > 0 ? `已返还材料的${words.join('、')}` : '';
}
