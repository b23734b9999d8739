/*
 * Starts the whole game from a prepared save, drives its merge grid and field with simulated
 * touches, and compares the cells shown, the records in memory and the stored save. Each test gets
 * its game from `begin`, whose helpers press, move and release a finger and run frames in between,
 * because drops and gaps take time to play out. Positions are world points read from the live
 * cells and the field, so a point taken before a change may later belong to another piece. The
 * last test mixes random touches with random game actions and checks after each turn that the
 * total value of the cannons is as expected.
 */
import { describe, expect, it, vi } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import type { GridView } from '../../src/battlePage/grid/gridView.ts';
import type { Piece } from '../../src/battlePage/rules/board.ts';
import { starsOf } from '../../src/battlePage/rules/merging.ts';
import { cellPosition, cellsOnPage, pageLayout, pageOf } from '../../src/battlePage/rules/pages.ts';
import { fromBase64 } from '../../src/core/encoding.ts';
import { allPieces } from '../../src/core/pieces.ts';
import type { BoxData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import type { FooterButtons } from '../../src/ui/fullScreenWindow.ts';
import { PieceView } from '../../src/ui/pieceView.ts';
import { WINDOWS } from '../../src/windows.ts';
import { startGame } from '../startGame.ts';

/** Tests of the merge grid with touches. They run the whole game. */

interface Lists {
  light?: number[];
  shadow?: number[];
  field?: BoxData['mapBox'];
  bestStage?: number;
}

/**
 * Turns the level lists into records that have only `lv`, light ones in `haveBoxType1` and shadow
 * ones in `haveBoxType2`, and starts the game with them. `random` is passed on to the game, so a
 * test that needs a repeatable run can supply a seeded generator. Two seconds pass before the grid
 * is looked up and handed to the test.
 */
function begin({ light = [], shadow = [], field = [], bestStage = 30 }: Lists, random?: () => number) {
  const plain = (levels: number[]) => levels.map((lv) => ({ lv }));
  const game = startGame({
    random,
    save: {
      userData: { stage: bestStage, bestStage },
      boxData: { mapBox: field, haveBoxType1: plain(light), haveBoxType2: plain(shadow), haveBoxType3: [] },
    },
  });
  game.seconds(2);
  const { touches } = game.stage;
  const grid = game.composeBoxs.node.children.find((node) => node.name === 'grid') as GridView;
  return {
    ...game,
    game,
    grid,
    // `place` is an index in the list of cells, not a slot. While a gap is open the two differ:
    // with slots 0, 2, 3 and 4 in use, `cell(1)` is the piece on slot 2.
    cell: (place: number): Point => grid.cells[place]!.toWorld(),
    field: (x: number, y: number): Point => game.boxsMap.getPosByColRow(x, y),
    // Leaves finger 1 down at `to`, so that a test can look at the game in the middle of a drag.
    // The caller has to end touch 1 itself. Frames run after the press and after the move, so the
    // game handles them as separate steps.
    pick(from: Point, to: Point) {
      touches.start(1, from.x, from.y);
      game.frames(4);
      touches.move(1, to.x, to.y);
      game.frames(4);
    },
    // Calls `pick` through `this`, so it must be called as a method of the returned object. The 40
    // frames at the end let the drop play out before the next position is read.
    drag(from: Point, to: Point) {
      this.pick(from, to);
      touches.end(1);
      game.frames(40);
    },
    tap(at: Point) {
      touches.start(1, at.x, at.y);
      game.frames(2);
      touches.end(1);
      game.frames(30);
    },
    // Reads what was written to storage, not the records in memory, so a change that was made but
    // not saved fails the test.
    saved: () => JSON.parse(fromBase64(game.storage.get('boxData')!)) as BoxData,
  };
}

/** Returns all pictures of pieces that a node shows. */
const picturesOn = (node: Node): PieceView[] => {
  // An inactive node hides everything below it, so the search stops there. It also stops at a
  // `PieceView`, which counts as one picture whatever it contains.
  if (!node.active) return [];
  return node instanceof PieceView ? [node] : node.children.flatMap(picturesOn);
};

const levels = (list: { lv: number }[]): number[] => list.map(({ lv }) => lv);

describe('touches in the merge grid', () => {
  it('merge pieces, place them, return them to their tab, and save each change', () => {
    const play = begin({ light: [5, 5, 3, 2], shadow: [4] });
    // The two fives become a six. The six then goes to the field, which leaves 3 and 2 in the
    // grid; the 3 is the piece that the road turns away below.
    play.drag(play.cell(0), play.cell(1));
    expect(levels(play.grid.cells.map(({ piece }) => piece.record))).toEqual([6, 3, 2]);
    play.drag(play.cell(0), play.field(2, 1));
    expect(play.saved().mapBox).toEqual([{ type: 1, lv: 6, x: 2, y: 1 }]);
    // Pieces can't be placed on the road.
    play.drag(play.cell(0), play.field(1, 2));
    expect(levels(play.saved().haveBoxType1)).toEqual([3, 2]);
    // On the shadow tab, a light cannon from the field returns to its own tab, which isn't shown.
    play.game.composeBoxs.shiftBoxsType(2);
    // The shadow 4 takes the cell of the light 6. The 6 joins the 3 and 2 in the light list
    // although the shadow tab is open.
    play.drag(play.cell(0), play.field(2, 1));
    expect(play.saved()).toMatchObject({ mapBox: [{ type: 2, lv: 4 }], haveBoxType2: [] });
    // Sorted because the place of the returned piece in its list doesn't matter here. The default
    // sort compares text, which gives the right order for levels of one digit.
    expect(levels(play.saved().haveBoxType1).sort()).toEqual([2, 3, 6]);
  });

  it('raise the pitch of merges in quick succession, but not of automatic ones', () => {
    const play = begin({ light: Array.from({ length: 18 }, () => 5) });
    const heard: (number | undefined)[] = [];
    // Replaces the sound player, so nothing is played. It records the second argument of the merge
    // sound only and passes over other effects.
    play.audio.playEffect = (name, higher) => name === 'compose' && heard.push(higher);
    const merge = () => {
      // A merge leaves a 6 that would not match its neighbour, so all levels are set back to 5 and
      // the first two cells are a pair again. Each merge uses up one piece: of the 18, ten are
      // left after the eight merges in the loop.
      for (const { piece } of play.grid.cells) piece.record.lv = 5;
      play.drag(play.cell(0), play.cell(1));
    };
    for (let i = 0; i < 8; i++) merge();
    // The pitch rises with each merge in the series and stays at 12 from the sixth one on.
    expect(heard).toEqual([0, 2, 4, 7, 9, 12, 12, 12]);
    play.game.composeBoxs.mergePairs();
    play.seconds(2);
    merge();
    // The first 0 comes from the automatic merge, which doesn't continue the series although it
    // follows at once. The second is a merge by hand after two seconds, when the series has ended
    // and starts again at 0.
    expect(heard.slice(8)).toEqual([0, 0]);
  });

  it('leave a merged piece where it is; new pieces fill the gap, other gaps close after a moment', () => {
    const play = begin({ light: [9, 5, 5, 3, 2], bestStage: 0 });
    const { game, grid } = play;
    const places = () => grid.cells.map(({ slot, piece }) => [slot, piece.record.lv]);
    const [from, to] = [play.cell(1), play.cell(2)];
    // Not done with `drag`, which would run 40 frames after the release. Slot 1 must still be open
    // when the places are checked after 20.
    play.pick(from, to);
    game.stage.touches.end(1);
    game.frames(20);
    expect(places()).toEqual([0, 2, 3, 4].map((slot, at) => [slot, [9, 6, 3, 2][at]]));
    expect(grid.cells[1]!.toWorld()).toEqual(to);
    game.composeBoxs.addBox(1, 1);
    // The new level 1 cannon takes slot 1, so the levels are now 9, 1, 6, 3, 2. Removing the last
    // and the first leaves 1, 6, 3, which must have moved up to slots 0 to 2 after a second.
    expect(places()[1]).toEqual([1, 1]);
    play.drag(play.cell(4), play.field(2, 1));
    play.drag(play.cell(0), play.field(2, 3));
    game.seconds(1);
    expect(places()).toEqual([1, 6, 3].map((lv, slot) => [slot, lv]));
  });

  it('can pick up a new cannon while it still jumps out of the build button', () => {
    const play = begin({ light: [7, 1], bestStage: 0 });
    const { game, grid } = play;
    const build = () => {
      // Pressing the battle button while its page is already shown builds a cannon. After two
      // frames the figure must still be well below its cell, which proves that the steps after
      // `build` happen during the jump.
      game.bottom.btnEvent(undefined, PAGE.battle);
      game.frames(2);
      expect(grid.cells.at(-1)!.figure.y).toBeLessThan(-20);
    };
    build();
    // Works while the figure is still elsewhere because the touch aims at the cell, which has its
    // own position. The new 1 merges with the old 1 to make the 2.
    play.drag(play.cell(2), play.cell(1));
    expect(levels(play.saved().haveBoxType1)).toEqual([7, 2]);
    // Holding another piece over a new one doesn't interrupt its jump.
    game.composeBoxs.addBox(1, 1);
    game.seconds(1);
    build();
    // Both cells hold level 1, so the held piece hovers over a possible partner while that one is
    // still jumping. Its figure must reach the centre of its cell all the same.
    play.pick(play.cell(2), play.cell(3));
    game.frames(20);
    expect(grid.cells[3]!.figure).toMatchObject({ x: 0, y: 0 });
  });

  it('end with the piece back in its place when the page changes, and only one finger counts', () => {
    const play = begin({ light: [5, 5, 4] });
    const { stage, composeBoxs, bottom, frames } = play.game;
    play.pick(play.cell(0), play.cell(1));
    // A second finger that goes down and up during the drag must neither drop nor replace the held
    // piece.
    stage.touches.start(2, 0, 0);
    stage.touches.end(2);
    expect(composeBoxs.selectBox).toMatchObject({ record: { lv: 5 } });
    bottom.btnEvent(undefined, 4);
    frames(30);
    // The finger lifts only after the page has changed. The late end must not merge the two fives,
    // so all three pieces are still there.
    stage.touches.end(1);
    expect(composeBoxs.selectBox).toBeUndefined();
    expect(play.game.PlayerInfo.boxData.haveBoxType1).toHaveLength(3);
    // There is no event for the end of this touch, but the next finger is the only one on the screen.
    bottom.btnEvent(undefined, 2);
    frames(30);
    play.pick(play.cell(0), play.cell(1));
    const next = play.cell(2);
    // The last argument marks this finger as the only one on the screen. Touch 1 never ended, so
    // the game has to let go of the 5 by itself and pick up the 4.
    stage.touches.start(3, next.x, next.y, true);
    expect(composeBoxs.selectBox).toMatchObject({ record: { lv: 4 } });
  });

  it('show the range of a dragged cannon everywhere on the field, even on its own cell', () => {
    const play = begin({ field: [{ type: 1, lv: 9, x: 2, y: 1 }] });
    const { boxsMap, stage } = play.game;
    // The spies still call the real methods. Their `invocationCallOrder` counts calls across all
    // mocks, so the numbers of the two spies can be compared to see which was called last.
    const ranges = [vi.spyOn(boxsMap, 'showRange'), vi.spyOn(boxsMap, 'hideRange')];
    const own = play.field(2, 1);
    // Fifteen units to the side is still within the piece's own cell. The range must be drawn
    // around the centre of that cell and not around the finger.
    play.pick(own, { x: own.x + 15, y: own.y });
    const [shows, hides] = ranges.map((spy) => spy.mock.invocationCallOrder.at(-1) ?? 0);
    expect(shows).toBeGreaterThan(hides);
    expect(ranges[0].mock.lastCall?.[1]).toEqual(own);
    stage.touches.end(1);
    expect(ranges[1].mock.invocationCallOrder.at(-1)).toBeGreaterThan(shows);
  });

  it('keep hold of a piece when the grid changes, unless the piece is gone', () => {
    const play = begin({ light: [7, 7, 5, 5, 3, 3, 1], field: [{ type: 1, lv: 9, x: 2, y: 1 }] });
    const { game } = play;
    const { composeBoxs, boxsMap, stage } = game;
    // A pair merges automatically in the meantime, but not the pieces that the player may want to merge.
    for (const [from, level, first] of [
      [play.cell(0), 7, [7, 7, 6]],
      [play.field(2, 1), 9, [8, 6, 3]],
    ] as const) {
      play.pick(from, play.field(1, 2));
      // These calls rebuild, extend and sort the grid under the finger. The 21 seconds then leave
      // time for an automatic merge before the hold is checked.
      composeBoxs.updateHaveBoxType(1);
      composeBoxs.redraw();
      composeBoxs.addBox(1, 1);
      composeBoxs.sortBtn();
      game.seconds(21);
      expect(composeBoxs.selectBox?.record.lv).toBe(level);
      expect(levels(play.grid.cells.map(({ piece }) => piece.record)).slice(0, 3)).toEqual(first);
      stage.touches.end(1);
      game.seconds(1);
    }
    play.pick(play.cell(0), play.field(1, 2));
    // This is the case in which the hold has to end without the finger lifting.
    boxsMap.bestMap();
    expect(composeBoxs.selectBox).toBeUndefined();
  });

  it('can merge with a piece that is still flying back, on the field and in the grid', () => {
    const play = begin({ light: [5, 4, 4], field: [{ type: 1, lv: 5, x: 2, y: 1 }] });
    const { touches } = play.game.stage;
    const field = play.field(2, 1);
    // Read once before any merge. The points still fit in the second round, because only a few
    // frames run in between and the gap left by the first cell hasn't closed.
    const cells = [0, 1, 2].map(play.cell) as [Point, Point, Point];
    for (const [home, other] of [
      [field, cells[0]],
      [cells[1], cells[2]],
    ] as const) {
      play.pick(home, play.field(1, 2));
      // No frame runs between this release and the next drop, so the second piece arrives at a
      // home whose owner is still on its way back from the road.
      touches.end(1);
      touches.start(1, other.x, other.y);
      touches.move(1, home.x, home.y);
      touches.end(1);
    }
    play.game.seconds(1);
    expect(play.game.boxsMap.getBoxByPos(field)).toMatchObject({ lv: 6, moving: false });
    expect(play.grid.cells.map(({ piece, lifted }) => [piece.record.lv, lifted])).toEqual([[5, false]]);
  });

  it('turn the page by holding a piece over an arrow', () => {
    const play = begin({ light: [...Array.from({ length: 16 }, () => 9), 7, 7, 7] });
    const { touches } = play.game.stage;
    const arrow = { x: 350, y: play.grid.toWorld().y };
    play.game.PlayerInfo.userData.maxComposeNum = 40;
    play.grid.turn(1);
    play.game.frames(30);
    // Cell 16 is the first one on the second page and holds a 7. Holding it over the left arrow
    // for 60 frames must turn back to the first page while the piece stays in hand.
    play.pick(play.cell(16), { x: -arrow.x, y: arrow.y });
    play.game.frames(60);
    const other = play.cell(0);
    touches.move(1, other.x, other.y);
    touches.end(1);
    play.game.frames(30);
    // The 7 dropped on the first 9 doesn't merge with it but takes the first cell. The second page
    // still starts at index 16, so the first one is full again.
    expect(levels(play.grid.cells.map(({ piece }) => piece.record)).slice(0, 2)).toEqual([7, 9]);
    expect(play.grid.cells.map(({ parent }) => parent?.parent?.name).indexOf('page1')).toBe(16);
  });

  it('can place a piece on the road in the formation editor, which moves the road', () => {
    const play = begin({ light: [5] });
    // Outside the editor the same cell refuses the piece, as the first test shows.
    play.game.game.editing = true;
    play.drag(play.cell(0), play.field(1, 2));
    expect(play.saved().mapBox).toMatchObject([{ lv: 5, x: 1, y: 2 }]);
    expect(play.game.PlayerInfo.mapPathData!.road1).not.toContainEqual({ x: 1, y: 2 });
  });

  it('never lose or duplicate a cannon in random play', () => {
    // One seeded generator serves both the game and the choices of this test, so each run is the
    // same. An added or removed draw changes everything that follows it.
    const random = createRandom(11);
    // The list must not be empty, or the result is undefined despite its type.
    const any = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
    const many = Array.from({ length: 30 }, (_, at) => 1 + (at % 12));
    const play = begin({ light: many, shadow: many, bestStage: 60 }, random);
    const { game, grid } = play;
    const { stage, composeBoxs, bottom, PlayerInfo, boxsMap, host, runs } = game;
    PlayerInfo.userData.maxComposeNum = 40;
    // Gifts would add to what the player owns.
    vi.spyOn(WINDOWS.getBossGift, 'make').mockImplementation(() => void game.monsters.endDelay('getBossGift'));
    PlayerInfo.gameSet.b_star = true;
    let built = 0;
    const build = composeBoxs.addBoxBtn;
    // Set on the object itself, so calls that game code makes through it are counted too. Only a
    // build that reports success adds to the expected sum, by the value of one level 1 cannon.
    composeBoxs.addBoxBtn = (...how) => {
      const done = build.apply(composeBoxs, how);
      if (done) built++;
      return done;
    };
    /** Value of a piece in cannons of level 1. Merging and moving never change the sum. */
    const worth = ({ type, record }: Piece) => 2 ** (record.lv > 12 ? 11 + starsOf({ type, record }) : record.lv - 1);
    const wealth = (boxData = PlayerInfo.boxData) => allPieces(boxData).reduce((sum, piece) => sum + worth(piece), 0);
    // Each list holds levels 1 to 12 twice and then 1 to 6, which is 4095 + 4095 + 63 = 8253, or
    // 16506 for both.
    const before = wealth();

    const point = (): Point => {
      const onField = boxsMap.getPosByColRow(Math.floor(4 * random()), Math.floor(5 * random()));
      // Points to the field in about two of five cases, and whenever the grid is empty, since
      // `any` needs a cell to choose from.
      return random() < 0.4 || grid.cells.length === 0 ? onField : any(grid.cells).toWorld();
    };
    const acts: (() => void)[] = [
      () => composeBoxs.shiftBoxsType(any([1, 2] as const)),
      () => composeBoxs.redraw(),
      () => composeBoxs.addBoxBtn(true),
      () => {
        // Doesn't go through the wrapped `addBoxBtn`, so it has to be counted here.
        composeBoxs.addBox(any([1, 2]), 1, undefined, true);
        built++;
      },
      // This only shows the animation; nothing is granted.
      () => game.game.getGiftAct([{ kind: 'cannon', id: any([101, 201]), num: 2 }]),
      () => composeBoxs.sortBtn(),
      () => bottom.btnEvent(undefined, any([1, 2, 2, 4] as const)),
      () => grid.turn(Math.floor(3 * random())),
      () => {
        host.hide();
        host.show();
      },
      () => composeBoxs.clsSelect(),
      () => {
        const run = runs[any(['autoAdd', 'autoCompose'] as const)];
        if (run.on) run.stop();
        else run.add(30);
      },
      () => boxsMap.bestMap(),
      () => game.Main.open('formation'),
      () => leaveEditor(random() < 0.5),
      // The field becomes larger after some of these steps.
      () => {
        PlayerInfo.userData.bestStage += 5;
        boxsMap.checkIsNextMap();
      },
    ];
    function leaveEditor(keep: boolean): void {
      const foot = game.game.node.find('foot') as FooterButtons | undefined;
      // Does nothing while the editor is closed, so it can be called at any time.
      if (foot) (keep ? foot.main : foot.second).tapped();
    }
    const act = () => {
      any(acts)();
      game.frames(1);
    };
    /** Checks that the screen shows the records: each piece once, on its cell. */
    function expectShown(): void {
      // Everything has to come to rest before the comparison: fingers are lifted, the editor is
      // closed and the battle page is opened. The editing flag may be set only after the real
      // editor has been left; it then keeps new merges from starting during the two seconds in
      // which animations finish.
      stage.touches.cancelAll();
      leaveEditor(random() < 0.5);
      game.frames(30);
      bottom.btnEvent(undefined, 2);
      // Automatic builds and merges pause while the formation editor is open.
      game.game.editing = true;
      game.seconds(2);
      game.game.editing = false;
      const { mapBox, haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
      const records = composeBoxs.nowTypeIndex === 1 ? haveBoxType1 : haveBoxType2;
      expect(new Set(grid.cells.map(({ piece }) => piece.record))).toEqual(new Set(records));
      const count = grid.cells.length;
      for (const [slot, cell] of grid.cells.entries()) {
        // All gaps have closed by now, so the index in the list is also the slot. Slot 17, for
        // example, is place 1 on page 1.
        const page = pageOf(slot);
        const layout = pageLayout(cellsOnPage(page, count), count > 16);
        const place = cellPosition(layout, slot - 16 * page);
        const { x, y, width, scale, opacity, figure } = cell;
        // Combines all deviations in one number: position, width, scale and the offset of the
        // figure. It is close to 0 only if each of them is.
        const away = Math.hypot(x - place.x, y - place.y, width - layout.width, scale - 1, figure.x, figure.y);
        expect([away < 0.01, opacity, cell.lifted, figure.active]).toEqual([true, 255, false, true]);
        expect(cell.parent!.parent!.name).toBe(`page${page}`);
      }
      const pictures = picturesOn(game.game.node);
      // Pieces on other pages are inactive and not counted. With 20 pieces in the grid, page 1
      // open and 3 on the field, 4 + 3 = 7 pictures must be found, so a leftover picture of a
      // dragged piece would show up here.
      expect(pictures).toHaveLength(cellsOnPage(grid.page, count) + mapBox.length);
      const odd = pictures.filter(({ scale, opacity, mark }) => scale !== 1 || opacity !== 255 || mark !== 'normal');
      expect(odd).toHaveLength(0);
      const standing = mapBox.map(({ x, y }) => boxsMap.getBoxByPos(boxsMap.getPosByColRow(x, y)));
      expect(standing).toMatchObject(mapBox.map(({ type, lv }) => ({ type, lv, moving: false })));
    }
    for (let turn = 0; turn < 3000; turn++) {
      const [from, to] = [point(), point()];
      // Each turn uses a new finger that claims to be the only one. This also has to clear up
      // after a turn whose touch never ended.
      stage.touches.start(turn, from.x, from.y, true);
      game.frames(Math.floor(4 * random()));
      if (random() < 0.1) act();
      stage.touches.move(turn, to.x, to.y);
      game.frames(Math.floor(4 * random()));
      // Sometimes the event for the end of a touch is missing.
      if (random() < 0.95) stage.touches.end(turn);
      game.frames(Math.floor(20 * random()));
      if (random() < 0.2) act();
      // The sum is compared after each turn, even in the middle of animations. The slower check of
      // the whole screen runs in every 50th turn, 60 times in all.
      expect(wealth()).toBe(before + built);
      if (turn % 50 === 0) expectShown();
    }
    // Makes sure that the run really merged a lot, since the sums would also hold if nothing had
    // happened.
    expect(PlayerInfo.questData.composeNum![0]).toBeGreaterThan(100);
    // The save contains everything.
    const after = startGame({ storage: game.storage });
    after.seconds(2);
    expect(wealth(after.PlayerInfo.boxData)).toBe(before + built);
  });
});
