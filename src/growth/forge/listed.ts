import type { ListedPiece } from '../../contracts/board.ts';
import { leftToday } from '../../core/costs.ts';
import { decodeNum } from '../../core/encoding.ts';
import { starDetail } from '../../core/kinds.ts';
import type { GridRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { itemConfig } from '../../data/items.ts';
import type { SoldItem } from '../../shell/items/buyItem.ts';
import { Main, PlayerInfo } from '../../singletons.ts';

/** The player's list that a piece of the grid lies in. */
export const listOf = ({ type }: Pick<ListedPiece, 'type'>): GridRecord[] => PlayerInfo.boxData[`haveBoxType${type}`];

/** Whether the record still lies there: nothing is paid for a piece that has gone. */
export function isListed(piece: ListedPiece): boolean {
  const there = listOf(piece).includes(piece.record);
  if (!there) tip('数据错误，请尝试重启');
  return there;
}

export const starsOf = (record: GridRecord): number => Math.max(1, decodeNum(starDetail(record.d)!.star));

/** Hammers or dew are missing: says so, and sells as many to whoever can pay. */
export function sellMissing(id: SoldItem, count = 1): void {
  const { name, cost = 0 } = itemConfig[id];
  const soldOut = leftToday(id) < 1;
  if (!soldOut) tip(`${name}不足`);
  // Of what is sold out it says so itself.
  if (soldOut || decodeNum(PlayerInfo.userData.diamond) >= cost) Main.open('buyItem', id, count);
}
