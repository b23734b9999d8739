/*
 * Applies random drops, automatic merges, sorting and builds directly to a board of records,
 * without the game or a screen. `begin` creates the board and a context whose answers come from
 * one seeded generator, so the order of draws decides the whole run. Each turn changes the board
 * in place, and the test compares the tallies from before and after and then checks that the
 * records are valid. At the end, the kinds of outcome that occurred must be exactly those listed
 * for the mode.
 */
import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { type Board, type Piece, tabOf } from '../../src/battlePage/rules/board.ts';
import { build } from '../../src/battlePage/rules/building.ts';
import { type DropCell, type DropContext, drop, type Held, type Target } from '../../src/battlePage/rules/dropping.ts';
import { starsOf } from '../../src/battlePage/rules/merging.ts';
import { chooseHiddenPair, choosePair, mergePair } from '../../src/battlePage/rules/pairs.ts';
import { sortGrid } from '../../src/battlePage/rules/sorting.ts';
import { piecesOnTab } from '../../src/battlePage/rules/tabs.ts';
import { newStarCannon } from '../../src/core/pieces.ts';
import type { GridRecord, PieceType, StarCannonRecord, TowerRecord } from '../../src/core/records.ts';
import { type BoardMode, MODES } from '../../src/data/mergeGrid.ts';

/** Thousands of random drops, merges and builds, in which no piece may be lost or duplicated. */

const SIZE = 6;
/** A field with a road along the second row, its two ends, and a stone. */
const GROUND: DropCell[] = Array.from({ length: SIZE * SIZE }, (_, at) => {
  // Index 20, for example, is x = 2, y = 3, the stone. On the road row, `x % 5` is 0 only for x =
  // 0 and x = 5, its two ends.
  const [x, y] = [at % SIZE, Math.floor(at / SIZE)];
  return { x, y, isRoad: y === 1, cantSet: (y === 1 && x % (SIZE - 1) === 0) || (x === 2 && y === 3) };
});

const everyPiece = (board: Board): Piece[] => [
  ...board.map.map((record) => ({ type: record.type, record })),
  ...Object.entries(board.grid).flatMap(([key, list]) =>
    list.map((record) => ({ type: record.type ?? (Number(key) as PieceType), record })),
  ),
];

/** Value of a piece in cannons of level 1. Merging never changes the sum for a type. */
const worth = (piece: Piece): number => 2 ** (starsOf(piece) ? 11 + starsOf(piece) : piece.record.lv - 1);

function tally(board: Board) {
  const pieces = everyPiece(board);
  // Only these pieces count in the sums. The rest are followed by their detail `d`, so an exchange
  // of one for another is noticed even if the number of pieces stays the same.
  const merging = pieces.filter(({ type, record }) => type !== 3 && record.lv < 30);
  return {
    pieces: pieces.length,
    worth: [1, 2].map((type) => merging.filter((it) => it.type === type).reduce((sum, it) => sum + worth(it), 0)),
    /** Towers, gods and demons, which must not change. */
    kept: new Set(pieces.filter((piece) => !merging.includes(piece)).map(({ record }) => record.d)),
  };
}

/** Checks that the records are valid, so that a save can be loaded without losses. */
function expectValid(board: Board): void {
  const faults: string[] = [];
  // Collects faults instead of stopping at the first, so a failure lists all broken rules together
  // with the records concerned.
  const check = (valid: boolean, fault: string, it: unknown) => valid || faults.push(`${fault}: ${JSON.stringify(it)}`);
  const distinct = (keys: unknown[]) => new Set(keys).size === keys.length;

  for (const piece of everyPiece(board)) {
    const { type, record } = piece;
    const detail = record.d as Partial<StarCannonRecord & TowerRecord> | undefined;
    // A tower needs its `t`, a piece above level 12 its serial number `i`, and a plain cannon must
    // have no detail at all.
    const whole = type === 3 ? detail?.t !== undefined : record.lv > 12 ? detail?.i !== undefined : !detail;
    check(whole, 'detail does not fit', piece);
    // JSON leaves out undefined fields, so such a record would not be the same after saving and
    // loading.
    check(!Object.values(record).includes(undefined), 'has an undefined field', piece);
  }
  const serials = everyPiece(board).flatMap(({ record }) => (record.d as StarCannonRecord | undefined)?.i ?? []);
  check(distinct(serials), 'duplicate serial number', serials);

  const { map } = board;
  const towers = map.filter(({ type }) => type === 3).map(({ d }) => (d as TowerRecord).t);
  // Combines type and level in one key: level 31 gives 131 for light and 231 for shadow. Both may
  // stand on the field together, but neither twice.
  const gods = map.filter(({ lv }) => lv > 30).map(({ type, lv }) => 100 * type + lv);
  const blocked = GROUND.filter(({ cantSet }) => cantSet).map(({ x, y }) => `${x} ${y}`);
  const places = map.map(({ x, y }) => `${x} ${y}`);
  check(distinct(places) && !places.some((place) => blocked.includes(place)), 'cells', places);
  // At most two towers may stand on the field, with different `t`, and none with `t` 0.
  check(distinct(towers) && towers.length <= 2 && !towers.includes(0), 'towers', towers);
  check(distinct(gods), 'gods', gods);
  expect(faults).toEqual([]);
}

interface Play {
  board: Board;
  context: DropContext;
  random(): number;
}

function begin(lists: 'own' | 'challenge' | 'trial', seed: number): Play {
  const random = createRandom(seed);
  let serial = 5100;
  // The starting pieces and the context share this counter, so a number handed out during play
  // can't repeat one from the start.
  const nextSerial = () => ++serial;
  const context: DropContext = {
    random,
    nextSerial,
    drawStar: () => 13 + Math.floor(6 * random()),
    offline: () => random() < 0.1,
    keepsRoadsOpen: () => random() < 0.5,
  };
  const some = (count: number, make: (at: number) => GridRecord) => Array.from({ length: count }, (_, at) => make(at));
  const star = (lv: number, stars: number): GridRecord => ({
    lv,
    d: { ...newStarCannon(lv, stars, nextSerial), ...(random() < 0.2 && { eq: '3_n_n_n' }) },
  });
  const plain = () => some(20, (at) => ({ lv: 1 + (at % 12) }));
  const stars = () => some(16, (at) => star(13 + (at % 2), 1 + (at % 5)));
  const gods = () => some(4, (at) => star(31 + (at % 2), 5));
  // Holds 0 and 1 twice among the `t` values, so random drops also try the towers that the field
  // must not accept.
  const towers = () => some(7, (at) => ({ lv: 1 + (at % 3), d: { t: at % 5 } }));
  const typed = (type: 1 | 2, list: GridRecord[]) => list.map((record) => ({ type, ...record }));
  // Functions, so that only the chosen lists are built and the others use up no random draws or
  // serial numbers.
  const grids = {
    own: () => ({ 1: [...plain(), ...stars(), ...gods()], 2: [...plain(), ...stars(), ...gods()], 3: towers() }),
    challenge: () => ({ 1: plain(), 2: plain() }),
    trial: () => ({ 1: typed(1, stars()), 2: typed(2, stars()), 4: [...typed(1, gods()), ...typed(2, gods())] }),
  };
  return { random, context, board: { mode: 'normal', tab: 1, grid: grids[lists](), map: [] } };
}

function randomDrop({ board, context, random }: Play, gone: Held[]) {
  // Returns undefined for an empty list. The code below relies on this when the tab or the field
  // has no pieces.
  const any = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)];
  const shown = piecesOnTab(board);
  const standing = any(board.map);
  const picked = any(shown);
  const mine: Held | undefined =
    random() < 0.4 && standing
      ? { from: 'map', type: standing.type, record: standing }
      : picked && { from: 'grid', ...picked };
  // Now and then the held piece is one that an earlier merge has used up, as if the board had
  // changed during a drag. The drop must not bring it back.
  const held = random() < 0.02 ? any(gone) : mine;
  if (!held) return;
  /** Half of the drops go to a piece of the same level, so that merges happen often. */
  const alike = shown.filter(({ record }) => random() < 0.5 || record.lv === held.record.lv);
  // The list has one entry for each kind of target, and two for a piece in the grid, which doubles
  // its chance. The last entry aims at a cell where a piece stands, which a random cell would
  // seldom hit.
  const targets: Target[] = [
    undefined,
    { on: 'grid' },
    { on: 'grid', piece: any(alike) },
    { on: 'grid', piece: any(alike) },
    { on: 'map', cell: any(GROUND)! },
    { on: 'map', cell: { ...any(GROUND)!, ...(standing && { x: standing.x, y: standing.y }) } },
  ];
  const outcome = drop(board, held, any(targets), context);
  if (outcome.kind === 'merge') gone.push(held);
  return outcome;
}

const EVERYWHERE = ['back', 'place', 'swap', 'toGrid', 'toTab'];

describe('random play', () => {
  it.each<['own' | 'challenge' | 'trial', BoardMode[], string[]]>([
    ['own', ['normal', 'editing'], [...EVERYWHERE, 'merge', 'refused']],
    ['challenge', ['challenge'], EVERYWHERE],
    ['trial', ['trial'], [...EVERYWHERE, 'refused']],
  ])('never loses or duplicates a piece of the %s lists', (lists, modes, kinds) => {
    const play = begin(lists, 7);
    const { board, context, random } = play;
    const gone: Held[] = [];
    const seen = new Set<string>();
    const options = { stars: true, online: true };
    for (let turn = 0; turn < 2500; turn++) {
      board.mode = modes[Math.floor(random() * modes.length)]!;
      const { tabs, automation: works } = MODES[board.mode];
      if (random() < 0.1) board.tab = tabs[Math.floor(random() * tabs.length)]!;
      const before = tally(board);
      let change = 0;
      if (works && random() < 0.3) {
        const pair = random() < 0.5 ? choosePair(piecesOnTab(board), options) : chooseHiddenPair(board, 2, options);
        // A merge turns two pieces into one, hence -1. If `mergePair` reports no success, the
        // count must stay as it was.
        if (pair && random() < 0.3) change = mergePair(board, pair, context) ? -1 : 0;
        // Runs whether or not a pair was merged, so the tally below also shows that sorting loses
        // nothing.
        sortGrid(board);
      } else {
        const outcome = randomDrop(play, gone);
        if (outcome) seen.add(outcome.kind);
        if (outcome?.kind === 'merge') change = -1;
        // Only some outcomes name a piece that was sent back. It must really be on the tab that is
        // named, and that must be the tab where it belongs.
        if (outcome && 'returned' in outcome && outcome.returned) {
          const { tab, type, record } = outcome.returned;
          expect(piecesOnTab(board, tab)).toContainEqual({ type, record });
          expect(tab).toBe(tabOf({ type, record }));
        }
      }
      const after = tally(board);
      // Sums and kept pieces must be equal in each turn; only the number of pieces may fall, by
      // one for each merge.
      expect(after).toEqual({ ...before, pieces: before.pieces + change });
      expectValid(board);
      if (lists === 'own') {
        const user = { addNum: 1, bestStage: 99, maxComposeNum: 30 };
        build(board, user, { addLv2: 40, addLv3: 30, addLv4: 20, addLv5: 10 }, context);
        // `build` uses up `addNum` when it succeeds: 1 becomes 0 and there is one piece more. If
        // it declines, `addNum` stays 1 and the number of pieces is unchanged, so one formula
        // covers both.
        expect(everyPiece(board)).toHaveLength(after.pieces + 1 - user.addNum);
      }
    }
    // Compares in both directions: each listed kind must have occurred, and a merge in the
    // challenge or the trial would fail.
    expect([...seen].sort()).toEqual([...kinds].sort());
  });
});
