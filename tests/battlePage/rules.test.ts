import { describe, expect, it } from 'vitest';
import type { Board, Piece } from '../../src/battlePage/rules/board.ts';
import { addPiece, build, getAddLv } from '../../src/battlePage/rules/building.ts';
import { RAINBOW_STEPS, refillSteps, stepRefill } from '../../src/battlePage/rules/charges.ts';
import { type DropContext, drop, type Held, type Target } from '../../src/battlePage/rules/dropping.ts';
import { canMerge, mergeInto } from '../../src/battlePage/rules/merging.ts';
import { arrowsOf, cellPosition, cellsOnPage, pageLayout, pageWithin } from '../../src/battlePage/rules/pages.ts';
import { chooseHiddenPair, choosePair, mergePair } from '../../src/battlePage/rules/pairs.ts';
import { addRainbowExp, rainbowTip, startRainbow, stepRainbow } from '../../src/battlePage/rules/rainbow.ts';
import { piecesOnTab, repairGrid, tabLock } from '../../src/battlePage/rules/tabs.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { GridRecord, MapRecord, PieceType, StarCannonRecord } from '../../src/core/records.ts';
import { BOARD_TEXT, type BoardMode, GRID_AREA } from '../../src/data/mergeGrid.ts';

let serial = 100;
const nextSerial = () => ++serial;

const star = (lv: number, stars: number, more: Partial<StarCannonRecord> = {}): GridRecord => ({
  lv,
  d: { i: nextSerial(), l: encodeNum(1), star: encodeNum(stars), ...more },
});
const tower = (t: number, n?: number): GridRecord => ({ lv: 1, d: { t, ...(n && { n }) } });
const on = (x: number, type: PieceType, record: GridRecord): MapRecord => ({ ...record, type, x, y: 0 });

function boardOf(
  lists: { 1?: GridRecord[]; 2?: GridRecord[]; 3?: GridRecord[]; map?: MapRecord[] },
  mode: BoardMode = 'normal',
) {
  const { map = [], ...grid } = lists;
  return { mode, tab: 1, grid: { 1: [], 2: [], 3: [], ...grid }, map } satisfies Board;
}

const context: DropContext = {
  random: () => 0.5,
  nextSerial,
  drawStar: () => 15,
  offline: () => false,
  keepsRoadsOpen: () => true,
};

const cell = (x: number, isRoad = false): Target => ({ on: 'map', cell: { x, y: 0, isRoad, cantSet: false } });
const inGrid = (type: PieceType, record: GridRecord): Held => ({ from: 'grid', type, record });
const inField = (record: MapRecord): Held => ({ from: 'map', type: record.type, record });

describe('merging', () => {
  const grown = { l: encodeNum(40), eq: '3_n_n_0' };
  it.each<[string, boolean, PieceType, GridRecord, PieceType, GridRecord]>([
    ['equal ordinary cannons', true, 1, { lv: 5 }, 1, { lv: 5 }],
    ['other levels', false, 1, { lv: 5 }, 1, { lv: 6 }],
    ['light and shadow', false, 1, { lv: 5 }, 2, { lv: 5 }],
    ['equal stars', true, 1, star(15, 2), 1, star(15, 2)],
    ['other stars', false, 1, star(15, 2), 1, star(15, 3)],
    ['a new one into a strengthened one', true, 1, star(15, 2, grown), 1, star(15, 2)],
    ['a strengthened one into a new one', false, 1, star(15, 2), 1, star(15, 2, { l: encodeNum(2) })],
    ['one with crystals', false, 1, star(15, 2), 1, star(15, 2, { eq: 'n_n_n_0' })],
    ['five stars', false, 2, star(15, 5), 2, star(15, 5)],
    ['gods', false, 1, star(33, 4), 1, star(33, 4)],
    ['towers', false, 3, tower(1), 3, tower(1)],
  ])('%s: %s', (_, merges, type, record, heldType, held) => {
    expect(canMerge({ type, record }, { type: heldType, record: held })).toBe(merges);
  });

  it('raises the level, then creates a star cannon, then adds stars and keeps all upgrades', () => {
    const ordinary: Piece = { type: 2, record: { lv: 11 } };
    mergeInto(ordinary, context);
    expect(ordinary.record).toEqual({ lv: 12 });
    expect(mergeInto(ordinary, context)).toEqual({ type: 2, lv: 15, from: 12, newStar: true });
    expect(ordinary.record.d).toEqual({ i: serial, l: encodeNum(1), star: encodeNum(1) });

    const strong: Piece = { type: 1, record: star(15, 4, grown) };
    const before = strong.record.d;
    mergeInto(strong, context);
    expect(strong.record).toEqual({ lv: 15, d: { ...before, star: encodeNum(5) } });
  });
});

describe('placing', () => {
  const god = star(33, 5);
  const poison = tower(1);
  const field = [on(0, 1, star(33, 5)), on(1, 3, tower(1)), on(2, 3, tower(2)), on(3, 2, { lv: 4 })];
  it.each<[string, PieceType, GridRecord, Target, string | { refused: string }]>([
    ['a cannon on a free cell', 1, { lv: 3 }, cell(5), 'place'],
    ['a cannon on the road', 1, { lv: 3 }, cell(5, true), 'back'],
    ['a cannon on another one', 1, { lv: 3 }, cell(3), 'swap'],
    ['a second god of a kind', 1, god, cell(5), { refused: BOARD_TEXT.sameGod }],
    ['a god on one of the same kind', 1, god, cell(0), 'swap'],
    ['a base tower', 3, tower(0), cell(1), { refused: BOARD_TEXT.baseTower }],
    ['a third tower', 3, tower(3), cell(5), { refused: BOARD_TEXT.towerLimit }],
    ['a third tower for another one', 3, tower(3), cell(2), 'swap'],
    ['a second tower of a kind', 3, poison, cell(3), { refused: BOARD_TEXT.sameTower }],
    ['a tower on one of the same kind', 3, poison, cell(1), 'swap'],
  ])('%s', (_, type, record, target, expected) => {
    const board = boardOf({ [type]: [record], map: structuredClone(field) });
    const outcome = drop(board, inGrid(type, record), target, context);
    expect(outcome.kind === 'refused' ? { refused: outcome.text } : outcome.kind).toEqual(expected);
  });

  it('returns the replaced piece of the field to its own tab', () => {
    const held = { lv: 3 };
    const shadow = on(0, 2, star(14, 3));
    const board = boardOf({ 1: [held], map: [shadow] });
    expect(drop(board, inGrid(1, held), cell(0), context)).toMatchObject({
      kind: 'swap',
      returned: { type: 2, tab: 2 },
    });
    expect(board.grid).toEqual({ 1: [], 2: [{ lv: 14, d: shadow.d }], 3: [] });
    expect(board.map).toEqual([{ type: 1, lv: 3, x: 0, y: 0 }]);
  });

  it("can block a road in the formation editor if there is another way, but can't merge star cannons there", () => {
    const held = { lv: 12 };
    const twin = { lv: 12 };
    const board = boardOf({ 1: [held, twin] }, 'editing');
    const blocked = { ...context, keepsRoadsOpen: () => false };
    expect(drop(board, inGrid(1, held), cell(2, true), blocked).kind).toBe('back');
    const base = tower(0);
    expect(drop(boardOf({ 3: [base] }, 'editing'), inGrid(3, base), cell(2, true), blocked)).toEqual({
      kind: 'refused',
      text: BOARD_TEXT.baseTower,
    });
    expect(drop(board, inGrid(1, held), { on: 'grid', piece: { type: 1, record: twin } }, context)).toEqual({
      kind: 'refused',
      text: BOARD_TEXT.editingStar,
    });
    expect(drop(board, inGrid(1, held), cell(2, true), context).kind).toBe('place');
  });

  it('creates no star cannon while the connection is lost', () => {
    const [held, twin] = [{ lv: 12 }, { lv: 12 }];
    const board = boardOf({ 1: [held, twin] });
    const offline = { ...context, offline: () => true };
    expect(drop(board, inGrid(1, held), { on: 'grid', piece: { type: 1, record: twin } }, offline).kind).toBe('back');
    expect(board.grid[1]).toEqual([{ lv: 12 }, { lv: 12 }]);
  });

  it('does not merge in the Fun Challenge, but a piece can return to the grid onto an equal one', () => {
    const mine = { lv: 3 };
    const placed = on(0, 1, { lv: 3 });
    const board = boardOf({ 1: [mine], map: [placed] }, 'challenge');
    expect(drop(board, inGrid(1, mine), cell(0), context).kind).toBe('back');
    const onto: Target = { on: 'grid', piece: { type: 1, record: mine } };
    expect(drop(board, inField(placed), onto, context).kind).toBe('toGrid');
    expect(board).toMatchObject({ map: [], grid: { 1: [{ lv: 3 }, { lv: 3 }] } });
  });
});

describe('tabs', () => {
  it('converts old towers, removes those without a kind, and shows the best pieces first', () => {
    const old = { lv: 1, star: { t: 2, n: 50 } };
    const board = boardOf({ 3: [tower(0), old, { lv: 1 }, tower(1, 900)], 1: [star(13, 2), { lv: 9 }, star(14, 3)] });
    repairGrid(board, nextSerial);
    expect(piecesOnTab(board, 3).map(({ record }) => record.d)).toEqual([{ t: 1, n: 900 }, { t: 2, n: 50 }, { t: 0 }]);
    expect(piecesOnTab(board, 1).map(({ record }) => record.lv)).toEqual([14, 13, 9]);
  });

  it('unlocks the tab of gods and demons once the player has one, even on the field', () => {
    expect(tabLock(boardOf({ 1: [{ lv: 12 }] }), 4, 99)).toBeTruthy();
    expect(tabLock(boardOf({ map: [on(0, 2, star(31, 5))] }), 4, 0)).toBeUndefined();
  });
});

describe('building', () => {
  const none = { addLv2: 0, addLv3: 0, addLv4: 0, addLv5: 0 };

  it('chooses the level by the chances from technologies', () => {
    const levels = (chances: typeof none) => [0.05, 0.45, 0.95, 0.9999999].map((draw) => getAddLv(() => draw, chances));
    expect(levels(none)).toEqual([1, 1, 1, 1]);
    expect(levels({ ...none, addLv2: 10, addLv3: 40 })).toEqual([2, 3, 1, 1]);
    expect(levels({ addLv2: 40, addLv3: 30, addLv4: 20, addLv5: 10 })).toEqual([2, 3, 5, 5]);
  });

  it('uses a charge only if a cannon is built; a full shadow tab counts once it is unlocked', () => {
    const user = { addNum: 1, bestStage: 24, maxComposeNum: 2 };
    const board = boardOf({ 1: [{ lv: 1 }, star(33, 5)], 2: [{ lv: 1 }, { lv: 1 }] });
    expect(build(board, { ...user, bestStage: 25 }, none, context)).toBe('full');
    expect(build(board, user, none, context)).toMatchObject({ type: 1, record: { lv: 1 } });
    expect(build(board, user, none, context)).toBe('noCharge');
    expect(build(board, user, none, context, true)).toBe('full');
    expect(user.addNum).toBe(0);
  });

  it('creates star cannons with the given stars, and gods always with five', () => {
    const board = boardOf({});
    const stars = [
      [15, 3],
      [15, undefined],
      [33, 2],
    ].map(([lv, count]) => addPiece(board, 1, lv!, count, nextSerial)!.record.d as StarCannonRecord);
    expect(stars.map((detail) => decodeNum(detail.star))).toEqual([3, 1, 5]);
    expect(addPiece(board, 1, 5, 2, nextSerial)!.record).toEqual({ lv: 5 });
  });

  it('adds a charge after the refill time and stops at the limit', () => {
    const refill = { time: 0, running: true };
    const user = { addNum: 7 };
    let steps = 0;
    while (refill.running) {
      stepRefill(refill, user, 8, refillSteps(7.9));
      steps += 1;
    }
    expect([steps, user.addNum]).toEqual([159, 8]);
  });

  it('fills the rainbow gauge, then refills 33 charges in ten seconds', () => {
    const user = { addNum: 0, bestStage: 30, rainbowExp: 698 };
    addRainbowExp(user, 700);
    expect(rainbowTip(user, 700)).toBe(BOARD_TEXT.rainbowNotFull);
    addRainbowExp(user, 700);
    expect(rainbowTip(user, 700)).toBeUndefined();
    const time = startRainbow(user, 10);
    const refill = { time: 0, running: true };
    while (!stepRainbow(time).over) stepRefill(refill, user, 50, RAINBOW_STEPS);
    expect(user).toEqual({ addNum: 33, bestStage: 30, rainbowExp: 0 });
    expect(rainbowTip(user, 700)).toBe(BOARD_TEXT.rainbowNotFull);
  });
});

describe('automatic pairs', () => {
  const pieces = (...records: GridRecord[]): Piece[] => records.map((record) => ({ type: 1, record }));
  const all = { stars: true, online: true };
  it.each<[string, GridRecord[], typeof all, number[]]>([
    ['the first piece that has a partner', [{ lv: 5 }, { lv: 7 }, { lv: 5 }, { lv: 7 }], all, [0, 2]],
    ['ordinary ones only', [{ lv: 12 }, { lv: 12 }, { lv: 3 }, { lv: 3 }], { ...all, stars: false }, [2, 3]],
    ['no new star cannon offline', [{ lv: 12 }, { lv: 12 }], { ...all, online: false }, []],
    [
      'no strengthened cannon as the one that is used up',
      [star(14, 4, { l: encodeNum(2) }), star(14, 4), star(14, 4)],
      all,
      [1, 2],
    ],
  ])('%s', (_, records, options, expected) => {
    const pair = choosePair(pieces(...records), options);
    expect(pair ? [pair.target, pair.mover].map(({ record }) => records.indexOf(record)) : []).toEqual(expected);
  });

  it('the last pair of a hidden tab merges, but not if one of its pieces is gone', () => {
    const board = boardOf({ 2: [{ lv: 5 }, { lv: 5 }, { lv: 5 }, { lv: 5 }] });
    const pair = chooseHiddenPair(board, 2, all)!;
    mergePair(board, pair, context);
    expect(board.grid[2]).toEqual([{ lv: 5 }, { lv: 5 }, { lv: 6 }]);
    expect(mergePair(board, pair, context)).toBeUndefined();
    expect(board.grid[2]).toHaveLength(3);
  });
});

describe('pages', () => {
  it('start with the 17th and the 33rd cell, and the current page is never empty', () => {
    const spread = (cells: number) => [0, 1, 2].map((page) => cellsOnPage(page, cells));
    expect([16, 17, 33, 60].map(spread)).toEqual([
      [16, 0, 0],
      [16, 1, 0],
      [16, 16, 1],
      [16, 16, 28],
    ]);
    expect([pageWithin(2, 33), pageWithin(2, 32), pageWithin(1, 16), pageWithin(-1, 0)]).toEqual([2, 1, 0, 0]);
    expect(arrowsOf(1, 32)).toEqual({ back: true, forward: false });
  });

  it('all cells are inside the panel', () => {
    expect(cellPosition(pageLayout(12), 0)).toEqual({ x: -285, y: 60 });
    expect(cellPosition(pageLayout(12), 7)).toEqual({ x: -171, y: -60 });
    for (const count of [14, 16, 24, 48, 80]) {
      const layout = pageLayout(count);
      const [first, last] = [cellPosition(layout, 0), cellPosition(layout, count - 1)];
      expect(layout.width).toBeGreaterThan(40);
      expect(first.x - layout.width / 2).toBeGreaterThanOrEqual(-GRID_AREA.width / 2 - 0.001);
      expect(first.y + layout.height / 2).toBeLessThanOrEqual(GRID_AREA.height / 2 + 0.001);
      expect(last.y - layout.height / 2).toBeGreaterThanOrEqual(-GRID_AREA.height / 2 - 0.001);
    }
  });
});
