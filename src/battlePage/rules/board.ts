import type { BoardTab, ForgeApi, GameApi } from '../../contracts/battlePage.ts';
import type { GlobalState } from '../../contracts/global.ts';
import { isGod, isStar, starDetail } from '../../core/cannonKinds.ts';
import { allPieces } from '../../core/pieces.ts';
import type { BoxData, GridRecord, MapRecord, PieceType } from '../../core/records.ts';
import { type BoardMode, MODES } from '../../data/mergeGrid.ts';

/** A cannon or tower: its record, and the type, which follows from the list that contains it. */
export interface Piece<R extends GridRecord = GridRecord> {
  type: PieceType;
  record: R;
}

/** The lists of pieces in the current mode, and the tab that is shown. */
export interface Board {
  mode: BoardMode;
  tab: BoardTab;
  /** Lists by type. Gods and demons are in the list of their type, unless the mode has a separate one for them. */
  grid: Partial<Record<BoardTab, GridRecord[]>>;
  map: MapRecord[];
  /** Set while the forge is open. The grid then shows the pieces that the forge accepts, except the one in its slot. */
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

export function currentBoard(
  page: Pick<GameApi, 'editing' | 'paoChanging' | 'forge' | 'sltBoxs' | 'tiaozhanBox' | 'mapBoxData'>,
  global: Pick<GlobalState, 'tiaozhaning'>,
  boxData: BoxData,
  tab: BoardTab,
): Board {
  const mode = boardMode(page, global);
  if (!MODES[mode].saved) {
    return { mode, tab, grid: page.sltBoxs ?? page.tiaozhanBox ?? {}, map: page.mapBoxData ?? [] };
  }
  const grid = { 1: boxData.haveBoxType1, 2: boxData.haveBoxType2, 3: boxData.haveBoxType3 };
  return { mode, tab, grid, map: boxData.mapBox, ...(page.forge && { forge: page.forge }) };
}

export const tabOf = ({ type, record }: Piece): BoardTab => (isGod(record.lv) ? 4 : type);

/** Returns the list that a piece belongs to, or undefined if the mode doesn't accept the piece. */
export function listFor(board: Board, piece: Piece): GridRecord[] | undefined {
  if (piece.record.lv <= MODES[board.mode].above) return undefined;
  return board.grid[tabOf(piece)] ?? board.grid[piece.type];
}

/** Creates a new grid record for a piece. The detail `d` isn't copied; it stays the same object. */
export function gridRecord(board: Board, { type, record: { lv, d } }: Piece): GridRecord {
  return { ...(board.grid[4] && { type }), lv, ...(d && { d }) };
}

/** Returns the list that contains this record. */
export const listWith = (board: Board, record: GridRecord): GridRecord[] | undefined =>
  Object.values(board.grid).find((list) => list.includes(record));

/** Removes a record from the grid. Returns false if it wasn't there. */
export function removeFromGrid(board: Board, record: GridRecord): boolean {
  const list = listWith(board, record);
  list?.splice(list.indexOf(record), 1);
  return list !== undefined;
}

/** Returns whether the player has a star cannon. The forge and the crystals are only useful with one. */
export const ownsStarCannon = ({ mapBox, haveBoxType1, haveBoxType2 }: BoxData): boolean =>
  [mapBox, haveBoxType1, haveBoxType2].some((list) => list.some(({ lv, d }) => d !== undefined || isStar(lv)));

const hasSerial = (serial: number) => (record: GridRecord) => starDetail(record.d)?.i === serial;

/** Returns the player's star cannon with this serial number, from the grid or from the field. */
export const getPaoById = (boxData: BoxData, serial: number): GridRecord | MapRecord | undefined =>
  allPieces(boxData).find(({ record }) => hasSerial(serial)(record))?.record;

/** Removes a star cannon and returns its record. If it was on the field, the caller has to clear its cell. */
export function removePaoById(boxData: BoxData, serial: number): GridRecord | MapRecord | undefined {
  for (const list of [boxData.haveBoxType1, boxData.haveBoxType2, boxData.mapBox]) {
    const index = list.findIndex(hasSerial(serial));
    if (index >= 0) return list.splice(index, 1)[0];
  }
  return undefined;
}
