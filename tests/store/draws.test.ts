/*
 * Checks two limits on getting cannons: the space in the grid and the stage that unlocks the
 * second type. Each test starts a game from a prepared save and calls the store functions
 * directly, without its windows.
 */
import { expect, it } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { buyCannons, drawBlockedReason } from '../../src/store/draws.ts';
import { startGame } from '../startGame.ts';

it("gods and demons don't count towards the limit of light and shadow cannons", () => {
  const grid = (cannons: number) => [
    ...Array.from({ length: 12 }, (_, i) => ({ lv: 31, d: { i, l: encodeNum(1), star: encodeNum(5) } })),
    ...Array.from({ length: cannons }, () => ({ lv: 1 })),
  ];
  // With the 12 special entries, the grids hold 90 and 91. A draw is possible with 78 ordinary
  // cannons and blocked with 79.
  const answers = [78, 79].map((cannons) => {
    const save = { boxData: { haveBoxType1: grid(cannons) } };
    startGame({ save }).seconds(1);
    return drawBlockedReason(1);
  });
  expect(answers).toEqual([undefined, '合成室放不下了，请合成后购买!']);
});

it('grants no shadow cannon before these are unlocked, on hosts whose store opens early', () => {
  const { PlayerInfo, seconds } = startGame({ save: { userData: { stage: 3, bestStage: 3 } } });
  seconds(1);
  const before = PlayerInfo.boxData.haveBoxType2.length;
  for (let i = 0; i < 3; i++) buyCannons(10, 'free');
  expect(PlayerInfo.boxData.haveBoxType2).toHaveLength(before);
});
