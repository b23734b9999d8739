/*
 * Starts the tutorial of the challenge mode before its maps are loaded, then loads them and checks
 * that the tutorial goes on from the start button into the first fight.
 */
import { expect, test } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { loadMaps } from '../../src/modes/challenge/challengeFight.ts';
import { playTutorial } from '../playTutorial.ts';
import { startGame } from '../startGame.ts';

// In a file of its own, because the other tests of the Fun Challenge load the maps first.
test('on a slow connection the tutorial waits for the maps without blocking the player', async () => {
  const none = encodeNum(0);
  const tiaozhan = { stage: none, times: 0, guide: 1, buff: { cannon: none, magic: none } };
  const world = startGame({ save: { userData: { stage: 100, bestStage: 100, tiaozhan } } });
  const { Guide, Main, game, fights, seconds, tap, tips } = world;
  seconds(1);
  Main.open('tiaozhanWindow');
  seconds(1);
  tap(game.tiaozhanWindow!.find('start')!);
  seconds(1);
  // The early tap brings up a loading message. No lesson is active, which leaves the player free,
  // and the tutorial is still marked as pending.
  expect([tips, Guide!.lesson, tiaozhan.guide]).toEqual([['资源加载中，请稍后再试'], undefined, 1]);
  await loadMaps();
  seconds(1);
  expect(playTutorial(world, 4).at(-1)).toBe('请点击立即挑战按钮');
  seconds(1);
  expect([Guide!.lesson, fights.now?.kind]).toEqual(['challenge', 'challenge']);
});
