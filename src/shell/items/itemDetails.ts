import type { WindowKind } from '../../contracts/windows.ts';
import { held } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { lockedText } from '../../core/features.ts';
import { crystals } from '../../data/crystals.ts';
import { cardOf } from '../../data/monthCards.ts';
import { game, Main } from '../../singletons.ts';
import { ITEM_USES, useItem } from './itemUses.ts';
import { chooseCount, itemView } from './itemView.ts';

/**
 * Whether the window has a use button. Items of which several are needed can be used everywhere, all others only from
 * the bag.
 */
function usable(id: number): boolean {
  const use = ITEM_USES[id];
  if (!use) return false;
  const { piecesPerUse: takes = 1 } = use;
  return held(id) >= takes && (takes > 1 || game.bagNode !== undefined);
}

/** Shows what an item is and how many the player has. `lv` is the grade of crystals and books. */
export const itemDetailsNode: WindowKind<[id: number, lv?: string]> = {
  bundles: ['shared'],
  single: true,
  make(id, lv) {
    if (id in crystals) return void Main.open('crystalDetails', id, Number(lv?.slice(1)) || 0);
    const use = usable(id) ? ITEM_USES[id] : undefined;
    const view = itemView(use ? 'use' : cardOf(id) === undefined ? 'plain' : 'card', id, lv);
    if (!view || !use) return view?.node;
    const { node, parts } = view;
    let count = use.piecesPerUse ?? 1;
    parts.count.active = !use.piecesPerUse;
    parts.takes.active = !parts.count.active;
    if (use.piecesPerUse) {
      parts.takes.icon = `item/${id}`;
      parts.takes.text = `x${use.piecesPerUse}`;
    } else {
      chooseCount(parts.count, {
        first: use.all ? held(id) : 1,
        most: () => held(id),
        full: () => '库存数量不足',
        chosen(chosen) {
          count = chosen;
        },
      });
    }
    const locked = use.waitsFor && lockedText(use.waitsFor);
    if (locked) {
      parts.use.text = locked;
      parts.use.enabled = false;
    }
    parts.use.tapped = () => {
      if (!checkConnect()) node.close(() => useItem(id, count));
    };
    return node;
  },
};
