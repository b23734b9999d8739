import type { BoardTab } from '../../contracts/battlePage.ts';
import { LAST_ORDINARY } from '../../core/cannonKinds.ts';
import type { Cell, GridRecord, MapRecord } from '../../core/records.ts';
import { BOARD_TEXT, MODES } from '../../data/mergeGrid.ts';
import { type Board, gridRecord, listFor, listWith, type Piece, removeFromGrid, tabOf } from './board.ts';
import { mapBoxData_add, mapBoxData_change, mapBoxData_remove, mapBoxData_switch, pieceAt } from './field.ts';
import { canMerge, type Merged, mergeInto, type RandomSource } from './merging.ts';
import { placementRefusal } from './placing.ts';

/** A dragged piece, from the grid or from the field. */
export type Held = (Piece & { from: 'grid' }) | (Piece<MapRecord> & { from: 'map' });

/** The properties of a field cell that matter for a drop. */
export interface DropCell extends Cell {
  isRoad: boolean;
  /** True for a start, the end or a stone. */
  cantSet: boolean;
}

/** Where a piece was dropped: on the field, or in the merge grid, with or without a piece below it. */
export type Target = { on: 'map'; cell: DropCell } | { on: 'grid'; piece?: Piece } | undefined;

export interface DropContext extends RandomSource {
  /** Returns true while the connection is lost, and tells the player about it. */
  offline(): boolean;
  /** Returns whether every road can still reach the end if one cell becomes occupied and another one free. */
  keepsRoadsOpen(taken: Cell, freed?: Cell): boolean;
}

/** A piece that returned from the field to the grid. If its tab isn't shown, its picture flies there. */
export type Returned = Piece & { tab: BoardTab };

export type Outcome =
  /** Nothing changed: the piece flies back. */
  | { kind: 'back' }
  | { kind: 'refused'; text: string }
  /** The dragged piece was merged into the one below it. */
  | { kind: 'merge'; merged: Merged }
  /** The dragged piece was placed on an empty cell. */
  | { kind: 'place' }
  | { kind: 'swap'; returned?: Returned }
  | { kind: 'toGrid'; returned: Returned }
  | { kind: 'toTab'; returned: Returned };

const BACK: Outcome = { kind: 'back' };

/** Returns whether the dragged piece can merge into another one, which is highlighted then. */
export const acceptsMerge = (board: Board, other: Piece, held: Piece): boolean =>
  MODES[board.mode].merges !== 'none' && canMerge(other, held);

/** Returns whether pieces can be placed on this cell in the current mode. */
const isPlaceable = (board: Board, cell: DropCell): boolean =>
  !cell.cantSet && (MODES[board.mode].onRoads || !cell.isRoad);

/** Returns whether the dragged piece can be placed on an empty cell of the field. */
function isFree(board: Board, held: Held, cell: DropCell, context: Pick<DropContext, 'keepsRoadsOpen'>): boolean {
  if (!isPlaceable(board, cell)) return false;
  return !MODES[board.mode].onRoads || context.keepsRoadsOpen(cell, held.from === 'map' ? held.record : undefined);
}

/** Returns whether the dragged piece can be dropped on a cell of the field. The mark under the finger is green then. */
export function acceptsDrop(
  board: Board,
  held: Held,
  cell: DropCell,
  context: Pick<DropContext, 'keepsRoadsOpen'>,
): boolean {
  const standing = pieceAt(board.map, cell);
  if (standing === held.record) return false;
  const other = standing && { type: standing.type, record: standing };
  if (other && canMerge(other, held)) return acceptsMerge(board, other, held);
  if (!standing && !isFree(board, held, cell, context)) return false;
  return held.from === 'map' || placementRefusal(held, board.map, standing) === undefined;
}

function merge(board: Board, held: Held, target: Piece, context: DropContext): Outcome {
  const { lv } = target.record;
  if (MODES[board.mode].merges === 'plain' && lv >= LAST_ORDINARY)
    return { kind: 'refused', text: BOARD_TEXT.editingStar };
  if (lv === LAST_ORDINARY && context.offline()) return BACK;
  if (held.from === 'map') mapBoxData_remove(board.map, held.record);
  else removeFromGrid(board, held.record);
  return { kind: 'merge', merged: mergeInto(target, context) };
}

/** Swaps a piece of the grid with one on the field, which takes its place in the list or goes to its own list. */
function exchange(board: Board, held: Piece, standing: MapRecord): Outcome {
  const piece: Piece = { type: standing.type, record: standing };
  const list = listFor(board, piece);
  if (!list) return BACK;
  const record = gridRecord(board, piece);
  const index = list.indexOf(held.record);
  if (index >= 0) list[index] = record;
  else {
    removeFromGrid(board, held.record);
    list.push(record);
  }
  mapBoxData_change(board.map, held, standing);
  return { kind: 'swap', returned: { type: standing.type, record, tab: tabOf(piece) } };
}

function gridToMap(board: Board, held: Piece, cell: DropCell, standing: MapRecord | undefined): Outcome {
  if (standing) return exchange(board, held, standing);
  removeFromGrid(board, held.record);
  mapBoxData_add(board.map, held, cell);
  return { kind: 'place' };
}

function mapToGrid(board: Board, held: Piece<MapRecord>): Outcome {
  const list = listFor(board, held);
  if (!list) return BACK;
  const record = gridRecord(board, held);
  list.push(record);
  mapBoxData_remove(board.map, held.record);
  const tab = tabOf(held);
  return { kind: tab === board.tab ? 'toGrid' : 'toTab', returned: { type: held.type, record, tab } };
}

/** Swaps two pieces of the grid. Their records are only swapped in modes whose lists aren't sorted automatically. */
function gridToGrid(board: Board, held: GridRecord, other: GridRecord): Outcome {
  if (!MODES[board.mode].saved) {
    const list = listWith(board, held)!;
    const [from, to] = [list.indexOf(held), list.indexOf(other)];
    [list[from], list[to]] = [other, held];
  }
  return { kind: 'swap' };
}

const isListed = (board: Board, { record }: Piece): boolean =>
  listWith(board, record) !== undefined || board.map.includes(record as MapRecord);

/** Handles a drop: changes the lists and returns what has happened. Drops in the forge are handled elsewhere. */
export function drop(board: Board, held: Held, target: Target, context: DropContext): Outcome {
  if (!target) return BACK;
  const standing = target.on === 'map' ? pieceAt(board.map, target.cell) : undefined;
  const other = target.on === 'grid' ? target.piece : standing && { type: standing.type, record: standing };
  if (other?.record === held.record || !isListed(board, held) || (other && !isListed(board, other))) return BACK;

  if (other && acceptsMerge(board, other, held)) return merge(board, held, other, context);
  if (held.from === 'map' && target.on === 'grid') return mapToGrid(board, held);
  if (other && canMerge(other, held)) return BACK;
  if (target.on === 'grid') return other ? gridToGrid(board, held.record, other.record) : BACK;
  if (!standing && !isPlaceable(board, target.cell)) return BACK;
  // This reason applies to every cell, so the player has to see it before any problem with the roads.
  const text = held.from === 'grid' && placementRefusal(held, board.map, standing);
  if (text) return { kind: 'refused', text };
  if (!standing && !isFree(board, held, target.cell, context)) return BACK;
  if (held.from === 'grid') return gridToMap(board, held, target.cell, standing);
  mapBoxData_switch(board.map, held.record, target.cell);
  return { kind: standing ? 'swap' : 'place' };
}
