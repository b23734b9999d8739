import type { ResearchBuff } from '../../contracts/global.ts';
import { isStar } from '../../core/cannonKinds.ts';
import { isOpen } from '../../core/features.ts';
import { newStarCannon } from '../../core/pieces.ts';
import type { PieceDetail, PieceType, UserData } from '../../core/records.ts';
import { TAB_LIMIT } from '../../data/mergeGrid.ts';
import { type Board, gridRecord, listFor, type Piece } from './board.ts';
import type { RandomSource } from './merging.ts';
import { checkCanAdd, countTabs } from './tabs.ts';

export type BuildChances = Pick<ResearchBuff, 'addLv2' | 'addLv3' | 'addLv4' | 'addLv5'>;

/** Returns a random level for a new cannon. The chances come from technologies and are in percent. */
export function getAddLv(random: () => number, { addLv2, addLv3, addLv4, addLv5 }: BuildChances): number {
  const draw = 100 * random();
  let sum = 0;
  for (const [index, chance] of [addLv2, addLv3, addLv4, addLv5].entries()) {
    sum += chance;
    if (draw <= sum) return index + 2;
  }
  return 1;
}

/**
 * Adds a new piece to the grid. Returns undefined if its tab is full or the mode doesn't accept it. For a star cannon,
 * `detail` can be just the number of stars.
 */
export function addPiece(
  board: Board,
  type: PieceType,
  lv: number,
  detail: PieceDetail | number | string | undefined,
  nextSerial: () => number,
  noLimit = false,
): Piece | undefined {
  if (!noLimit && (countTabs(board, 0)[type]?.[0] ?? 0) >= TAB_LIMIT) return undefined;
  const list = listFor(board, { type, record: { lv } });
  if (!list) return undefined;
  const d =
    typeof detail === 'object'
      ? detail
      : type < 3 && isStar(lv)
        ? newStarCannon(lv, Number(detail), nextSerial)
        : undefined;
  const piece = { type, record: gridRecord(board, { type, record: { lv, d } }) };
  list.push(piece.record);
  return piece;
}

/** Builds a cannon and takes a charge for it, unless it is free. */
export function build(
  board: Board,
  user: Pick<UserData, 'addNum' | 'bestStage' | 'maxComposeNum'>,
  chances: BuildChances,
  draws: Pick<RandomSource, 'random' | 'nextSerial'>,
  free = false,
): Piece | 'full' | 'noCharge' {
  if (!free && user.addNum <= 0) return 'noCharge';
  if (!checkCanAdd(countTabs(board, user.maxComposeNum), user.bestStage)) return 'full';
  const type = isOpen('shadow', user) && draws.random() >= 0.5 ? 2 : 1;
  const built = addPiece(board, type, getAddLv(draws.random, chances), undefined, draws.nextSerial);
  if (!built) return 'full';
  if (!free) user.addNum -= 1;
  return built;
}
