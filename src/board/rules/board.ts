import type { BoardTab, ForgeApi, GameApi } from '../../contracts/board.ts';
import type { GlobalState } from '../../contracts/global.ts';
import { isGod, isStar, starDetail } from '../../core/kinds.ts';
import { ownPieces } from '../../core/pieces.ts';
import type { BoxData, GridRecord, MapRecord, PieceType } from '../../core/records.ts';
import { type BoardMode, MODES } from '../../data/board.ts';

/** A cannon or tower: its record with the type that its list gives it. */
export interface Piece<R extends GridRecord = GridRecord> {
  type: PieceType;
  record: R;
}

/** The lists in use and the tab shown. */
export interface Board {
  mode: BoardMode;
  tab: BoardTab;
  /** By type. Gods and demons lie with their type unless they have a list of their own. */
  grid: Partial<Record<BoardTab, GridRecord[]>>;
  map: MapRecord[];
  /** While it is open: the grid shows what its tab takes, but for the piece in its slot. */
  forge?: Pick<ForgeApi, 'tab' | 'slot'>;
}

export function boardMode(
  page: Pick<GameApi, 'editing' | 'paoChanging' | 'sltBoxs'>,
  global: Pick<GlobalState, 'tiaozhaning'>,
): BoardMode {
  if (page.sltBoxs) return 'trial';
  if (global.tiaozhaning) return 'challenge';
  if (page.paoChanging) return 'forge';
  return page.editing ? 'editing' : 'normal';
}

export function boardInUse(
  page: Pick<GameApi, 'editing' | 'paoChanging' | 'forge' | 'sltBoxs' | 'tiaozhanBox' | 'mapBoxData'>,
  global: Pick<GlobalState, 'tiaozhaning'>,
  own: BoxData,
  tab: BoardTab,
): Board {
  const mode = boardMode(page, global);
  if (!MODES[mode].saved) {
    return { mode, tab, grid: page.sltBoxs ?? page.tiaozhanBox ?? {}, map: page.mapBoxData ?? [] };
  }
  const grid = { 1: own.haveBoxType1, 2: own.haveBoxType2, 3: own.haveBoxType3 };
  return { mode, tab, grid, map: own.mapBox, ...(page.forge && { forge: page.forge }) };
}

export const tabOf = ({ type, record }: Piece): BoardTab => (isGod(record.lv) ? 4 : type);

/** The list that a piece belongs to; none where the mode has no place for it. */
export function homeOf(board: Board, piece: Piece): GridRecord[] | undefined {
  if (piece.record.lv <= MODES[board.mode].above) return undefined;
  return board.grid[tabOf(piece)] ?? board.grid[piece.type];
}

/** A record of its own for a piece that comes to the grid; the detail stays the very same object. */
export function gridRecord(board: Board, { type, record: { lv, d } }: Piece): GridRecord {
  return { ...(board.grid[4] && { type }), lv, ...(d && { d }) };
}

/** The list that holds this very record. */
export const listWith = (board: Board, record: GridRecord): GridRecord[] | undefined =>
  Object.values(board.grid).find((list) => list.includes(record));

/** True when it was there. */
export function removeFromGrid(board: Board, record: GridRecord): boolean {
  const list = listWith(board, record);
  list?.splice(list.indexOf(record), 1);
  return list !== undefined;
}

/** What the forge room and the crystals are for. */
export const ownsStarCannon = ({ mapBox, haveBoxType1, haveBoxType2 }: BoxData): boolean =>
  [mapBox, haveBoxType1, haveBoxType2].some((list) => list.some(({ lv, d }) => d !== undefined || isStar(lv)));

const hasSerial = (serial: number) => (record: GridRecord) => starDetail(record.d)?.i === serial;

/** The player's own star cannon with this serial number, wherever it stands. */
export const getPaoById = (own: BoxData, serial: number): GridRecord | MapRecord | undefined =>
  ownPieces(own).find(({ record }) => hasSerial(serial)(record))?.record;

/** The record that was removed; one with a place has left a cell of the field to be emptied. */
export function removePaoById(own: BoxData, serial: number): GridRecord | MapRecord | undefined {
  for (const list of [own.haveBoxType1, own.haveBoxType2, own.mapBox]) {
    const index = list.findIndex(hasSerial(serial));
    if (index >= 0) return list.splice(index, 1)[0];
  }
  return undefined;
}
