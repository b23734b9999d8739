import type { ListedPiece } from '../../contracts/battlePage.ts';
import { starDetail } from '../../core/cannonKinds.ts';
import { purchasesLeftToday } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import type { GridRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { itemConfig } from '../../data/items.ts';
import type { SoldItem } from '../../shell/items/buyItem.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** Returns the list of the save that contains this type of piece. */
export const listOf = ({ type }: Pick<ListedPiece, 'type'>): GridRecord[] => PlayerInfo.boxData[`haveBoxType${type}`];

/** Returns whether the player still has the piece, and shows an error if not. Call it before charging the player. */
export function ownsPiece(piece: ListedPiece): boolean {
  const owned = listOf(piece).includes(piece.record);
  if (!owned) tip('数据错误，请尝试重启');
  return owned;
}

export const starsOf = (record: GridRecord): number => Math.max(1, decodeNum(starDetail(record.d)!.star));

/** Tells the player that an item is missing, and opens the purchase popup if they have enough diamonds for one. */
export function offerMissingItem(id: SoldItem, count = 1): void {
  const { name, cost = 0 } = itemConfig[id];
  const soldOut = purchasesLeftToday(id) < 1;
  if (!soldOut) tip(`${name}不足`);
  // The purchase popup has its own message for sold-out items.
  if (soldOut || decodeNum(PlayerInfo.userData.diamond) >= cost) Main.open('buyItem', id, count);
}
