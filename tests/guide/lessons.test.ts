import { describe, expect, it } from 'vitest';
import type { GridView } from '../../src/board/grid/gridView.ts';
import { encodeNum, ZERO } from '../../src/core/encoding.ts';
import { learn } from '../learn.ts';
import { startGame } from '../startGame.ts';

it('leads a new player from the first cannon to one of level 4', () => {
  const world = startGame();
  world.seconds(3);
  const lines = learn(world);
  const { userData, boxData, researchData } = world.PlayerInfo;
  expect([userData.firstGame, userData.stage]).toEqual([false, 3]);
  expect(boxData.mapBox.map(({ lv }) => lv).sort()).toEqual([2, 4]);
  expect(researchData.research1).toHaveLength(4);
  expect(lines).toHaveLength(17);
});

it('goes on without the lessons where a first game was left', () => {
  const world = startGame();
  world.seconds(3);
  const { storage } = world;
  world.stage.touches.start(0, 0, 0);
  world.stage.touches.end(0);
  world.seconds(2);
  const later = startGame({ storage });
  later.seconds(5);
  expect([later.PlayerInfo.userData.firstGame, later.Guide!.node.active]).toEqual([false, false]);
  expect(later.monsters.monstersJs.length).toBeGreaterThan(0);
});

/** A player who has beaten the boss before a stage, and has read what it opens. */
function reach(stage: number, grid = [5, 4, 3]) {
  const kinds = [1, 2, 3, 4, 5].map((lv) => ({ id: 100 + lv, lv: ZERO }));
  const world = startGame({
    save: {
      userData: { firstGame: false, bestStage: stage - 2, stage: stage - 2, gem: encodeNum(0) },
      researchData: { research1: kinds },
      boxData: { haveBoxType1: grid.map((lv) => ({ lv })), mapBox: [{ type: 1, lv: 5, x: 2, y: 1 }] },
    },
  });
  world.seconds(3);
  world.monsters.clsMonsters();
  world.stageAct.stageUp();
  world.seconds(2);
  world.tap(world.game.getBossGift!.find('getBtn')!);
  world.seconds(4);
  world.tap(world.game.unlock!.find('close')!);
  world.seconds(3);
  return world;
}

describe('what opens', () => {
  it.each([
    [11, 0],
    [16, 8],
    [21, 11],
    [26, 0],
    [31, 1],
    [46, 6],
    [51, 0],
    [56, 2],
    [66, 2],
    [71, 0],
    [76, 19],
    [251, 31],
  ])('is shown at stage %i, in %i lines, and the game goes on', (stage, count) => {
    const world = reach(stage);
    expect(world.Guide!.node.active).toBe(true);
    expect(learn(world)).toHaveLength(count);
    expect([world.Guide!.node.active, world.Guide!.holdsWave]).toEqual([false, false]);
  });

  it('costs nothing while it is learnt', () => {
    const research = reach(21);
    research.frames(10);
    learn(research);
    expect([1, 5].map((kind) => research.Main.getResearchLvById(1, kind))).toEqual([0, 3]);

    const runes = reach(76);
    learn(runes);
    const { haveStone, stoneUsed } = runes.PlayerInfo.stoneData;
    expect(haveStone[0]).toMatchObject({ lv: 1, num: 1 });
    expect(stoneUsed[2][1]).toBe(0);
  });

  it('leads through all that a first match needs', () => {
    const world = reach(251);
    learn(world);
    const { userData, boxData } = world.PlayerInfo;
    const { skill, bd } = userData.pvpData;
    expect([skill, bd.slice(0, 2)]).toEqual([
      [1, 2, 4],
      [1, 4],
    ]);
    expect(boxData.pvpBoxs).toHaveLength(6);
  });

  it.each([5, 15, 25, 29])('goes on with what is still to be chosen when it was left at step %d', (step) => {
    const world = reach(251);
    learn(world, step);
    world.host.hide();
    const later = startGame({ storage: world.storage });
    later.seconds(2);
    later.Main.open('pvpWindow');
    later.seconds(1);
    learn(later);
    const { skill, bd } = later.PlayerInfo.userData.pvpData;
    expect([skill, bd.slice(0, 2), later.Guide!.node.active]).toEqual([[1, 2, 4], [1, 4], false]);
  });

  it.each([
    ['few cannons', [5, 4, 3]],
    ['a grid of several pages', Array(30).fill(2)],
  ])('leads the monsters a longer way, with %s', (_what, grid) => {
    const world = reach(16, grid);
    (world.game.node.find('grid') as GridView).turn(1);
    learn(world);
    expect(world.PlayerInfo.boxData.mapBox).toHaveLength(4);
    expect([world.game.editing, world.Guide!.node.active]).toEqual([false, false]);
  });
});
