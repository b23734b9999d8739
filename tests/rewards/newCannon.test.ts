import { expect, it } from 'vitest';
import type { GridView } from '../../src/battlePage/grid/gridView.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { grant } from '../../src/core/gains.ts';
import type { Records } from '../../src/core/records.ts';
import { claimReward } from '../../src/core/rewardList.ts';
import type { Node } from '../../src/engine/node.ts';
import { quests } from '../../src/rewards/quests/questRules.ts';
import { goals } from '../../src/rewards/shareRewards.ts';
import type { Settings } from '../../src/settings.ts';
import { startGame } from '../startGame.ts';

interface Start {
  userData?: Partial<Records['userData']>;
  light?: readonly number[];
  settings?: Partial<Settings>;
}

function begin({ userData, light = [], settings = {} }: Start = {}) {
  const world = startGame({
    save: {
      userData: { newPlayerGiftGeted: false, diamond: encodeNum(0), ...userData },
      researchData: {},
      boxData: { haveBoxType1: light.map((lv) => ({ lv })) },
    },
    settings,
  });
  world.seconds(2);
  const { PlayerInfo, game, stage, tap } = world;
  const part = (name: string) => stage.root.find(name) as Node & { text: string };
  return Object.assign(world, {
    part,
    /** Returns the name of the new cannon in the window. */
    shown: () => game.getNewPao && part('nameLb').text,
    take: () => tap(part('btn')),
    diamonds: () => decodeNum(PlayerInfo.userData.diamond),
  });
}

it('two equal cannons merge into the new kind, and the player then claims the diamonds for it', () => {
  const { composeBoxs, game, frames, seconds, shown, take, diamonds } = begin({ light: [7, 7] });
  composeBoxs.mergePairs();
  while (!game.getNewPao) frames(1);
  expect(shown()).toBe('连击炮');
  // Quick taps don't skip the animation.
  for (let i = 0; i < 7; i++) {
    take();
    seconds(0.2);
  }
  expect([shown(), diamonds()]).toEqual(['毒素炮', 0]);
  seconds(1);
  take();
  expect([shown(), diamonds()]).toEqual([undefined, 50]);
});

it.each([
  [104, false, false, ''],
  [108, true, false, '毒素'],
  [113, true, false, '高级连击'],
  [133, true, true, '高级冲撞'],
])('the window for cannon %i shows its skill: %s, its talent: %s', (id, skill, talent, name) => {
  const { part, seconds } = begin();
  grant([{ kind: 'cannon', id, num: 2 }]);
  seconds(2);
  expect([part('skillN').active, part('tianfuN').active, part('skillName').text]).toEqual([skill, talent, name]);
});

it.each([
  [112, 10],
  [113, 30],
  [231, 50],
])('in the pay edition, cannon %i brings %i diamonds', (id, num) => {
  const { part, seconds } = begin({ settings: { payGame: true } });
  grant([{ kind: 'cannon', id, num: 1 }]);
  seconds(2);
  expect(part('numLb').text).toBe(`+${num}`);
});

it('windows for several new cannons follow one another, and unclaimed rewards are granted at the next start', () => {
  const { game, Main, bottom, storage, seconds, shown, take, diamonds } = begin();
  bottom.btnEvent(undefined, 1);
  seconds(1);
  for (const level of [2, 3, 4]) game.checkIsNewPao(1, level, level - 1);
  seconds(2);
  expect(shown()).toBeUndefined();
  bottom.btnEvent(undefined, 2);
  seconds(2);
  expect(shown()).toBe('夜楼炮');
  take();
  // The battle page isn't visible in between.
  expect([shown(), Main.hidden]).toEqual(['布鲁炮', true]);
  expect(diamonds()).toBe(50);
  const next = startGame({ storage });
  next.seconds(3);
  // Equal rewards are combined.
  expect(next.stage.root.find('rewards')!.children).toHaveLength(1);
  next.tap(next.stage.root.find('getBtn')!);
  expect(decodeNum(next.PlayerInfo.userData.diamond)).toBe(150);
  const last = startGame({ storage: next.storage });
  last.seconds(3);
  expect([decodeNum(last.PlayerInfo.userData.diamond), last.game.getGiftItem]).toEqual([150, undefined]);
});

it('a reward that is earned in the first moment of the game is paid only once', () => {
  const { game, PlayerInfo, storage, seconds, tap } = startGame({ save: { researchData: {} } });
  seconds(1.1);
  game.checkIsNewPao(1, 9);
  seconds(2);
  tap(game.getNewPao!.find('btn')!);
  seconds(0.5);
  expect([decodeNum(PlayerInfo.userData.diamond), PlayerInfo.userData.owed]).toEqual([50, []]);
  const again = startGame({ storage });
  again.seconds(4);
  expect(decodeNum(again.PlayerInfo.userData.diamond)).toBe(50);
});

it.each([
  [2, false],
  [3, true],
])('with %i new cannons in a row, one tap can claim all: %s', (count, offered) => {
  const { game, part, seconds, tap, shown, diamonds } = begin();
  for (let level = 2; level < 2 + count; level++) game.checkIsNewPao(1, level);
  seconds(2);
  expect(part('allBtn').active).toBe(offered);
  if (!offered) return;
  tap(part('allBtn'));
  seconds(2);
  expect([shown(), diamonds()]).toEqual([undefined, 50 * count]);
});

it('does not announce cannons that the player owned before, and keeps the new ones in their order', () => {
  const { game, PlayerInfo } = begin({ light: [9, 5] });
  expect([9, 5, 6, 15].map((level) => game.checkIsNewPao(1, level))).toEqual([false, false, true, true]);
  const { research1, research3 } = PlayerInfo.researchData;
  expect([research1.map(({ id }) => id), research3]).toEqual([[101, 105, 106, 109], [{ id: 115 }]]);
});

it('the gift for new players gets richer each time, until they claim it for a video', () => {
  const { AD, Main, PlayerInfo, game, seconds, tap, part, diamonds } = begin({ light: Array(20).fill(2) });
  const { userData, boxData } = PlayerInfo;
  const offer = (bestStage: number) => {
    userData.bestStage = bestStage - 1;
    Main.checkUnlock();
    seconds(1);
  };
  offer(8);
  tap(part('close'));
  seconds(1);
  offer(9);
  AD.showRewardAd = (done) => done?.(2);
  tap(part('adBtn'));
  seconds(1);
  expect([diamonds(), game.getNewPlayerGift !== undefined]).toEqual([0, true]);
  AD.showRewardAd = (done) => done?.(1);
  tap(part('adBtn'));
  // The gift is granted at once, before its animation.
  const cannon = boxData.haveBoxType1.at(-1)!;
  expect([diamonds(), boxData.haveBoxType1.length, cannon.lv]).toEqual([120, 21, 8]);
  seconds(5);
  // It comes first in the merge grid.
  expect((game.node.find('grid') as GridView).cellOf(cannon)!.slot).toBe(0);
  expect(game.getNewPao).toBeDefined();
  tap(part('btn'));
  offer(13);
  expect(game.getNewPlayerGift).toBeUndefined();
});

it('on a festive day, new cannons, the gift for new players, quests and friends bring twice the diamonds', () => {
  const { AD, Global, Main, PlayerInfo, seconds, tap, part, diamonds } = begin({ userData: { bestStage: 8 } });
  Global.isMonday = true;
  const earned = (action: () => void) => {
    const before = diamonds();
    action();
    return diamonds() - before;
  };
  const all = (list: typeof quests) => () => {
    for (let at = 0; at < list.size; at++) claimReward(list, at);
  };
  PlayerInfo.questData.lvUpPao = [100, 0];
  PlayerInfo.shareData.t50_1 = { num: 1, done: 0 };
  AD.showRewardAd = (done) => done?.(1);
  Main.checkUnlock();
  seconds(1);
  const gift = earned(() => tap(part('adBtn')));
  seconds(5);
  const kind = earned(() => tap(part('btn')));
  expect([gift, kind, earned(all(quests)), earned(all(goals))]).toEqual([200, 100, 40, 100]);
});
