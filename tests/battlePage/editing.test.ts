/*
 * Edits formations the way a player does, by dragging pieces between the merge grid, the field and
 * the road, and compares the records before, during and after. Most tests take a snapshot with
 * state, open the editor, drag, and leave with the save or the discard button of the footer. One
 * reloads the game from its storage instead of leaving, and the last one calls Formation directly
 * without a game.
 */
import { describe, expect, it } from 'vitest';
import { Formation } from '../../src/battlePage/modes/formation.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { allPieces } from '../../src/core/pieces.ts';
import type { BoxData, GridRecord, MapRecord, StarCannonRecord } from '../../src/core/records.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import type { FooterButtons } from '../../src/ui/fullScreenWindow.ts';
import { startGame } from '../startGame.ts';

/** Tests of the formation editor: opening it, changing the field, and leaving it with or without saving. */

const starCannon = (i: number): StarCannonRecord => ({ i, l: encodeNum(1), star: encodeNum(2) });

/**
 * With a storage, the game continues from what an earlier one left there, and the stage and pieces
 * passed here are not used. Otherwise it starts from a save with just the given pieces.
 */
function begin({
  bestStage = 20,
  storage,
  ...boxData
}: Partial<BoxData> & { bestStage?: number; storage?: Map<string, string> }) {
  const game = startGame(
    storage
      ? { storage }
      : {
          save: {
            userData: { stage: bestStage, bestStage, NV: 50 },
            boxData: { mapBox: [], haveBoxType1: [], haveBoxType2: [], haveBoxType3: [], ...boxData },
          },
        },
  );
  game.seconds(2);
  const { touches } = game.stage;
  const { PlayerInfo } = game;
  const grid = game.composeBoxs.node.find('grid') as Node & { cells: Node[] };
  const foot = () => game.game.node.find('foot') as FooterButtons | undefined;
  return {
    ...game,
    game,
    grid,
    open: () => game.Main.open('formation'),
    // The main button of the footer saves and the second one discards. The frames before the tap
    // let the footer settle, and those after it let the editor close.
    leave(keep: boolean) {
      const { main, second } = foot()!;
      game.frames(20);
      game.tap(keep ? main : second);
      game.frames(40);
    },
    // Leaves a few frames between start, move and end, so that the game sees three separate steps.
    // The long wait at the end lets the drop and a possible merge finish before the next drag
    // reads positions.
    drag(from: Point, to: Point) {
      touches.start(1, from.x, from.y);
      game.frames(4);
      touches.move(1, to.x, to.y);
      game.frames(4);
      touches.end(1);
      game.frames(40);
    },
    field: (x: number, y: number) => game.boxsMap.getPosByColRow(x, y),
    /** Returns a cell of the road that the road can also avoid. */
    road: () => PlayerInfo.mapPathData!.road1!.find((cell) => game.boxsMap.checkRoad(cell))!,
    /** Returns the positions of all pieces, independent of the order of the lists. */
    state() {
      const { mapBox, haveBoxType1, haveBoxType2, haveBoxType3 } = PlayerInfo.boxData;
      // Turns records into strings to sort them. The order within a list is ignored, but the list
      // that holds a piece still matters.
      const sorted = (list: GridRecord[]) => list.map((record) => JSON.stringify(record)).sort();
      return { lists: [mapBox, haveBoxType1, haveBoxType2, haveBoxType3].map(sorted), roads: PlayerInfo.mapPathData };
    },
    // Reads the quest counter for merges, which is missing until something was counted.
    merges: () => PlayerInfo.questData.composeNum?.[0] ?? 0,
  };
}

describe('the formation editor', () => {
  it('opens when it is unlocked and nothing else is in progress', () => {
    // Stage 14 is too early for the editor, while the default of 20 in the other tests is enough.
    const early = begin({ bestStage: 14 });
    early.open();
    expect(early.game.game.editing).toBe(false);
    const { game, open, seconds } = begin({ bestStage: 40 });
    const { monsters } = game;
    game.game.gameOver = true;
    open();
    expect(game.game.editing).toBe(false);
    // Each obstacle is removed before the next is tried, so every refusal has a single cause.
    game.game.gameOver = false;
    game.bottom.startRainbowTIme();
    open();
    expect(game.game.editing).toBe(false);
    game.bottom.hideRainbow();
    seconds(4);
    // Makes sure that monsters are on the field first, so that the later count of 0 shows that the
    // editor removed them and that none arrived in ten seconds.
    expect(monsters.monstersJs.length).toBeGreaterThan(0);
    open();
    seconds(10);
    expect([game.game.editing, monsters.monstersJs.length]).toEqual([true, 0]);
    // The bottom bar doesn't work either.
    game.bottom.btnEvent(undefined, 4);
    expect(game.Main.nowIndex).toBe(2);
  });

  it.each([false, true])(
    'closes with "save" %s: positions, merges and roads are kept or restored, and the stage starts again',
    (keep) => {
      const play = begin({
        haveBoxType1: [{ lv: 5 }, { lv: 5 }, { lv: 6 }, { lv: 3 }],
        mapBox: [
          { type: 1, lv: 7, x: 2, y: 1 },
          { type: 1, lv: 13, x: 1, y: 1, d: starCannon(1) },
        ],
      });
      const { game, grid, field, drag } = play;
      const before = play.state();
      play.open();
      game.frames(30);
      // The grid has 6, 5, 5, 3. The fives merge to a 6, the sixes to a 7, and that merges with the 7 on the field.
      drag(grid.cells[1]!.toWorld(), grid.cells[2]!.toWorld());
      // Each merge shortens the grid, so the same cell numbers mean other pieces: it holds 6, 6, 3
      // after the first drag, 7, 3 after the second, and only the 3 after the third.
      drag(grid.cells[0]!.toWorld(), grid.cells[1]!.toWorld());
      drag(grid.cells[0]!.toWorld(), field(2, 1));
      const road = play.road();
      // Drops the remaining 3 on the road. The road has to take another way, so its path becomes
      // part of what is saved or restored.
      drag(grid.cells[0]!.toWorld(), field(road.x, road.y));
      const edited = play.state();
      expect(edited.lists[0]).toContain(JSON.stringify({ type: 1, lv: 8, x: 2, y: 1 }));
      expect(edited.roads!.road1).not.toContainEqual(road);
      // Merges in the editor don't count for the quest yet, because they may still be undone.
      // Saving adds all three at once, discarding adds none.
      expect(play.merges()).toBe(0);
      play.leave(keep);
      expect(play.state()).toEqual(keep ? edited : before);
      expect(play.merges()).toBe(keep ? 3 : 0);
      // The time is below 60 only because the stage began again when the editor closed, about 40
      // frames ago.
      expect([game.game.editing, game.monsters.time < 60]).toEqual([false, true]);
      // Looks at the running field as well as the records: both must show the same cannon, and its
      // cell must not belong to the road.
      const cell = game.boxsMap.getBoxByPos(field(2, 1));
      expect(cell).toMatchObject({ lv: keep ? 8 : 7, isRoad: false });
      game.seconds(5);
      expect(game.monsters.monstersJs.length).toBeGreaterThan(0);
    },
  );

  it('only restores positions: used, sold, upgraded and new pieces stay as they are', () => {
    const play = begin({
      haveBoxType1: [{ lv: 13, d: starCannon(3) }, { lv: 5 }, { lv: 5 }],
      mapBox: [
        { type: 1, lv: 13, x: 2, y: 1, d: starCannon(1) },
        { type: 1, lv: 14, x: 1, y: 1, d: starCannon(2) },
        { type: 1, lv: 4, x: 1, y: 3 },
      ],
    });
    const { game, grid } = play;
    const { PlayerInfo } = game;
    play.open();
    game.frames(30);
    // Cell 0 holds the star cannon, so these are the two fives, which merge to a 6.
    play.drag(grid.cells[1]!.toWorld(), grid.cells[2]!.toWorld());
    game.boxsMap.bestMap('clsAll');
    // The merged cannon is sold, one star cannon is merged into another, and a gift arrives.
    const lights = PlayerInfo.boxData.haveBoxType1;
    lights.splice(
      lights.findIndex(({ lv }) => lv === 6),
      1,
    );
    // Cannon 2 is used up by the merge, and cannon 1 gets 3 stars below. Discarding must neither
    // bring back the one nor reset the other.
    expect(game.game.removePaoById(2)).toBe(true);
    const fed = game.game.getPaoById(1)!;
    fed.d = { ...(fed.d as StarCannonRecord), star: encodeNum(3) };
    game.composeBoxs.addBox(2, 8);
    play.leave(false);
    const { mapBox, haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
    // Positions come from before the edit, details from now: cannon 1 is back at its old place
    // with its 3 stars, the 4 is back too, and the place of cannon 2 stays empty.
    expect(mapBox).toEqual([
      { type: 1, lv: 13, x: 2, y: 1, d: { ...starCannon(1), star: encodeNum(3) } },
      { type: 1, lv: 4, x: 1, y: 3 },
    ]);
    // The fives don't return, since the 6 they became was sold. The gift stays in the second list
    // although it arrived during the edit.
    expect([haveBoxType1, haveBoxType2]).toEqual([[{ lv: 13, d: starCannon(3) }], [{ lv: 8 }]]);
    // That merge can't be undone, so it counts.
    expect(play.merges()).toBe(1);
  });

  it('loses nothing when the page is closed in the middle of editing', () => {
    const play = begin({
      haveBoxType1: [{ lv: 9 }, { lv: 13, d: starCannon(3) }],
      mapBox: [
        { type: 1, lv: 7, x: 2, y: 1 },
        { type: 2, lv: 13, x: 1, y: 1, d: starCannon(1) },
      ],
    });
    play.open();
    play.game.frames(30);
    const road = play.road();
    // Moves the 7 onto the road, so both a position and a path differ from the last normal state
    // when the game is abandoned.
    play.drag(play.field(2, 1), play.field(road.x, road.y));
    const left = play.state();
    // Starts a second game from the same storage, with the editor of the first still open.
    const after = begin({ storage: play.storage });
    expect(after.state()).toEqual(left);
    // Four pieces went in, so none was lost and none was stored twice.
    expect(allPieces(after.game.PlayerInfo.boxData)).toHaveLength(4);
    expect([after.game.game.editing, after.game.boxsMap.getBoxByPos(after.field(road.x, road.y))]).toMatchObject([
      false,
      { lv: 7, isRoad: false },
    ]);
  });

  it('does not split another cannon if the merged one is gone', () => {
    const onField: MapRecord = { type: 1, lv: 6, x: 2, y: 1 };
    const boxData = { mapBox: [onField], haveBoxType1: [], haveBoxType2: [], haveBoxType3: [] } as unknown as BoxData;
    // Two fives were merged to a 6, and that with another 6 to a 7, which is gone.
    const merges = [5, 6].map((from) => ({ type: 1 as const, lv: from + 1, from, newStar: false }));
    // The 6 on the field has the type and level of the first merge's result, but it is another
    // cannon. Undoing starts from the 7, and as that is gone, the merge before it can't be undone
    // either, so no fives may appear.
    new Formation({ boxData, mapPathData: null }).restore({ boxData, mapPathData: null }, merges);
    expect([boxData.mapBox, boxData.haveBoxType1]).toEqual([[onField], []]);
  });
});
