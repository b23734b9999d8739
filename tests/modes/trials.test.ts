import { expect, it, test, vi } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import type { FightPlan } from '../../src/contracts/battlePage.ts';
import type { PageIndex } from '../../src/contracts/shell.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { withFixedGold } from '../../src/core/gains.ts';
import type { BoxData, MapRecord, PieceType } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import { PAGE } from '../../src/data/pages.ts';
import { Node } from '../../src/engine/node.ts';
import { prizesOf, type TrialName, traitLine, trialStage } from '../../src/modes/trials/trials.ts';
import { saveResult } from '../../src/modes/trials/tries.ts';
import { type StartOptions, startGame } from '../startGame.ts';

const star = (i: number, lv = 14, stars = 5) => ({ lv, d: { i, l: encodeNum(20), star: encodeNum(stars) } });
const onMap = (type: PieceType, x: number, y: number, it: { lv: number; d?: unknown }) =>
  ({ type, x, y, ...it }) as MapRecord;

const boxData = (): Partial<BoxData> => ({
  mapBox: [onMap(1, 2, 2, star(1, 15)), onMap(2, 1, 3, star(2)), onMap(1, 4, 3, { lv: 9 })],
  haveBoxType1: [star(3), { lv: 4 }, star(4, 13, 9), star(5), { ...star(6, 33) }],
  haveBoxType2: [star(7), { lv: 12 }, star(8, 18), star(9)],
});

function begin({ save = {}, ...options }: StartOptions = {}) {
  const userData = { stage: 1200, bestStage: 1200, NV: 50, ...save.userData };
  const world = startGame({ ...options, ...(!options.storage && { save: { boxData: boxData(), ...save, userData } }) });
  world.seconds(1.5);
  const press = (name: string, from: Node = world.game.node) => world.tap(from.find(name)!);
  const openTrial = (trial: TrialName) => {
    world.Main.open('sltWindow', trial);
    world.seconds(0.5);
    press('enter', world.game.sltWindow);
    world.seconds(0.5);
  };
  return Object.assign(world, { press, openTrial });
}

test.each<{ trial: TrialName; stage: number; traits: string; difficulty: number; prizes: string }>([
  {
    trial: 'slt',
    stage: 7,
    traits: '光属性免疫+10%，防爆+10%',
    difficulty: 1100,
    prizes: 'diamond 102, 1033 5, 1035 5',
  },
  {
    trial: 'slt',
    stage: 10,
    traits: '恢复+5%，防爆+10%',
    difficulty: 1400,
    prizes: 'diamond 103, 1033 6, 1035 5, 1015 1',
  },
  {
    trial: 'slt',
    stage: 100,
    traits: '恢复+5%，防爆+10%',
    difficulty: 5900,
    prizes: 'diamond 133, 1033 15, 1035 10, 1015 1',
  },
  { trial: 'slt', stage: 904, traits: '躲避率+45%', difficulty: 46100, prizes: 'diamond 401, 1033 95, 1035 50' },
  { trial: 'mowang', stage: 15, traits: '恢复+5%，韧性+10%', difficulty: 8500, prizes: '1015 1, 1040 1, 1002 10' },
  { trial: 'mowang', stage: 30, traits: '恢复+15%，韧性+30%', difficulty: 16000, prizes: '1015 1, 1040 1, 1028 1' },
])('$trial $stage', ({ trial, stage, traits, difficulty, prizes }) => {
  const it = trialStage(trial, stage);
  expect([traitLine(it), it.difficulty]).toEqual([`BOSS特性：${traits}`, difficulty]);
  const words = withFixedGold(prizesOf(trial, stage)).map(
    (gain) => `${gain.kind === 'item' ? gain.id : gain.kind} ${gain.num}`,
  );
  expect(words.join(', ')).toBe(prizes);
});

it('the saved formation is restored by serial numbers, without missing cannons and occupied cells', () => {
  const saved = [
    onMap(1, 1, 1, star(3, 13)),
    onMap(1, 1, 3, star(3)),
    onMap(1, 1, 1, star(5)),
    onMap(1, 3, 3, star(99)),
    onMap(2, 0, 1, star(7)),
    { x: 4 } as MapRecord,
  ];
  const { game, openTrial } = begin({ save: { boxData: { ...boxData(), sltBoxs: saved } } });
  openTrial('slt');
  expect(game.mapBoxData).toEqual([onMap(1, 1, 1, star(3))]);
  const serials = Object.values(game.sltBoxs!).map((list) => list.map(({ d }) => (d as { i: number }).i));
  expect(serials).toEqual([[4, 1, 5], [8, 2, 7, 9], [6]]);
});

it('a try is paid at the start; a victory gives the rewards and leads to the next storey', () => {
  const sltBoxs = [onMap(1, 3, 2, star(1)), onMap(2, 3, 3, star(2))];
  const { game, openTrial, press, seconds, PlayerInfo, monsters, fights } = begin({
    save: { userData: { diamond: encodeNum(0), slt: { freeTime: encodeNum(1) } }, boxData: { ...boxData(), sltBoxs } },
  });
  const { userData } = PlayerInfo;
  openTrial('slt');
  press('start');
  expect([fights.now!.running, decodeNum(userData.slt!.freeTime)]).toEqual([true, 0]);
  game.doubleSpeed = 60;
  for (let i = 0; i < 600 && fights.now; i++) {
    for (const monster of monsters.monstersJs) monster.hit({ value: 1, unit: 9 }, undefined, false, undefined);
    seconds(1 / 60);
  }
  expect([decodeNum(userData.slt!.stage), decodeNum(userData.diamond)]).toEqual([2, 100]);
  seconds(1);
  press('okBtn', game.sltEnd);
  seconds(3);
  expect(game.sltWindow!.find('cengLb')).toMatchObject({ text: '第2层' });
  // The free try is used up, and the player has no key.
  press('enter', game.sltWindow);
  expect(fights.now).toBeUndefined();
});

test.each([false, true])(
  'leaving a trial returns to the trials page, even after very quick taps (pending boss gift: %s)',
  (waits) => {
    const { bottom, fights, frames, game, Main, monsters, openTrial, press, seconds } = begin();
    bottom.btnEvent(undefined, PAGE.trials);
    seconds(1);
    if (waits) monsters.delayWave('getBossGift');
    openTrial('slt');
    press('close');
    seconds(1);
    expect([Main.nowIndex, bottom.nowPage]).toEqual([PAGE.trials, PAGE.trials]);

    // Enter and leave before the page animations have ended, and enter again with another tap in between.
    for (const [stays, pause] of [
      [9, 13],
      [10, 12],
      [10, 40],
    ]) {
      press('enter', game.sltWindow);
      frames(stays);
      press('close');
      frames(pause);
      press('enter', game.sltWindow);
      seconds(1);
      expect(Main.nowIndex).toBe(fights.now ? PAGE.battle : PAGE.trials);
      if (fights.now) press('close');
      seconds(1);
      expect(Main.nowIndex).toBe(PAGE.trials);
    }
  },
);

test('a defeat saves the demon king’s remaining hit points and adds a damage bonus; a victory resets both', () => {
  const { userData } = begin({ save: { userData: { mow: { stage: encodeNum(3) } } } }).PlayerInfo;
  const hp = { value: 12.3456, unit: 2 };
  for (let i = 0; i < 2; i++) saveResult('mowang', { won: false, hp, damage: hp });
  expect(userData.mow).toMatchObject({ lt: 2, mwHP: { value: 12.35, unit: 2 }, dmg: { value: 12.35, unit: 2 } });
  saveResult('mowang', { won: true });
  expect(userData.mow).toEqual({ stage: encodeNum(4) });
});

it('after a defeat, the result leads to the upgrades of a cannon that fought, and back to the same storey', () => {
  const sltBoxs = [onMap(2, 3, 3, star(2))];
  const { game, Main, openTrial, press, seconds } = begin({
    save: { userData: { slt: { stage: encodeNum(190), freeTime: encodeNum(1) } }, boxData: { ...boxData(), sltBoxs } },
  });
  openTrial('slt');
  press('start');
  game.doubleSpeed = 3599;
  seconds(2);
  const open = vi.spyOn(Main, 'open');
  press('growBtn', game.sltEnd);
  seconds(1);
  expect(open.mock.lastCall).toMatchObject(['starCannon', { i: 2 }]);
  game.starCannon!.close();
  seconds(1);
  expect(game.sltWindow!.find('cengLb')).toMatchObject({ text: '第190层' });
});

it('the formation is kept for the next storey if the map stays the same', () => {
  const sltBoxs = [onMap(1, 3, 2, star(1))];
  const { PlayerInfo } = begin({
    save: { userData: { slt: { stage: encodeNum(198) } }, boxData: { ...boxData(), sltBoxs } },
  });
  const kept = [1, 2].map(() => {
    saveResult('slt', { won: true });
    return PlayerInfo.boxData.sltBoxs!.length;
  });
  expect(kept).toEqual([1, 0]);
});

it.each([
  [20, 2],
  [300, 10],
])('on storey %i, a video gives %i keys, three times a day, and isn’t counted as watched', (storey, keys) => {
  const world = begin({ save: { userData: { slt: { stage: encodeNum(storey) } } } });
  const { AD, game, held, Main, press, seconds, tips, PlayerInfo } = world;
  Main.open('sltWindow', 'slt');
  seconds(0.5);
  AD.showRewardAd = (answer) => answer?.(0);
  press('addKey', game.sltWindow);
  seconds(0.5);
  press('yes', game.yesOrNo);
  seconds(1);
  expect([tips, Boolean(game.adFailTipNode)]).toEqual([['视频播放失败，请检查网络或者重试'], false]);
  const before = PlayerInfo.userData.todyAdTimes;
  AD.showRewardAd = (answer) => answer?.(1);
  for (let i = 0; i < 4; i++) {
    press('addKey', game.sltWindow);
    seconds(0.5);
    expect(game.yesOrNo !== undefined).toBe(i < 3);
    if (game.yesOrNo) press('yes', game.yesOrNo);
    seconds(1);
    if (game.getGiftItem) press('getBtn', game.getGiftItem);
    seconds(3);
  }
  expect([held(1034), PlayerInfo.userData.todyAdTimes]).toEqual([3 * keys, before]);
});

it('without an invitation, a message and the purchase popup appear', () => {
  const points = { items: [{ id: 1023, num: encodeNum(99_999) }], boxs: [], equips: [], activity: [] };
  const { Main, game, press, seconds, tips } = begin({
    save: { userData: { bag: points, mow: { freeTime: encodeNum(0) } } },
  });
  Main.open('sltWindow', 'mowang');
  seconds(0.5);
  press('enter', game.sltWindow);
  seconds(0.5);
  expect([tips, game.buyItem?.live]).toEqual([['邀请函不足'], true]);
});

it.each([
  [false, 10, '该功能暂未开放'],
  [true, 6, '该功能需要VIP7'],
  [true, 7, undefined],
])('skipping a fight (pay edition: %s, VIP level %i) shows the message: %s', (payGame, lv, answer) => {
  const vip = { lv, exp: encodeNum(0), giftGeted: [] };
  const sltBoxs = [onMap(1, 3, 2, star(1))];
  const save = { userData: { vip }, boxData: { ...boxData(), sltBoxs } };
  const { game, openTrial, press, tips } = begin({ settings: { payGame }, save });
  openTrial('slt');
  press('start');
  press('pass');
  expect([tips.at(-1), game.tiaoguo]).toEqual([answer ?? '开始挑战', !answer]);
});

/** Returns everything that a special fight must leave unchanged: the save, and the state of the battle page. */
function homeOf({ PlayerInfo, boxsMap, bottom, game, composeBoxs }: ReturnType<typeof startGame>) {
  const { sltBoxs, mwBoxs, ...own } = structuredClone(PlayerInfo.boxData);
  const standing = own.mapBox.map(({ x, y }) => {
    const at = boxsMap.getPosByColRow(x, y);
    return boxsMap.getBoxByPos(at)?.lv;
  });
  const { doubleSpeed, tiaoguo, mapBoxData } = game;
  const page = { doubleSpeed, tiaoguo, mapBoxData, now: bottom.nowPage, map: boxsMap.mapIndex, standing };
  return { records: { own, roads: structuredClone(PlayerInfo.mapPathData) }, page, empty: composeBoxs.isEmpty };
}

test('leaving a special fight in any way and at any moment restores the battle page and the save', () => {
  const random = createRandom(7);
  const any = (count: number) => Math.floor(random() * count);
  const ends = { over: 0, left: 0, killed: 0 };
  const tries = { freeTime: encodeNum(99) };
  const lineUps = { sltBoxs: [onMap(1, 3, 2, star(1))], mwBoxs: [onMap(1, 1, 1, star(1))] };
  let play = begin({ save: { userData: { slt: tries, mow: tries }, boxData: { ...boxData(), ...lineUps } } });

  const openChallenge = () => {
    const { initialPath: roads, ...layout } = mapList[any(4)]!;
    const pieces = [onMap(1, any(5), any(5), { lv: 12 })];
    const grid = () => ({ 1: [{ lv: 12 }, { lv: 3 }], 2: [{ lv: 7 }] });
    const plan: FightPlan = { kind: 'challenge', layout, roads, pieces, grid };
    play.game.openFight(plan, { head: new Node(), foot: new Node() });
  };
  const start = () => {
    const { fights, game, press } = play;
    if (fights.now?.kind !== 'challenge') press('start');
    else if (!fights.now.running) {
      const monsters = [{ t: '10', h: 10 ** any(9), s: 0.5 + random() }];
      fights.start({ monsters }, () => game.closeFight());
    }
  };
  const drag = () => {
    const { touches } = play.stage;
    const place = () => [any(700) - 350, any(1000) - 400] as const;
    touches.start(1, ...place());
    for (let i = 0; i < 3; i++) {
      touches.move(1, ...place());
      play.frames(1 + any(8));
    }
    touches.end(1);
  };
  /** Calls a function of the battle page that must not affect the special fight. */
  const disturb = () => {
    const { bottom, boxsMap, composeBoxs, game, monsters } = play;
    const deeds = [
      () => composeBoxs.sortBtn(),
      () => boxsMap.initMap(),
      () => game.editMap(),
      () => monsters.setStageMonsterList(),
      () => bottom.autoAddBox('auto'),
    ];
    deeds[any(deeds.length)]!();
  };

  for (let round = 0; round < 60; round++) {
    play.runs.doubleSpeed.add(900, 1 + any(2));
    play.bottom.btnEvent(undefined, any(5) as PageIndex);
    play.seconds(0.5);
    const trial = (['slt', 'mowang', undefined] as const)[any(3)];
    if (trial) play.Main.open('sltWindow', trial);
    play.seconds(0.5);
    const before = homeOf(play);
    if (trial) play.press('enter', play.game.sltWindow);
    else openChallenge();
    expect(play.fights.now?.kind).toBe(trial ?? 'challenge');
    for (let i = any(12); i > 0 && play.fights.now; i--) {
      [drag, drag, start, disturb, () => play.frames(any(120))][any(5)]!();
    }
    const way = any(3);
    if (way === 0) {
      ends.killed++;
      play = begin({ storage: new Map(play.storage) });
      expect(homeOf(play).records).toEqual(before.records);
      continue;
    }
    if (way === 1 && play.fights.now) {
      play.seconds(0.5);
      start();
      if (play.fights.now.running) play.game.doubleSpeed = 3599;
      for (let i = 0; i < 200 && play.fights.now?.running; i++) play.frames(1);
    }
    ends[play.fights.now ? 'left' : 'over']++;
    play.game.closeFight();
    play.seconds(0.3);
    expect(homeOf(play)).toEqual(before);
    play.seconds(1);
    for (const name of ['sltEnd', 'sltWindow'] as const) {
      play.game[name]?.close();
      play.seconds(0.5);
    }
  }
  expect(Math.min(...Object.values(ends))).toBeGreaterThan(5);
});
