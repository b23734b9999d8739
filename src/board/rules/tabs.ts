import type { BoardTab } from '../../contracts/board.ts';
import { isOpen } from '../../core/features.ts';
import { repairPiece } from '../../core/pieces.ts';
import type { GridRecord, PieceType, TowerRecord } from '../../core/records.ts';
import { MODES, TABS } from '../../data/board.ts';
import { type Board, type Piece, tabOf } from './board.ts';
import { offered } from './forging.ts';
import { sortBoxs } from './sorting.ts';

const piecesOf = (board: Board): Piece[] =>
  Object.entries(board.grid).flatMap(([type, list]) =>
    list.map((record) => ({ type: record.type ?? (Number(type) as PieceType), record })),
  );

const isTower = ({ d }: GridRecord): boolean => (d as TowerRecord | undefined)?.t !== undefined;

/** Brings the player's old records into today's form; towers that have no kind even then are dropped. */
export function repairGrid({ mode, grid }: Board, nextSerial: () => number): void {
  if (!MODES[mode].saved) return;
  for (const type of [1, 2, 3] as const) for (const record of grid[type]!) repairPiece(type, record, nextSerial);
  const towers = grid[3]!;
  if (!towers.every(isTower)) towers.splice(0, towers.length, ...towers.filter(isTower));
}

/** What a tab shows, in order; in the forge room, what its slot takes. Lists of the special modes are in the order of the screen already. */
export function piecesOnTab(board: Board, tab: BoardTab = board.tab): Piece[] {
  if (board.forge) return offered(piecesOf(board), board.forge);
  const pieces = piecesOf(board).filter((piece) => tabOf(piece) === tab);
  return MODES[board.mode].saved ? sortBoxs(pieces) : pieces;
}

export type TabCounts = Partial<Record<BoardTab, [count: number, capacity: number]>>;

/** `places` is the player's own number; only tabs that the mode has are counted. */
export function countTabs(board: Board, places: number): TabCounts {
  const { tabs, capacity = places } = MODES[board.mode];
  const counts: TabCounts = Object.fromEntries(tabs.map((tab) => [tab, [0, capacity]]));
  for (const piece of piecesOf(board)) {
    const count = counts[tabOf(piece)];
    if (count) count[0] += 1;
  }
  return counts;
}

/** A full tab blinks. The shadow tab counts only once it is open. */
export function isTabFull(counts: TabCounts, tab: BoardTab, bestStage: number): boolean {
  const [count, capacity] = counts[tab] ?? [0, 1];
  return count >= capacity && (tab !== 2 || isOpen('shadow', { bestStage }));
}

/** Building needs room on both cannon tabs, whichever is shown. */
export function checkCanAdd(counts: TabCounts, bestStage: number): boolean {
  return !isTabFull(counts, 1, bestStage) && !isTabFull(counts, 2, bestStage);
}

/** What a locked tab answers to a tap; nothing when it is open. */
export function tabLock(board: Board, tab: BoardTab, bestStage: number): string | undefined {
  const owned = () => [...piecesOf(board), ...board.map.map((record): Piece => ({ type: record.type, record }))];
  const open =
    tab === 1 ||
    (tab === 2 && isOpen('shadow', { bestStage })) ||
    (tab >= 3 && owned().some((piece) => tabOf(piece) === tab));
  return open ? undefined : TABS[tab].locked;
}
