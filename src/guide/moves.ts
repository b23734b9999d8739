import type { Cell, GridRecord, MapRecord } from '../core/records.ts';
import { mapList } from '../data/mapLayouts.ts';
import { boxsMap, composeBoxs, PlayerInfo } from '../singletons.ts';

type Piece = GridRecord | MapRecord;

/** A way to move a piece: to a cell of the field, or onto a piece on the merge board. */
export interface Way {
  piece: Piece;
  to: Cell | GridRecord;
}

/** A move that a lesson asks for. */
export interface Move {
  /** Ways for the hand to show, one after the other. Empty while the move isn't possible. */
  ways(): Way[];
  /** Returns whether a move counts. The player may also find a way that the hand doesn't show. */
  takes(piece: Piece, to: Cell | GridRecord): boolean;
}

/** Returns whether the move that a lesson asks for can begin with this piece. */
export function begins({ ways, takes }: Move, piece: Piece | undefined): boolean {
  const { haveBoxType1, mapBox } = PlayerInfo.boxData;
  const places = [...ways().map(({ to }) => to), ...haveBoxType1, ...mapBox];
  return piece !== undefined && places.some((to) => takes(piece, to));
}

const isCell = (to: Cell | GridRecord): to is Cell => 'x' in to;
const onField = ({ x, y }: Cell): MapRecord | undefined =>
  PlayerInfo.boxData.mapBox.find((piece) => piece.x === x && piece.y === y);
const inGrid = (piece: Piece): boolean => PlayerInfo.boxData.haveBoxType1.includes(piece);

/** Makes sure that the player has a cannon for the lesson. */
export function supply(): void {
  if (PlayerInfo.boxData.haveBoxType1.length === 0) composeBoxs.addBox(1, 1, 0, true);
}

const strongest = (): GridRecord | undefined => [...PlayerInfo.boxData.haveBoxType1].sort((a, b) => b.lv - a.lv)[0];

export const PLACE: Move = {
  ways() {
    const piece = strongest();
    const free = mapList[boxsMap.mapIndex].initialBoxs.find((cell) => !onField(cell));
    return piece && free ? [{ piece, to: free }] : [];
  },
  takes: (piece, to) => inGrid(piece) && isCell(to) && (onField(to)?.lv ?? 0) <= piece.lv,
};

/** Returns whether all cannons on the field still have level 1. */
export const isFieldWeak = (): boolean => PlayerInfo.boxData.mapBox.every(({ lv }) => lv === 1);

const fits = (piece: Piece, other: Piece | undefined): boolean =>
  other !== undefined && other !== piece && other.lv === piece.lv;

export const MERGE_ON_FIELD: Move = {
  ways() {
    const { haveBoxType1, mapBox } = PlayerInfo.boxData;
    const equals = (piece: Piece) => mapBox.filter((other) => other.type === 1 && fits(piece, other));
    const piece = haveBoxType1.find((one) => equals(one).length > 0);
    return piece ? equals(piece).map((to) => ({ piece, to })) : [];
  },
  // A cannon that was merged on the board is as strong, so it counts, too.
  takes: (piece, to) => inGrid(piece) && isCell(to) && (piece.lv > 1 || fits(piece, onField(to))),
};

export const MERGE: Move = {
  ways() {
    const grid = PlayerInfo.boxData.haveBoxType1;
    const to = grid.find((one, at) => grid.slice(at + 1).some((other) => fits(one, other)));
    const piece = to && grid.findLast((one) => fits(to, one));
    return piece ? [{ piece, to }] : [];
  },
  takes: (piece, to) => inGrid(piece) && !isCell(to) && fits(piece, to),
};

/* A better formation on the first larger field */

/** Cells on which the player's cannons can stand before this lesson. */
const OLD = { A: [2, 1], B: [0, 2], C: [2, 3] } as const;
const TARGETS = { nw: [1, 1], ne: [1, 3], sw: [2, 1], se: [2, 3] } as const;

type Source = keyof typeof OLD | 0 | 1 | 2 | 3;
type Plan = readonly (readonly [from: Source, to: keyof typeof TARGETS])[];

/** Moves for each combination of occupied cells. Numbers are the first cannons on the merge board. */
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

const cellOf = ([x, y]: readonly [number, number]): Cell => ({ x, y });

/** Returns the moves that make the road longer, as far as there are cannons for them. */
export function planFormation(): Move[] {
  const grid = PlayerInfo.boxData.haveBoxType1;
  const taken = (Object.keys(OLD) as (keyof typeof OLD)[]).filter((place) => onField(cellOf(OLD[place])));
  const places = taken.join('');
  let plan: Plan = PLANS[places] ?? [
    [taken[0], 'nw'],
    [0, 'se'],
    [1, 'sw'],
    [2, 'ne'],
  ];
  if (places === 'AC' && grid.length === 0) plan = [['A', 'nw']];
  const standing = (from: Source) => (typeof from === 'number' ? undefined : onField(cellOf(OLD[from])));
  // A player who has already begun this lesson may have cannons on the target cells.
  const leaving = onField(cellOf(TARGETS.nw)) ? undefined : standing(plan[0][0]);
  return plan.flatMap(([from, place]) => {
    const old = standing(from);
    const piece = typeof from === 'number' ? grid[from] : old;
    const to = cellOf(TARGETS[place]);
    const there = onField(to);
    if (!piece || (there && there !== leaving)) return [];
    const isThere = (cell: Cell | GridRecord) => isCell(cell) && cell.x === to.x && cell.y === to.y;
    return {
      ways: () => (boxsMap.checkRoad(to, old) ? [{ piece, to }] : []),
      takes: (held, cell) => held === piece && isThere(cell),
    };
  });
}
