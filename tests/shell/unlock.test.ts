import { expect, it } from 'vitest';
import { previewAt } from '../../src/shell/unlock/preview.ts';
import { goHome, playTutorial } from '../playTutorial.ts';
import { startGame } from '../startGame.ts';

/** Starts a game in which the player has just cleared the stage before `stage`. */
function reach(stage: number, userData: object = {}) {
  const reached = { stage: stage - 2, bestStage: stage - 2 };
  const world = startGame({ save: { userData: { ...reached, ...userData } } });
  const { seconds, stageAct, monsters } = world;
  seconds(2);
  monsters.clsAll();
  stageAct.stageUp();
  seconds(1);
  world.game.getBossGift?.close();
  seconds(2.5);
  return world;
}

it.each([
  ['its button', 51, (world: ReturnType<typeof reach>) => world.tap(world.game.unlock!.find('close')!)],
  ['the queue', 51, (world: ReturnType<typeof reach>) => world.Main.hidePop()],
  // This popup doesn't pause the waves, but the boss gift before it does.
  ['its button', 81, (world: ReturnType<typeof reach>) => world.tap(world.game.unlock!.find('close')!)],
])('the waves pause until the popup has been closed by %s, at stage %i', (_way, stage, close) => {
  const world = reach(stage);
  const { game, monsters, seconds } = world;
  expect([game.unlock?.live, monsters.pauseStage]).toEqual([true, true]);
  close(world);
  seconds(2);
  expect([game.unlock, monsters.pauseStage]).toEqual([undefined, false]);
  expect(monsters.monsterCount).toBeGreaterThan(0);
});

it.each([
  ['unlock', { unlocked: 76 }],
  ['getBossGift', { bossGift: true }],
] as const)('waves also wait for a popup that was left open at the last visit: %s', (popup, left) => {
  const { game, monsters, seconds, PlayerInfo } = startGame({
    save: { userData: { stage: 75, bestStage: 75, ...left } },
  });
  seconds(60);
  expect([monsters.monsterCount, PlayerInfo.userData.stage]).toEqual([0, 75]);
  game[popup]!.close();
  seconds(2);
  expect(monsters.monsterCount).toBeGreaterThan(0);
});

it('rainbow time unlocks with a full gauge', () => {
  expect(reach(31, { rainbowExp: 0 }).PlayerInfo.userData.rainbowExp).toBe(700);
});

it('every unlock popup flies to the place of its feature', () => {
  const world = reach(11);
  const { game, Main, Global, PlayerInfo, seconds, tap } = world;
  const silent = [36, 101, 151, 251];
  const later = Global.unlockStageList.filter((stage) => stage > 11 && !silent.includes(stage) && stage <= 400);
  for (const stage of later) {
    tap(game.unlock!.find('close')!);
    seconds(3);
    expect([stage, game.unlock, Main.flights.children.length]).toEqual([stage, undefined, 0]);
    playTutorial(world);
    goHome(world);
    PlayerInfo.userData.bestStage = stage - 1;
    Main.checkUnlock();
    seconds(1.5);
  }
});

it.each([
  [3, [6, 11, 16, 21, 26], 0, 65 * 0.5],
  [14, [6, 11, 16, 21, 26], 2, 65 + 140 * 1.6],
  [26, [21, 26, 31, 36, 41], 2, 65 + 140],
  [14999, [12500, 13000, 13500, 14000, 15000], 4, 65 + 140 * (3 + 0.999)],
  [15000, [6, 11, 16, 21, 26], -1, 690],
])('preview after stage %s', (stage, stages, next, width) => {
  const preview = previewAt(stage);
  expect([preview.stages, preview.next]).toEqual([stages, next]);
  expect(preview.share * 690).toBeCloseTo(width);
});
