import type { Cell, MapRecord } from '../../core/records.ts';
import type { Piece } from './board.ts';

/** The list of what stands on the field. It holds at most one record for a cell. */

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

/** Puts a piece in the place of the one that stands there; does nothing on an empty cell. */
export function mapBoxData_change(map: MapRecord[], piece: Piece, cell: Cell): void {
  const index = map.findIndex(isAt(cell));
  if (index >= 0) map[index] = mapRecord(piece, cell);
}

/** Whatever stands on either cell goes to the other: a swap, or a move when one is empty. */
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
