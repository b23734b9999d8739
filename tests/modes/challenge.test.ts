/*
 * Plays the puzzles of the challenge mode through the real windows: it opens the puzzle window,
 * drags cannons from the merge grid to the battlefield, starts the fight and reads the outcome
 * from the player's record. Helpers hide the taps and the waiting, and they depend on order, since
 * a puzzle must be open before cannons can be placed, and the maps must be loaded before a puzzle
 * can open. The tests cover the solutions, the price of a try, the stage that unlocks a puzzle,
 * and the tutorial.
 */
import { beforeEach, expect, test } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { Records } from '../../src/core/records.ts';
import { loadMaps } from '../../src/modes/challenge/challengeFight.ts';
import { playTutorial } from '../playTutorial.ts';
import { startGame } from '../startGame.ts';

/** A solution for each puzzle: cannon ids, each followed by column and row. */
const SOLUTIONS = [
  '109:21 110:02 207:23',
  '212:30 207:11 112:12 207:32',
  '105:01 111:31 108:13 110:34 205:44',
  '210:11 206:21 106:12 105:22 206:32 212:13 106:43 103:05 106:25 206:35 108:45',
  '107:11 207:12 208:32 210:33 112:04 117:44',
  '218:31',
  '118:21 115:31 216:41 215:32 116:52 113:03 213:13 218:33 217:43',
  '218:11 115:21 118:31 213:41 117:33 215:14 116:24 214:54',
  '213:30 113:40 214:50 118:11 215:51 213:32 212:52 115:14 218:34 114:44 116:54 113:15 216:25 118:35 218:45 116:55 215:36',
  '115:11 115:21 113:31 112:42 215:43 118:04 117:44 218:25 116:35 214:45',
  '114:11 118:12 218:13 218:14 218:15',
  '208:11 213:21 211:41 115:51 118:32 115:42 214:52 211:53 114:35',
  '207:41 118:32 213:42 113:52 117:14 115:24 216:44 215:55',
  '218:11 213:21 214:31 118:22 115:32 215:13',
  '117:12 117:22 118:32 218:53 214:14',
  '208:40 113:41 118:42 215:13 213:33 115:14 117:34 214:15 116:35 112:45',
  '118:20 214:41 117:51 112:61',
  '214:11 213:31 118:41 112:12 208:62 118:15 115:25 213:35 115:45',
  '115:21 117:41 207:24 213:34 118:15 117:25 208:35 109:55 112:56',
  '208:11 218:31 118:41 213:13 115:23 213:33 109:53 115:54 214:15 207:25 112:35 115:45 116:06',
  '212:00 116:01 208:11 112:31 114:51 207:52 217:13 213:14 213:24 118:34 218:44 116:54 113:15 218:25 113:06 117:16 114:26 215:56',
  '109:11 116:21 208:31 213:41 109:51 117:12 112:22 207:23 118:43 207:53',
  '208:41 210:51 116:53 116:63 207:24 115:54 208:25 118:35',
  '116:20 207:30 107:12 112:22 207:42 209:14 109:35 109:45 107:55 208:65',
  '112:21 207:22 209:32 208:52 109:13 213:33 118:24 216:15 109:55 115:56',
];

// Vitest waits for the returned promise, so the maps are there before a test presses the start
// button.
beforeEach(loadMaps);

interface Progress {
  solved?: number;
  times?: number;
  guide?: number;
  diamonds?: number;
  bestStage?: number;
}

/**
 * Starts a game with the given progress. The default best stage of 1200 is high enough to unlock
 * each puzzle solved here, and the saved boxes give the player a battlefield of their own that a
 * puzzle could damage.
 */
function challenge({ solved = 0, times = 0, guide = 0, diamonds = 0, bestStage = 1200 }: Progress = {}) {
  const none = encodeNum(0);
  const tiaozhan: Records['userData']['tiaozhan'] = {
    stage: encodeNum(solved),
    times,
    guide,
    buff: { cannon: none, magic: none },
  };
  const diamond = encodeNum(diamonds);
  const world = startGame({
    save: {
      userData: { stage: bestStage, bestStage, diamond, tiaozhan },
      boxData: { mapBox: [{ type: 1, lv: 12, x: 2, y: 2 }], haveBoxType1: [{ lv: 3 }], haveBoxType2: [{ lv: 4 }] },
    },
  });
  world.seconds(1);
  return world;
}
type World = ReturnType<typeof challenge>;

/**
 * Walks down from the main node, looking for each name of the path inside the node found before
 * it.
 */
const find = ({ Main }: World, path: string) => path.split('/').reduce((node, name) => node.find(name)!, Main.node);

function press(world: World, path: string): void {
  world.tap(find(world, path));
  world.seconds(1);
}

function open(world: World, puzzle?: number): void {
  world.Main.open('tiaozhanWindow', puzzle);
  world.seconds(1);
  press(world, 'tiaozhanWindow/start');
}

/** Drags a cannon from the merge grid to its cell. */
function place({ composeBoxs, boxsMap, game, stage, frames }: World, text: string): void {
  // For 109:21 the id 109 means type 1 and level 9, and the cell 21 means column 2 and row 1.
  const [id, cell] = text.split(':').map(Number) as [number, number];
  const type = Math.floor(id / 100) as 1 | 2;
  // The grid has to show the cannon's type before its place is looked up. The frames in between
  // let the game react to the switch, and later to the drag before the finger is lifted.
  composeBoxs.shiftBoxsType(type, true);
  frames(2);
  const from = composeBoxs.placeOf(game.tiaozhanBox![type]!.find(({ lv }) => lv === id % 100)!)!;
  const to = boxsMap.getPosByColRow(Math.floor(cell / 10), cell % 10);
  stage.touches.start(0, from.x, from.y);
  stage.touches.move(0, to.x, to.y);
  frames(2);
  stage.touches.end(0);
  frames(20);
}

function solve(world: World, puzzle: number): void {
  for (const text of SOLUTIONS[puzzle - 1]!.split(' ')) place(world, text);
  press(world, 'tiaozhanNode/main');
  // The limit of 300 seconds keeps a fight that doesn't end from hanging the test. The extra
  // second afterwards leaves time for the result window.
  for (let i = 0; i < 300 && world.fights.now?.running; i++) world.seconds(1);
  world.seconds(1);
}

test('every puzzle can be solved, and the player’s own battlefield stays unchanged', () => {
  const world = challenge({ diamonds: 10_000 });
  const { userData } = world.PlayerInfo;
  // The clone is needed because the game goes on working with the live objects, and a mere
  // reference would change along with them.
  const own = () => structuredClone([world.PlayerInfo.boxData.mapBox, world.PlayerInfo.mapPathData]);
  const before = own();
  for (let puzzle = 1; puzzle <= SOLUTIONS.length; puzzle++) {
    open(world);
    solve(world, puzzle);
    expect(decodeNum(userData.tiaozhan.stage)).toBe(puzzle);
    press(world, 'tiaozhanResult/okBtn');
    press(world, 'tiaozhanWindow/close');
  }
  expect(own()).toEqual(before);
  // The first try was free; each later one cost as much as the second try of a day.
  expect(decodeNum(userData.diamond)).toBe(10_000 - 24 * 20);
  expect(world.Global.tiaozhanBuff).toEqual({ cannon: 0.85, magic: 0.85 });
  const items = [1012, 1013, 1021].map((id) => world.held(id));
  expect(items).toEqual([2, 1, 14]);
  // There is no further puzzle to open.
  open(world);
  // All 25 puzzles are solved, so the start button has nothing to begin.
  expect(world.fights.now).toBeUndefined();
}, 60_000);

test('the price rises with each try, and a try that can’t start costs nothing', () => {
  const world = challenge({ diamonds: 45 });
  const { userData } = world.PlayerInfo;
  const purse = () => [decodeNum(userData.diamond), userData.tiaozhan.times];
  open(world);
  for (const text of ['212:21', '211:02']) place(world, text);
  // These two cannons don't make a valid start: the puzzle stays open without a running fight, and
  // neither diamonds nor tries are counted.
  press(world, 'tiaozhanNode/main');
  expect([world.fights.now!.running, purse()]).toEqual([false, [45, 0]]);
  press(world, 'tiaozhanNode/second');
  press(world, 'tiaozhanWindow/start');

  place(world, '107:21');
  // Each row holds the diamonds and tries after pressing start. The first try is free but counted,
  // the second costs 20. A single cannon at 107:21 loses both fights, and it stays in place for
  // the next try.
  for (const paid of [
    [45, 1],
    [25, 2],
  ]) {
    press(world, 'tiaozhanNode/main');
    expect(purse()).toEqual(paid);
    for (let i = 0; i < 100 && world.fights.now!.running; i++) world.seconds(1);
    world.seconds(2);
    press(world, 'tiaozhanResult/okBtn');
    expect(world.game.mapBoxData).toHaveLength(1);
  }
  press(world, 'tiaozhanNode/main');
  // The third try costs more than the 25 diamonds left, so it is refused and not counted.
  expect([world.fights.now!.running, purse()]).toEqual([false, [25, 2]]);
  press(world, 'tiaozhanNode/second');

  // Solved puzzles can be played again for free.
  press(world, 'tiaozhanWindow/close');
  userData.tiaozhan.stage = encodeNum(1);
  open(world, 1);
  solve(world, 1);
  // Solving an earlier puzzle again leaves the purse, the number of tries and the progress as they
  // were, and no result window is open afterwards.
  expect([purse(), userData.tiaozhan.stage, world.game.tiaozhanResult]).toEqual([[25, 2], encodeNum(1), undefined]);
});

test('the list of monsters closes when the puzzle ends', () => {
  const world = challenge();
  open(world);
  for (const text of SOLUTIONS[0]!.split(' ')) place(world, text);
  press(world, 'tiaozhanNode/main');
  press(world, 'tiaozhanTitle/monsterBtn');
  expect(world.game.monsterList).toBeDefined();
  // Waits until the fight is gone altogether, not just until it stops running, because the list
  // has to close along with it.
  for (let i = 0; i < 100 && world.fights.now; i++) world.seconds(1);
  world.seconds(1);
  expect([world.fights.now, world.game.monsterList]).toEqual([undefined, undefined]);
});

test('a puzzle is locked until the player reaches its stage', () => {
  const world = challenge({ solved: 4, bestStage: 198 });
  open(world);
  expect(world.fights.now).toBeUndefined();
  world.PlayerInfo.userData.bestStage = 199;
  // The puzzle window stays open throughout. Once the new best stage is saved and two frames have
  // passed, its start button works without reopening it.
  world.PlayerInfo.saveUserData('userData');
  world.frames(2);
  press(world, 'tiaozhanWindow/start');
  expect(world.fights.now?.kind).toBe('challenge');
});

test('the tutorial explains the first puzzle, and only once', () => {
  const world = challenge({ guide: 1 });
  world.Main.open('tiaozhanWindow');
  world.seconds(1);
  const lines = playTutorial(world);
  expect([lines[0], lines.at(-1)]).toEqual(['趣味闯关，我来出题，你来解！', '点击？号圈圈查看说明']);
  expect(lines).toContain('请点击关闭按钮');
  expect(world.game.tiaozhanHelp).toBeDefined();
  // A second game from the same storage shows that the finished tutorial was saved and not just
  // remembered by the running game.
  const later = startGame({ storage: world.storage });
  later.seconds(1);
  expect(later.PlayerInfo.userData.tiaozhan.guide).toBe(0);
});
