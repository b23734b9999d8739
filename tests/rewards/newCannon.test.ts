import { expect, it } from 'vitest';
import type { GridView } from '../../src/board/grid/gridView.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { grant } from '../../src/core/gains.ts';
import { take } from '../../src/core/ladder.ts';
import type { Records } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import { quests } from '../../src/rewards/quests/questRules.ts';
import { goals } from '../../src/rewards/sharing.ts';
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
    /** The kind that has the screen, by its name. */
    shown: () => game.getNewPao && part('nameLb').text,
    take: () => tap(part('btn')),
    diamonds: () => decodeNum(PlayerInfo.userData.diamond),
  });
}

it('two equal cannons become the new kind before the eyes of the player, who then takes his diamonds', () => {
  const { composeBoxs, game, frames, seconds, shown, take, diamonds } = begin({ light: [7, 7] });
  composeBoxs.mergePairs();
  while (!game.getNewPao) frames(1);
  expect(shown()).toBe('连击炮');
  // A hasty finger doesn't miss it.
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
])('a gift of kind %i tells its skill: %s, its talent: %s', (id, skill, talent, name) => {
  const { part, seconds } = begin();
  grant([{ kind: 'cannon', id, num: 2 }]);
  seconds(2);
  expect([part('skillN').active, part('tianfuN').active, part('skillName').text]).toEqual([skill, talent, name]);
});

it.each([
  [112, 10],
  [113, 30],
  [231, 50],
])('with VIP levels kind %i brings %i diamonds', (id, num) => {
  const { part, seconds } = begin({ settings: { payGame: true } });
  grant([{ kind: 'cannon', id, num: 1 }]);
  seconds(2);
  expect(part('numLb').text).toBe(`+${num}`);
});

it('many new kinds follow one another, and what was not taken is there at the next start', () => {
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
  // Without a glimpse of the page.
  expect([shown(), Main.hidden]).toEqual(['布鲁炮', true]);
  expect(diamonds()).toBe(50);
  const next = startGame({ storage });
  next.seconds(3);
  // Added up.
  expect(next.stage.root.find('prizes')!.children).toHaveLength(1);
  next.tap(next.stage.root.find('getBtn')!);
  expect(decodeNum(next.PlayerInfo.userData.diamond)).toBe(150);
  const last = startGame({ storage: next.storage });
  last.seconds(3);
  expect([decodeNum(last.PlayerInfo.userData.diamond), last.game.getGiftItem]).toEqual([150, undefined]);
});

it('what was earned in the first moment of a game is paid once, and then nobody owes it', () => {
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
])('of %i in a row one tap takes all: %s', (count, offered) => {
  const { game, part, seconds, tap, shown, diamonds } = begin();
  for (let level = 2; level < 2 + count; level++) game.checkIsNewPao(1, level);
  seconds(2);
  expect(part('allBtn').active).toBe(offered);
  if (!offered) return;
  tap(part('allBtn'));
  seconds(2);
  expect([shown(), diamonds()]).toEqual([undefined, 50 * count]);
});

it('greets no kind that the player owned before, and keeps the new ones in their order', () => {
  const { game, PlayerInfo } = begin({ light: [9, 5] });
  expect([9, 5, 6, 15].map((level) => game.checkIsNewPao(1, level))).toEqual([false, false, true, true]);
  const { research1, research3 } = PlayerInfo.researchData;
  expect([research1.map(({ id }) => id), research3]).toEqual([[101, 105, 106, 109], [{ id: 115 }]]);
});

it('the gift for newcomers comes back richer until a video has paid for it', () => {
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
  // At once; the rest is a picture.
  const cannon = boxData.haveBoxType1.at(-1)!;
  expect([diamonds(), boxData.haveBoxType1.length, cannon.lv]).toEqual([120, 21, 8]);
  seconds(5);
  // Before all others.
  expect((game.node.find('grid') as GridView).cellOf(cannon)!.slot).toBe(0);
  expect(game.getNewPao).toBeDefined();
  tap(part('btn'));
  offer(13);
  expect(game.getNewPlayerGift).toBeUndefined();
});

it('new kinds, the gift for newcomers, quests and friends bring twice the diamonds on a festive day', () => {
  const { AD, Global, Main, PlayerInfo, seconds, tap, part, diamonds } = begin({ userData: { bestStage: 8 } });
  Global.isMonday = true;
  const earned = (action: () => void) => {
    const before = diamonds();
    action();
    return diamonds() - before;
  };
  const all = (ladder: typeof quests) => () => {
    for (let at = 0; at < ladder.size; at++) take(ladder, at);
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
