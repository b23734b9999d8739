/*
 * Turns a gain into what a cell shows and into a display name. `lookOf` switches on the kind:
 * currencies get fixed icons, items go through `itemLook`, and towers and cannons are drawn as a
 * piece instead of a picture. `nameInSentence` builds on `nameOf` and fills in the currency names
 * that it leaves out.
 */
import { isGod, isStar, kindOf } from '../core/cannonKinds.ts';
import type { Gain } from '../core/gains.ts';
import { goldAmount, isMatchFragment } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { currencyNames } from '../data/gains.ts';
import { ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import { fragmentOf } from '../data/matchSkills.ts';
import { talouName } from '../data/towers.ts';
import { Main } from '../singletons.ts';
import { tierOf } from './crystalStars.ts';
import type { CellContent, Grade } from './itemCell.ts';
import { kindLook } from './pieceView.ts';

/**
 * Drops the first character and reads the rest as a number, so 'x3' gives 3. A missing or
 * unreadable level gives 0.
 */
const gradeOf = (lv: string | undefined): number => Number(lv?.slice(1)) || 0;

/**
 * The order of the checks matters: a fragment such as 9012, shown as `match/tech/12`, would also
 * pass `id > 4100` below.
 */
function itemLook(id: number, lv: string | undefined): Pick<CellContent, 'picture' | 'grade' | 'crystal'> {
  if (isMatchFragment(id)) return { picture: `match/${id > 9000 ? 'tech' : 'skill'}/${id % 100}`, grade: 1 };
  if (id === ITEM.book) return { picture: `item/4201/${gradeOf(lv)}`, grade: 2 };
  if (id > 4100) {
    const crystal = gradeOf(lv);
    const tier = tierOf(crystal);
    // The picture follows the full tier, but the grade is capped: tier 4 still gives grade 2.
    return { picture: `crystal/${id}/${tier}`, grade: Math.min(2, tier) as Grade, crystal };
  }
  return { picture: `item/${id}`, grade: itemConfig[id]?.type ?? 0 };
}

/** Returns how a cell shows something that the player can gain. */
export function lookOf(gain: Gain): CellContent {
  switch (gain.kind) {
    case 'gold':
      return { picture: 'icon/gold', count: NumMath.numToString(goldAmount(gain)) };
    case 'diamond':
      return { picture: 'icon/diamond', grade: 1, count: gain.num };
    case 'gem':
      return { picture: 'icon/gem', grade: 1, count: gain.num };
    case 'item':
      return { ...itemLook(gain.id, gain.lv), count: gain.num };
    case 'tower':
      return { piece: { type: 3, lv: 1, star: 0, d: { t: 0 } }, count: gain.num };
    default: {
      // Cannons are what remains. A star cannon whose gain has no star, or 0, is shown with one.
      const { lv } = kindOf(gain.id);
      // Gods and demons always have five stars, star cannons at least one.
      const star = isGod(lv) ? 5 : isStar(lv) ? gain.star || 1 : 0;
      return { piece: kindLook(gain.id, star), count: gain.num };
    }
  }
}

/** Returns the name to show below a picture. Currencies have none, because their picture is enough. */
export function nameOf(gain: Gain): string | undefined {
  if (gain.kind === 'cannon') return Main.getAttrById(gain.id)?.name;
  if (gain.kind === 'tower') return talouName[0];
  if (gain.kind !== 'item') return undefined;
  // False for ordinary items, which then take their name from the item table, as does a fragment
  // that `fragmentOf` doesn't find.
  const fragment = isMatchFragment(gain.id) && fragmentOf(gain.id);
  return fragment ? `${fragment.name}碎片` : itemConfig[gain.id]?.name;
}

/** Returns the name to use in a sentence, where currencies need one too. */
export function nameInSentence(gain: Gain): string {
  if (gain.kind === 'gold' || gain.kind === 'diamond' || gain.kind === 'gem') return currencyNames[gain.kind];
  return nameOf(gain)!;
}
