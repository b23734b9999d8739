import type { FieldPiece } from '../../contracts/battlePage.ts';
import { clearPiece, placePiece, refreshCannon } from './cellPieces.ts';
import { refreshGods } from './gods.ts';
import { isCannon } from './gun.ts';
import type { Battle, Field, MapCell } from './model.ts';
import { setOrbs } from './orbs.ts';

/** Functions for all pieces on the field, and for changes that can affect the other pieces. */

/** Recalculates the attributes of all cannons, or only of those with the given id. */
export function refreshCannons(battle: Battle, id?: number): void {
  for (const cell of battle.field.list)
    if (cell.isPao && (id === undefined || cell.id === id)) refreshCannon(battle, cell);
}

/** Updates the buffs of gods and demons. Has to be called after one may have been placed or removed. */
export function updateGodBuffs(battle: Battle): void {
  if (refreshGods(battle)) refreshCannons(battle);
}

/** Places a piece like `placePiece`, and updates the buffs of gods and demons. */
export function putPiece(battle: Battle, cell: MapCell, piece: FieldPiece): boolean {
  const placed = placePiece(battle, cell, piece);
  updateGodBuffs(battle);
  return placed;
}

/** Removes a piece like `clearPiece`, and updates the buffs of gods and demons. */
export function removePiece(battle: Battle, cell: MapCell): void {
  clearPiece(battle, cell);
  updateGodBuffs(battle);
}

/** Restores the orbs of all cannons. */
export function restoreAllOrbs(battle: Battle): void {
  for (const cell of battle.field.list) if (isCannon(cell)) setOrbs(battle, cell);
}

/** Returns the cell of the star cannon with this serial number. */
export const findStarCannon = ({ list }: Field, serial: number): MapCell | undefined =>
  list.find(({ isPao, d }) => isPao && d && 'i' in d && d.i === serial);
