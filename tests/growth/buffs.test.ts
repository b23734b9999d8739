/*
 * Checks how saved levels become the bonuses kept in the Global singleton. A test writes levels
 * into PlayerInfo, calls the matching update function, and reads the result from Global. Both
 * singletons are shared, so a new world is made before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { updateMedalBuff } from '../../src/growth/medals.ts';
import { updateInsertedStoneAttr } from '../../src/growth/runes.ts';
import { updateTechnologyAttr } from '../../src/growth/technologies.ts';
import { updateAchievementBuff } from '../../src/shell/achievements.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { newWorld } from '../core/world.ts';

beforeEach(() => void newWorld());

it('technologies increase their bonuses and the limits that depend on them', () => {
  // Held before the update, so the check also requires that the bonuses are written into this same
  // object.
  const { researchBuff } = Global;
  // Levels by position, with a different step per technology: level 50 gives addResumeSpeed 5,
  // level 7 gives cannonDamage 70.
  PlayerInfo.researchData.research4 = [3, 10, 192, 50, 40, 30, 20, 10, 7, 8, 100].map(encodeNum);
  updateTechnologyAttr();
  expect(researchBuff).toEqual({
    autoComposeTime: 60,
    composeNum: 10,
    addNum: 192,
    addResumeSpeed: 5,
    addLv2: 40,
    addLv3: 30,
    addLv4: 20,
    addLv5: 10,
    cannonDamage: 70,
    magicDamage: 80,
    equipMaxNum: 100,
  });
  expect(PlayerInfo.userData.maxComposeNum).toBe(22);
  expect([Global.addBoxMaxNum, Global.addBoxDisCd, Global.equipNum]).toEqual([200, 3, 130]);
});

it.each([
  ['one cannon was never owned', 11, 500, 0, 0],
  ['the lowest research level is 1', 12, 0, 1, 50],
  ['the lowest research level is 10', 12, 9, 2, 100],
  ['the lowest research level is 24', 12, 23, 2, 100],
  ['the lowest research level is 25', 12, 24, 3, 200],
  ['all research levels are far above the last requirement', 12, 99999, 999, 149600],
])('medal level and damage bonus when %s', (_, cannons, lowest, level, percent) => {
  // One cannon in the middle is far below the rest, so the result must follow the minimum. Stored
  // levels start at 0: a stored 24 is research level 25 and gives medal level 3.
  PlayerInfo.researchData.research2 = Array.from({ length: cannons }, (_, index) => ({
    id: 201 + index,
    lv: encodeNum(index === 5 ? lowest : 1e6),
  }));
  updateMedalBuff(2);
  expect([Global.medalConfig.magicLv, Global.medalBuff.magicDamage]).toEqual([level, percent]);
  expect([Global.medalConfig.cannonLv, Global.medalBuff.cannonDamage]).toEqual([0, 0]);
});

it('only runes on the board give bonuses, and updating twice does not double them', () => {
  const { stoneBuff } = Global;
  // A copy is needed because the updates change stoneBuff in place.
  const none = { ...stoneBuff };
  const { stoneData } = PlayerInfo;
  const levels: Record<number, number> = { 0: 0, 1: 4, 3: 3, 6: 15, 13: 24, 16: 29 };
  for (const [id, lv] of Object.entries(levels)) stoneData.haveStone[Number(id)]!.lv = lv;
  // Rune 1 has level 4 but is not on the board, so it must add nothing; the negative cells hold no
  // rune.
  stoneData.stoneUsed = [
    [0, -2],
    [3, -1, -3, 6],
    [13, 16],
  ];
  updateInsertedStoneAttr();
  updateInsertedStoneAttr();
  expect(stoneBuff).toEqual({
    ...none,
    cannonCritical: 0.1,
    magicCritical: 0.1,
    cannonDamage: 1,
    magicDamage: 1,
    cannonInterval: 0.8,
    magicInterval: 0.8,
    rainbowTime: 50,
    ufoTime: 300,
  });
  expect([Global.rainBowTime, Global.ufoTime]).toEqual([60, 300]);
  stoneData.stoneUsed = [[-3]];
  updateInsertedStoneAttr();
  expect(stoneBuff).toEqual(none);
});

// The growth is not linear: level 1 adds 1%, level 6 adds 100% and level 15 adds 1000%.
it.each([
  [0, 1],
  [1, 1.01],
  [6, 2],
  [15, 11],
])('an achievement at level %i multiplies damage by %f', (level, factor) => {
  PlayerInfo.userData.achievementLv.sign = encodeNum(level);
  updateAchievementBuff('sign');
  expect(Global.achievementConfig.buff).toEqual({ ad: 1, diamond: 1, sign: factor, onLine: 1, add: 1 });
});
