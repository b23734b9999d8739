import type { BoardTab } from '../../contracts/board.ts';
import { LAST_ORDINARY } from '../../core/kinds.ts';
import type { Cell, GridRecord, MapRecord } from '../../core/records.ts';
import { BOARD_TEXT, MODES } from '../../data/board.ts';
import { type Board, gridRecord, homeOf, listWith, type Piece, removeFromGrid, tabOf } from './board.ts';
import { mapBoxData_add, mapBoxData_change, mapBoxData_remove, mapBoxData_switch, pieceAt } from './field.ts';
import { canMerge, type Draws, type Merged, mergeInto } from './merging.ts';
import { placementRefusal } from './placing.ts';

export type Held = (Piece & { from: 'grid' }) | (Piece<MapRecord> & { from: 'map' });

/** A cell of the field as the rules see it. */
export interface Ground extends Cell {
  isRoad: boolean;
  /** Start, end or stone. */
  cantSet: boolean;
}

/** Where the finger let go: on the field, or on the grid with or without a piece beneath. */
export type Target = { on: 'map'; cell: Ground } | { on: 'grid'; piece?: Piece } | undefined;

export interface DropWorld extends Draws {
  /** True while the connection is lost, after telling the player. */
  offline(): boolean;
  /** Whether every road still reaches the end with one cell taken and another given free. */
  roadsHold(taken: Cell, freed?: Cell): boolean;
}

/** A piece that left the field for the grid. Its picture flies to its tab when another one is shown. */
export type Returned = Piece & { tab: BoardTab };

export type Outcome =
  /** Nothing changed: the piece flies back. */
  | { kind: 'back' }
  | { kind: 'refused'; text: string }
  /** The held piece is gone, the one beneath has grown. */
  | { kind: 'merge'; merged: Merged }
  /** The held piece stands on a cell that was empty. */
  | { kind: 'place' }
  | { kind: 'swap'; returned?: Returned }
  | { kind: 'toGrid'; returned: Returned }
  | { kind: 'toTab'; returned: Returned };

const BACK: Outcome = { kind: 'back' };

/** Whether the held piece could merge into another one; such pieces glow while it is dragged. */
export const takesHeld = (board: Board, other: Piece, held: Piece): boolean =>
  MODES[board.mode].merges !== 'none' && canMerge(other, held);

/** Whether pieces may stand on a cell at all. */
const isGround = (board: Board, cell: Ground): boolean => !cell.cantSet && (MODES[board.mode].onRoads || !cell.isRoad);

/** Whether an empty cell of the field would take the held piece. */
function isFree(board: Board, held: Held, cell: Ground, world: Pick<DropWorld, 'roadsHold'>): boolean {
  if (!isGround(board, cell)) return false;
  return !MODES[board.mode].onRoads || world.roadsHold(cell, held.from === 'map' ? held.record : undefined);
}

/** Whether a drop on a cell of the field would change anything; the mark beneath the finger is green then. */
export function wouldTake(board: Board, held: Held, cell: Ground, world: Pick<DropWorld, 'roadsHold'>): boolean {
  const standing = pieceAt(board.map, cell);
  if (standing === held.record) return false;
  const other = standing && { type: standing.type, record: standing };
  if (other && canMerge(other, held)) return takesHeld(board, other, held);
  if (!standing && !isFree(board, held, cell, world)) return false;
  return held.from === 'map' || placementRefusal(held, board.map, standing) === undefined;
}

function merge(board: Board, held: Held, target: Piece, world: DropWorld): Outcome {
  const { lv } = target.record;
  if (MODES[board.mode].merges === 'plain' && lv >= LAST_ORDINARY)
    return { kind: 'refused', text: BOARD_TEXT.editingStar };
  if (lv === LAST_ORDINARY && world.offline()) return BACK;
  if (held.from === 'map') mapBoxData_remove(board.map, held.record);
  else removeFromGrid(board, held.record);
  return { kind: 'merge', merged: mergeInto(target, world) };
}

/** The piece that stood on the field takes the held one's place, or goes to the list it belongs to. */
function exchange(board: Board, held: Piece, standing: MapRecord): Outcome {
  const piece: Piece = { type: standing.type, record: standing };
  const home = homeOf(board, piece);
  if (!home) return BACK;
  const record = gridRecord(board, piece);
  const place = home.indexOf(held.record);
  if (place >= 0) home[place] = record;
  else {
    removeFromGrid(board, held.record);
    home.push(record);
  }
  mapBoxData_change(board.map, held, standing);
  return { kind: 'swap', returned: { type: standing.type, record, tab: tabOf(piece) } };
}

function gridToMap(board: Board, held: Piece, cell: Ground, standing: MapRecord | undefined): Outcome {
  if (standing) return exchange(board, held, standing);
  removeFromGrid(board, held.record);
  mapBoxData_add(board.map, held, cell);
  return { kind: 'place' };
}

function mapToGrid(board: Board, held: Piece<MapRecord>): Outcome {
  const home = homeOf(board, held);
  if (!home) return BACK;
  const record = gridRecord(board, held);
  home.push(record);
  mapBoxData_remove(board.map, held.record);
  const tab = tabOf(held);
  return { kind: tab === board.tab ? 'toGrid' : 'toTab', returned: { type: held.type, record, tab } };
}

/** The two change places on the screen, and in their list where that is in the order of the screen. */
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

/** Decides every drop outside the forge room, and changes the lists accordingly. */
export function drop(board: Board, held: Held, target: Target, world: DropWorld): Outcome {
  if (!target) return BACK;
  const standing = target.on === 'map' ? pieceAt(board.map, target.cell) : undefined;
  const other = target.on === 'grid' ? target.piece : standing && { type: standing.type, record: standing };
  if (other?.record === held.record || !isListed(board, held) || (other && !isListed(board, other))) return BACK;

  if (other && takesHeld(board, other, held)) return merge(board, held, other, world);
  if (held.from === 'map' && target.on === 'grid') return mapToGrid(board, held);
  if (other && canMerge(other, held)) return BACK;
  if (target.on === 'grid') return other ? gridToGrid(board, held.record, other.record) : BACK;
  if (!standing && !isGround(board, target.cell)) return BACK;
  // No other cell would take it either: he hears that before anything about the road.
  const text = held.from === 'grid' && placementRefusal(held, board.map, standing);
  if (text) return { kind: 'refused', text };
  if (!standing && !isFree(board, held, target.cell, world)) return BACK;
  if (held.from === 'grid') return gridToMap(board, held, target.cell, standing);
  mapBoxData_switch(board.map, held.record, target.cell);
  return { kind: standing ? 'swap' : 'place' };
}
