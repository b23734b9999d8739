import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import { mapList } from '../data/mapLayouts.ts';
import { boxsMap, composeBoxs, PlayerInfo } from '../singletons.ts';

type Piece = GridRecord | MapRecord;

/** A way to move a piece: to a cell of the field, or onto a piece in the merge grid. */
export interface Way {
  piece: Piece;
  to: Cell | GridRecord;
}

/** A move that a lesson asks for. */
export interface Move {
  /** Ways for the hand to show, one after the other. Empty while the move isn't possible. */
  ways(): Way[];
  /** Returns whether a move counts. The player may also find a way that the hand doesn't show. */
  accepts(piece: Piece, to: Cell | GridRecord): boolean;
}

/** Returns whether the move that a lesson asks for can begin with this piece. */
export function canBeginWith({ ways, accepts }: Move, piece: Piece | undefined): boolean {
  const { haveBoxType1, mapBox } = PlayerInfo.boxData;
  const places = [...ways().map(({ to }) => to), ...haveBoxType1, ...mapBox];
  return piece !== undefined && places.some((to) => accepts(piece, to));
}

const isCell = (to: Cell | GridRecord): to is Cell => 'x' in to;
const pieceOn = ({ x, y }: Cell): MapRecord | undefined =>
  PlayerInfo.boxData.mapBox.find((piece) => piece.x === x && piece.y === y);
const isInGrid = (piece: Piece): boolean => PlayerInfo.boxData.haveBoxType1.includes(piece);

/** Makes sure that the player has a cannon for the lesson. */
export function ensureCannon(): void {
  if (PlayerInfo.boxData.haveBoxType1.length === 0) composeBoxs.addBox(1, 1, 0, true);
}

const strongest = (): GridRecord | undefined => [...PlayerInfo.boxData.haveBoxType1].sort((a, b) => b.lv - a.lv)[0];

/** Places the strongest cannon of the merge grid on the field. */
export const PLACE: Move = {
  ways() {
    const piece = strongest();
    const free = mapList[boxsMap.mapIndex].initialBoxs.find((cell) => !pieceOn(cell));
    return piece && free ? [{ piece, to: free }] : [];
  },
  accepts: (piece, to) => isInGrid(piece) && isCell(to) && (pieceOn(to)?.lv ?? 0) <= piece.lv,
};

/** Returns whether all cannons on the field still have level 1. */
export const isFieldWeak = (): boolean => PlayerInfo.boxData.mapBox.every(({ lv }) => lv === 1);

const areEqual = (piece: Piece, other: Piece | undefined): boolean =>
  other !== undefined && other !== piece && other.lv === piece.lv;

/** Drags a cannon from the merge grid onto an equal one on the field. */
export const MERGE_ON_FIELD: Move = {
  ways() {
    const { haveBoxType1, mapBox } = PlayerInfo.boxData;
    const equals = (piece: Piece) => mapBox.filter((other) => other.type === 1 && areEqual(piece, other));
    const piece = haveBoxType1.find((cannon) => equals(cannon).length > 0);
    return piece ? equals(piece).map((to) => ({ piece, to })) : [];
  },
  // A cannon that was merged in the grid is as strong, so it counts, too.
  accepts: (piece, to) => isInGrid(piece) && isCell(to) && (piece.lv > 1 || areEqual(piece, pieceOn(to))),
};

/** Merges two equal cannons in the merge grid. */
export const MERGE: Move = {
  ways() {
    const grid = PlayerInfo.boxData.haveBoxType1;
    const to = grid.find((cannon, at) => grid.slice(at + 1).some((other) => areEqual(cannon, other)));
    const piece = to && grid.findLast((cannon) => areEqual(to, cannon));
    return piece ? [{ piece, to }] : [];
  },
  accepts: (piece, to) => isInGrid(piece) && !isCell(to) && areEqual(piece, to),
};

/* A better formation on the first larger field */

/** Cells on which the player's cannons can stand before this lesson. */
const OLD_CELLS = { A: [2, 1], B: [0, 2], C: [2, 3] } as const;
/** Cells on which cannons make the road longer. */
const TARGET_CELLS = { nw: [1, 1], ne: [1, 3], sw: [2, 1], se: [2, 3] } as const;

type OldCell = keyof typeof OLD_CELLS;
/** A cell of the field, or the index of a cannon in the merge grid. */
type Source = OldCell | 0 | 1 | 2 | 3;
type Plan = readonly (readonly [from: Source, to: keyof typeof TARGET_CELLS])[];

/** Moves for combinations of occupied cells. */
const PLANS: Readonly<Record<string, Plan>> = {
  ABC: [
    ['B', 'nw'],
    [0, 'ne'],
  ],
  BC: [
    ['B', 'nw'],
    [0, 'sw'],
    [1, 'ne'],
  ],
  AB: [
    ['B', 'nw'],
    [0, 'se'],
    [1, 'ne'],
  ],
  AC: [
    [0, 'nw'],
    [1, 'ne'],
  ],
  '': [
    [0, 'nw'],
    [1, 'se'],
    [2, 'sw'],
    [3, 'ne'],
  ],
};

/** Returns the plan for the occupied cells. A single cannon on the field moves first. */
function planFor(occupied: readonly OldCell[], hasSpareCannon: boolean): Plan {
  const cells = occupied.join('');
  if (cells === 'AC' && !hasSpareCannon) return [['A', 'nw']];
  return (
    PLANS[cells] ?? [
      [occupied[0], 'nw'],
      [0, 'se'],
      [1, 'sw'],
      [2, 'ne'],
    ]
  );
}

const cellOf = ([x, y]: readonly [number, number]): Cell => ({ x, y });

const pieceAt = (source: Source): MapRecord | undefined =>
  typeof source === 'number' ? undefined : pieceOn(cellOf(OLD_CELLS[source]));

/** Returns the moves that make the road longer, as far as there are cannons for them. */
export function planFormation(): Move[] {
  const grid = PlayerInfo.boxData.haveBoxType1;
  const occupied = (Object.keys(OLD_CELLS) as OldCell[]).filter(pieceAt);
  const plan = planFor(occupied, grid.length > 0);
  // A player who has already begun this lesson may have cannons on the target cells. Only the cell of the cannon that
  // moves first becomes free.
  const firstMoved = pieceOn(cellOf(TARGET_CELLS.nw)) ? undefined : pieceAt(plan[0][0]);
  return plan.flatMap(([source, target]) => {
    const fieldPiece = pieceAt(source);
    const piece = typeof source === 'number' ? grid[source] : fieldPiece;
    const to = cellOf(TARGET_CELLS[target]);
    const occupant = pieceOn(to);
    if (!piece || (occupant && occupant !== firstMoved)) return [];
    return {
      ways: () => (boxsMap.checkRoad(to, fieldPiece) ? [{ piece, to }] : []),
      accepts: (held, cell) => held === piece && isCell(cell) && cell.x === to.x && cell.y === to.y,
    };
  });
}
