import type { FieldPiece } from '../../contracts/board.ts';
import { refreshGods } from './gods.ts';
import { isCannon } from './gun.ts';
import { clearPiece, placePiece, refreshCannon } from './guns.ts';
import type { Battle, Field, MapCell } from './model.ts';
import { removeOrbs, setOrbs } from './orbs.ts';

/** All that stands on the field, taken together. */

/** Computes the attributes of all cannons anew, or of those of one kind. */
export function refreshCannons(battle: Battle, id?: number): void {
  for (const cell of battle.field.list)
    if (cell.isPao && (id === undefined || cell.id === id)) refreshCannon(battle, cell);
}

/** To be called when a god or demon may have come or gone. */
export function heedGods(battle: Battle): void {
  if (refreshGods(battle)) refreshCannons(battle);
}

/** Puts a piece on a cell in place of what stood there; false when there is no such piece. */
export function putPiece(battle: Battle, cell: MapCell, piece: FieldPiece): boolean {
  const placed = placePiece(battle, cell, piece);
  heedGods(battle);
  return placed;
}

export function takePiece(battle: Battle, cell: MapCell): void {
  clearPiece(battle, cell);
  heedGods(battle);
}

export function removeRings(battle: Battle): void {
  for (const cell of battle.field.list) removeOrbs(battle, cell);
}

/** Every cannon that has a ring of orbs wears it again. */
export function returnRings(battle: Battle): void {
  for (const cell of battle.field.list) if (isCannon(cell)) setOrbs(battle, cell);
}

/** The cell of the star cannon with this serial number. */
export const cellOfSerial = ({ list }: Field, serial: number): MapCell | undefined =>
  list.find(({ isPao, d }) => isPao && d && 'i' in d && d.i === serial);
