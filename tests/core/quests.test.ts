/*
 * Checks which counters an action or a payment moves, and when they count. Each test starts in a
 * new world, calls `Global`, and then reads the records of `PlayerInfo`. Daily quests, battle
 * pass, achievements and events keep their counts in different shapes, so `counted` brings them
 * into one flat list with prefixed names.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { CountedAction } from '../../src/contracts/global.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../../src/core/encoding.ts';
import { hasClaimableAchievement } from '../../src/shell/achievements.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

beforeEach(() => {
  newWorld();
});

/** Returns all counters that are not 0. */
function counted(): Record<string, number> {
  const { userData, questData } = PlayerInfo;
  const { dayOnLine, ...events } = userData.activity;
  // Quests hold plain numbers with the count first. The other counts are encoded and have to be
  // decoded; events have theirs in second place, except `dayOnLine`, which has it in first place
  // and is therefore listed separately.
  const all = [
    ...Object.entries(questData).map(([key, quest]) => [`quest ${key}`, (quest as number[])[0]]),
    ...Object.entries(userData.zhanling.quest).map(([key, num]) => [`pass ${key}`, decodeNum(num)]),
    ...Object.entries(userData.achievement).map(([key, num]) => [`life ${key}`, decodeNum(String(num))]),
    ...Object.entries(events).map(([key, event]) => [`event ${key}`, decodeNum((event as string[])[1])]),
    ['event dayOnLine', decodeNum(dayOnLine[0])],
  ] as [string, number][];
  // Since only zeros are dropped, a counter that moves by mistake appears as an extra key and
  // fails the exact comparison.
  return Object.fromEntries(all.filter(([, count]) => count));
}

describe('an action increases all linked counters', () => {
  // Without an amount, 1 is counted. The amount needn't reach every counter: 3 merges at once
  // raise the quest by 3, but pass and achievement by 1. A negative amount lowers the counters.
  it.each<[CountedAction, number | undefined, Record<string, number>]>([
    ['composeNum', 3, { 'quest composeNum': 3, 'pass compose': 1, 'life add': 1 }],
    ['costDiamond', 100, { 'quest costDiamond': 100, 'event costDiamond': 100, 'life diamond': 100 }],
    ['costDiamond', -100, { 'quest costDiamond': -100, 'event costDiamond': -100, 'life diamond': -100 }],
    ['lvUpPao', 5, { 'quest lvUpPao': 5, 'pass lvUp': 5 }],
    ['onLine', undefined, { 'quest onLine': 1, 'pass online': 1, 'event dayOnLine': 1 }],
    ['killNum', undefined, { 'quest killNum': 1, 'pass kill': 1, 'event killMonster': 1 }],
    ['stageUpNum', undefined, { 'pass stage': 1 }],
    ['lookAdNum', undefined, { 'life ad': 1 }],
    ['ufo', undefined, { 'event ufo': 1 }],
    ['pvpPlay', 1, { 'quest pvpPlay': 1 }],
  ])('%s (%s)', (key, amount, expected) => {
    // The battle pass counts from stage 190 on; the test below uses 189, the last stage without
    // it.
    PlayerInfo.userData.bestStage = 190;
    Global.addQuestNum(key, amount);
    expect(counted()).toEqual(expected);
  });
});

it('the battle pass counts nothing before it opens', () => {
  PlayerInfo.userData.bestStage = 189;
  Global.addQuestNum('lvUpPao', 5);
  expect(counted()).toEqual({ 'quest lvUpPao': 5 });
});

it('counters are saved', () => {
  Global.addQuestNum('composeNum');
  // This reads the storage and not the memory. The world runs the end of a tick at once, so the
  // counters are already written here.
  expect(PlayerInfo.loadUserData('questData', true)).toMatchObject({ composeNum: [1, 0] });
  expect(PlayerInfo.loadUserData('userData', true)).toMatchObject({ achievement: { add: encodeNum(1) } });
});

it('an achievement can be claimed once a merge reaches its goal, until its level is raised', () => {
  // The first goal is 100 merges. Raising the level moves on to the next goal, which 100 merges
  // don't reach.
  for (let merges = 0; merges < 99; merges++) Global.addQuestNum('composeNum');
  expect(hasClaimableAchievement()).toBe(false);
  Global.addQuestNum('composeNum');
  expect(hasClaimableAchievement()).toBe(true);
  PlayerInfo.userData.achievementLv.add = ONE;
  expect(hasClaimableAchievement()).toBe(false);
});

it('payments are counted by day and by amount', () => {
  const { userData } = PlayerInfo;
  const luxury = { d: 0, n: ZERO, geted68: ZERO, geted128: ZERO };
  const daily = { lastPayDay: -1, num: ZERO };
  userData.vip.todayPay = { num: ZERO, geted: [] };
  userData.vip.activity = { version: 1, geted: [], num: ZERO };
  Object.assign(userData, { mrhl: luxury, lianchong30: daily });
  // The second payment brings the day to 12 yuan and counts the luxury day, which 6 alone didn't.
  // The 68 yuan count for `geted68` and `lianchong30`, and the 30 yuan on the same day add nothing
  // more. All four make 110 yuan, while `onePay` holds 1 for 6 yuan although it was paid twice.
  const sums = [6, 6, 68, 30].map((yuan) => {
    Global.vipActivityNumChange(yuan);
    Global.todayPayNumChange(yuan);
    return [luxury.n, luxury.geted68, luxury.geted128, daily.num].map(decodeNum);
  });
  expect(sums).toEqual([
    [0, 0, 0, 0],
    [1, 0, 0, 0],
    [1, 1, 0, 1],
    [1, 1, 0, 1],
  ]);
  expect(decodeNum(userData.vip.activity.num)).toBe(110);
  expect(userData.activity.onePay[1]).toEqual({ 6: 1, 30: 1, 68: 1 });
});
