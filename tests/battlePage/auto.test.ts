import { describe, expect, it } from 'vitest';
import type { UserData } from '../../src/core/records.ts';
import { startGame } from '../startGame.ts';

type Mode = 'autoAdd' | 'autoCompose';

const plain = (levels: readonly number[]) => levels.map((lv) => ({ lv }));

function begin(
  { light = [], shadow = [], ...userData }: Partial<UserData> & { light?: number[]; shadow?: number[] } = {},
  payGame = false,
) {
  const world = startGame({
    settings: { payGame, cantPay: false },
    save: {
      userData: { stage: 30, bestStage: 30, ...userData },
      boxData: { haveBoxType1: plain(light), haveBoxType2: plain(shadow) },
    },
  });
  world.seconds(1.5);
  const { Main, PlayerInfo } = world;
  PlayerInfo.userData.maxComposeNum = 60;
  world.composeBoxs.updateSwitchLb();
  return Object.assign(world, {
    press: (mode: Mode) => {
      world.tap(Main.node.find(`${mode}Btn`)!);
      world.seconds(1);
    },
    lists: () =>
      [PlayerInfo.boxData.haveBoxType1, PlayerInfo.boxData.haveBoxType2].map((list) => list.map(({ lv }) => lv)),
    left: (mode: Mode) => Math.round(world.runs[mode].left),
  });
}

describe('the automatic modes', () => {
  it('merge the first pair on the current tab and the last pair on the hidden tab, twice a second', () => {
    const world = begin({ light: [7, 7, 5, 5], shadow: [5, 5, 5, 5], addNum: 0 });
    world.runs.autoCompose.add(600);
    world.frames(45);
    expect(world.lists()).toEqual([
      [8, 5, 5],
      [5, 5, 6],
    ]);
    world.seconds(2);
    expect(world.lists()).toEqual([[8, 6], [7]]);
  });

  it.each([
    ['without month cards', [0, 0], 5],
    ['with one', [0, 1], 10],
    ['with both', [1, 1], 25],
  ])('build faster with month cards: %s', (_, have, count) => {
    const start = have.map((owned) => owned * new Date(2026, 5, 1).getTime());
    const world = begin({ addNum: 90, yk: { have, start, todyGet: [0, 0] } });
    world.runs.autoAdd.add(600);
    world.frames(490);
    expect([world.lists().flat().length, world.left('autoAdd')]).toEqual([count, 592]);
  });

  it('start rainbow time after ten seconds of building, if the player has a month card and the grid has space', () => {
    const start = [new Date(2026, 5, 1).getTime(), 0];
    const world = begin({ rainbowExp: 700, addNum: 0, yk: { have: [1, 0], start, todyGet: [0, 0] } });
    const { bottom, composeBoxs, PlayerInfo } = world;
    world.seconds(12);
    world.runs.autoAdd.add(60);
    world.frames(590);
    expect(bottom.rainbowing).toBe(false);
    PlayerInfo.userData.maxComposeNum = 0;
    composeBoxs.updateSwitchLb();
    world.seconds(2);
    expect([bottom.rainbowing, PlayerInfo.userData.rainbowExp]).toEqual([false, 700]);
    PlayerInfo.userData.maxComposeNum = 60;
    composeBoxs.updateSwitchLb();
    world.seconds(1);
    expect(bottom.rainbowing).toBe(true);
  });

  /** Free merges only pause in some of these situations. Free builds continue in nearly all of them. */
  it.each<[string, (world: ReturnType<typeof begin>) => void, merges: boolean]>([
    ['on the battle page', () => {}, true],
    ['on another page', ({ bottom }) => bottom.btnEvent(undefined, 4), true],
    [
      'in the pet window',
      ({ Main, PlayerInfo }) => {
        PlayerInfo.userData.pet.id = 1;
        Main.open('petWindow');
      },
      true,
    ],
    ['under a window that opened automatically', ({ Main }) => Main.regPopFunc('questNode', []), true],
    ['under the details of an item', ({ Main }) => Main.open('itemDetailsNode', 1002), false],
    ['under the details of a cannon', ({ Main }) => Main.open('normalDetails', 101), false],
    ['in the formation editor', ({ game }) => (game.editing = true), false],
  ])('do not change the pauses of free merges: %s', (_, happens, merges) => {
    const world = begin({ light: [9, 9], shadow: [8, 8], addNum: 0 });
    happens(world);
    world.seconds(20);
    const merged = world.lists().map(([first]) => first);
    expect(merged).toEqual(merges ? [10, 9] : [9, 8]);
  });

  /** Expected after four seconds: cannons built, cannons merged, and the seconds that each mode has used. */
  it.each<[string, (world: ReturnType<typeof begin>) => void, number[]]>([
    ['on the battle page', () => {}, [2, 4, 4, 4]],
    ['on another page', ({ bottom }) => bottom.btnEvent(undefined, 4), [2, 0, 4, 0]],
    ['in the formation editor', ({ game }) => (game.editing = true), [0, 0, 0, 0]],
    ['in the forge', ({ game }) => (game.paoChanging = true), [0, 0, 0, 0]],
    ['under a window that opened automatically', ({ Main }) => Main.regPopFunc('questNode', []), [2, 0, 4, 4]],
    ['under one that the player has opened', ({ Main }) => Main.open('questNode'), [2, 4, 4, 4]],
  ])('pause when they should: %s', (_, happens, expected) => {
    const world = begin({ light: [12, 11, 11, 10, 10, 9, 9, 8, 8], addNum: 50 });
    const { PlayerInfo, runs } = world;
    happens(world);
    world.frames(1);
    for (const mode of ['autoAdd', 'autoCompose'] as const) runs[mode].add(100);
    world.frames(240);
    const built = 50 - PlayerInfo.userData.addNum;
    const [merged] = PlayerInfo.questData.composeNum ?? [0];
    expect([built, Math.min(4, merged), 100 - world.left('autoAdd'), 100 - world.left('autoCompose')]).toEqual(
      expected,
    );
  });

  it.each([
    [0, 0, 640],
    [1, 3600, 1840],
    [2, Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY],
  ] as const)('last longer in crazy state %i', (crazy, autoAdd, autoCompose) => {
    const world = begin({ addNum: 0 });
    world.game.getCreazyType = () => crazy;
    world.Global.researchBuff.autoComposeTime = 40;
    const runTime = (mode: Mode) => {
      world.press(mode);
      return Math.ceil(world.runs[mode].left / 10) * 10;
    };
    expect([runTime('autoAdd'), runTime('autoCompose')]).toEqual([autoAdd, autoCompose]);
  });

  it('are explained to the player in the stage that unlocks merging', () => {
    const world = begin({ bestStage: 10, stage: 10 });
    world.press('autoCompose');
    expect(world.runs.autoCompose.on).toBe(false);
    world.tap(world.game.autoCompose!.find('watch')!);
    world.seconds(2);
    expect([world.game.autoCompose, world.left('autoCompose')]).toEqual([undefined, 599]);
  });

  it('depend on the VIP level in the pay edition: some levels let players switch them, all others get a trial', () => {
    const vip = { lv: 1 } as UserData['vip'];
    const world = begin({ vip }, true);
    const { runs } = world;
    expect([runs.autoAdd.on, runs.autoCompose.left]).toEqual([false, Number.POSITIVE_INFINITY]);
    world.press('autoCompose');
    expect(runs.autoCompose.on).toBe(false);
    world.press('autoAdd');
    expect([runs.autoAdd.on, world.game.vipTip?.active]).toEqual([false, true]);
    world.game.vipTip!.close();
    world.seconds(1);
    // When a trial ends, a mode that the VIP level includes continues.
    runs.autoAdd.add(3);
    runs.autoCompose.add(3);
    world.seconds(4);
    expect([runs.autoAdd.on, runs.autoCompose.left]).toEqual([false, Number.POSITIVE_INFINITY]);
  });
});
