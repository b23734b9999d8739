import type { Node } from '../engine/node.ts';
import { group, label, sprite } from '../engine/tree.ts';
import { Main } from '../singletons.ts';
import { lookOf } from '../ui/gainLook.ts';
import { RewardCell } from '../ui/rewardCell.ts';
import { onColour } from '../ui/style.ts';

/** Content of a chest: cannons or runes. */
export type ChestGoods = 'pao' | 'stone';

/** Creates a card for a drawn cannon or rune, with the amount at its lower edge. */
export function chestCard(goods: ChestGoods, id: number, size: number, amount = ''): Node {
  if (goods === 'pao') {
    const cell = new RewardCell({ ...lookOf({ kind: 'cannon', id, num: 1 }), count: amount }, size);
    cell.amount.y = -0.6 * size;
    return cell;
  }
  return group(
    '',
    { width: size, height: size },
    sprite('', `rune/slot-full-${Main.getStoneById(id)?.type ?? 0}`, { width: size, height: size }),
    sprite('', `rune/${id}`, { y: 5, scale: (0.84 * size) / 104 }),
    label('', amount, onColour(38), { y: -0.48 * size }),
  ).node;
}
