import type { BoardTab } from '../../contracts/battlePage.ts';
import { isOpen } from '../../core/features.ts';
import { repairPiece } from '../../core/pieces.ts';
import type { GridRecord, PieceType, TowerRecord } from '../../core/records.ts';
import { MODES, TABS } from '../../data/mergeGrid.ts';
import { type Board, type Piece, tabOf } from './board.ts';
import { forgePieces } from './forging.ts';
import { sortBoxs } from './sorting.ts';

const piecesOf = (board: Board): Piece[] =>
  Object.entries(board.grid).flatMap(([type, list]) =>
    list.map((record) => ({ type: record.type ?? (Number(type) as PieceType), record })),
  );

const isTower = ({ d }: GridRecord): boolean => (d as TowerRecord | undefined)?.t !== undefined;

/** Converts records of older versions. Towers that have no kind even then are removed. */
export function repairGrid({ mode, grid }: Board, nextSerial: () => number): void {
  if (!MODES[mode].saved) return;
  for (const type of [1, 2, 3] as const) for (const record of grid[type]!) repairPiece(type, record, nextSerial);
  const towers = grid[3]!;
  if (!towers.every(isTower)) towers.splice(0, towers.length, ...towers.filter(isTower));
}

/**
 * Returns the pieces on a tab in reading order or, while the forge is open, those that it accepts. The lists of special
 * modes already have the right order.
 */
export function piecesOnTab(board: Board, tab: BoardTab = board.tab): Piece[] {
  if (board.forge) return forgePieces(piecesOf(board), board.forge);
  const pieces = piecesOf(board).filter((piece) => tabOf(piece) === tab);
  return MODES[board.mode].saved ? sortBoxs(pieces) : pieces;
}

export type TabCounts = Partial<Record<BoardTab, [count: number, capacity: number]>>;

/**
 * Returns the number of pieces and the capacity of each tab that the mode has. `places` is the player's own capacity.
 */
export function countTabs(board: Board, places: number): TabCounts {
  const { tabs, capacity = places } = MODES[board.mode];
  const counts: TabCounts = Object.fromEntries(tabs.map((tab) => [tab, [0, capacity]]));
  for (const piece of piecesOf(board)) {
    const count = counts[tabOf(piece)];
    if (count) count[0] += 1;
  }
  return counts;
}

/** Returns whether a tab is full. The shadow tab doesn't count before it is unlocked. */
export function isTabFull(counts: TabCounts, tab: BoardTab, bestStage: number): boolean {
  const [count, capacity] = counts[tab] ?? [0, 1];
  return count >= capacity && (tab !== 2 || isOpen('shadow', { bestStage }));
}

/** Returns whether a cannon can be built. That needs a free place on both cannon tabs. */
export function checkCanAdd(counts: TabCounts, bestStage: number): boolean {
  return !isTabFull(counts, 1, bestStage) && !isTabFull(counts, 2, bestStage);
}

/** Returns the message for a tap on a locked tab, or undefined if the tab is open. */
export function tabLock(board: Board, tab: BoardTab, bestStage: number): string | undefined {
  const owned = () => [...piecesOf(board), ...board.map.map((record): Piece => ({ type: record.type, record }))];
  const open =
    tab === 1 ||
    (tab === 2 && isOpen('shadow', { bestStage })) ||
    (tab >= 3 && owned().some((piece) => tabOf(piece) === tab));
  return open ? undefined : TABS[tab].locked;
}
