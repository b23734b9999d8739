import type { Cell, MapRecord } from '../../core/records.ts';
import type { Piece } from './board.ts';

/** Functions for the list of pieces on the field. It has at most one record per cell. */

const isAt =
  ({ x, y }: Cell) =>
  (record: Cell): boolean =>
    record.x === x && record.y === y;

export const pieceAt = (map: readonly MapRecord[], cell: Cell): MapRecord | undefined => map.find(isAt(cell));

function mapRecord({ type, record: { lv, d } }: Piece, { x, y }: Cell): MapRecord {
  return { type, lv, x, y, ...(d && { d }) };
}

export function mapBoxData_add(map: MapRecord[], piece: Piece, cell: Cell): void {
  map.push(mapRecord(piece, cell));
}

/** Replaces the piece on a cell. Does nothing if the cell is empty. */
export function mapBoxData_change(map: MapRecord[], piece: Piece, cell: Cell): void {
  const index = map.findIndex(isAt(cell));
  if (index >= 0) map[index] = mapRecord(piece, cell);
}

/** Swaps the pieces on two cells. If one of the cells is empty, the piece just moves there. */
export function mapBoxData_switch(map: readonly MapRecord[], from: Cell, to: Cell): void {
  const here = { x: from.x, y: from.y };
  const there = { x: to.x, y: to.y };
  for (const record of map) {
    if (isAt(here)(record)) Object.assign(record, there);
    else if (isAt(there)(record)) Object.assign(record, here);
  }
}

export function mapBoxData_remove(map: MapRecord[], cell: Cell): void {
  const index = map.findIndex(isAt(cell));
  if (index >= 0) map.splice(index, 1);
}
