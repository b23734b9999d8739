import type { WindowKind } from '../../contracts/windows.ts';
import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { lockedText } from '../../core/features.ts';
import { crystals } from '../../data/crystals.ts';
import { cardOf } from '../../data/monthCards.ts';
import { game, Main } from '../../singletons.ts';
import { ITEM_USES, type ItemUse, useItem } from './itemUses.ts';
import { chooseCount, itemView } from './itemView.ts';

/**
 * Returns how an item can be used from this window, if it can. Items of which several are needed can be used
 * everywhere, all others only from the bag.
 */
function availableUse(id: number): ItemUse | undefined {
  const use = ITEM_USES[id];
  if (!use) return undefined;
  const { piecesPerUse = 1 } = use;
  const isFromBag = game.bagNode !== undefined;
  return itemCount(id) >= piecesPerUse && (piecesPerUse > 1 || isFromBag) ? use : undefined;
}

/** Shows what an item is and how many the player has. `lv` is the grade of crystals and books. */
export const itemDetailsNode: WindowKind<[id: number, lv?: string]> = {
  bundles: ['shared'],
  single: true,
  make(id, lv) {
    if (id in crystals) {
      Main.open('crystalDetails', id, Number(lv?.slice(1)) || 0);
      return undefined;
    }
    const use = availableUse(id);
    if (!use) return itemView(cardOf(id) === undefined ? 'plain' : 'card', id, lv)?.node;
    const view = itemView('use', id, lv);
    if (!view) return undefined;
    const { node, parts } = view;
    let count = use.piecesPerUse ?? 1;
    parts.count.active = !use.piecesPerUse;
    parts.consumed.active = !parts.count.active;
    if (use.piecesPerUse) {
      parts.consumed.icon = `item/${id}`;
      parts.consumed.text = `x${use.piecesPerUse}`;
    } else {
      chooseCount(parts.count, {
        first: use.all ? itemCount(id) : 1,
        max: () => itemCount(id),
        limitText: () => '库存数量不足',
        onChange(chosen) {
          count = chosen;
        },
      });
    }
    const locked = use.requires && lockedText(use.requires);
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
