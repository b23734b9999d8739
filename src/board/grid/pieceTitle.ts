/*
 * Builds the title of a piece: type 3 is named by its detail, other types by an attribute lookup.
 */
import type { TowerRecord } from '../../core/records.ts';
import { Global, Main } from '../../singletons.ts';
import type { Piece } from '../rules/board.ts';
import { starsOf, strengthOf } from '../rules/merging.ts';

/** Name and level, as a tap on a piece tells them. */
export function pieceTitle(piece: Piece): string {
  const { type, record } = piece;
  if (type === 3) return `${Global.talouName[(record.d as TowerRecord).t]} ${record.lv}级`;
  // Type 2 at lv 5 looks up 205; without an entry the name stays empty.
  const name = Main.getAttrById(100 * type + record.lv)?.name ?? '';
  const stars = starsOf(piece);
  return stars > 0 ? `${name} ${stars}星 ${strengthOf(record)}级` : `${name} ${record.lv}级`;
}
