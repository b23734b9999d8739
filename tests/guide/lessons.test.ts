import { describe, expect, it, vi } from 'vitest';
import type { PageButton } from '../../src/battlePage/bottom/pageButton.ts';
import type { GridView } from '../../src/battlePage/grid/gridView.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Point } from '../../src/engine/node.ts';
import { overlap, textsInFront } from '../../src/guide/areas.ts';
import { playTutorial } from '../playTutorial.ts';
import { startGame } from '../startGame.ts';

it('the first game leads a new player from the first cannon to one of level 4', () => {
  const world = startGame({ newcomer: true });
  world.seconds(3);
  const lines = playTutorial(world);
  const { userData, boxData, researchData } = world.PlayerInfo;
  expect([userData.firstGame, userData.stage]).toEqual([false, 3]);
  expect(boxData.mapBox.map(({ lv }) => lv).sort()).toEqual([2, 4]);
  expect(researchData.research1).toHaveLength(4);
  expect(lines).toHaveLength(17);
});

it('messages do not cover the words of the king', () => {
  const { seconds, Guide, Main } = startGame({ newcomer: true, height: 1624 });
  seconds(3);
  for (const text of ['合成室已满', '金币不足', '敬请期待']) Main.showFlowTip(text);
  seconds(1);
  const bubble = Guide!.node.find('bubble')!;
  const tips = Main.node.find('tips')!.children.map((tip) => tip.find('bg')!);
  expect(tips).toHaveLength(3);
  for (const tip of tips)
    expect(Math.abs(tip.toWorld().y - bubble.toWorld().y)).toBeGreaterThan((tip.height + bubble.height) / 2);
});

it('a player who has quit the first game continues without its lessons', () => {
  const world = startGame({ newcomer: true });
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

/** Starts a first game in which the first cannon is on the field and the first monsters are on their way. */
function firstWave() {
  const world = startGame({ newcomer: true });
  const { seconds, stage, boxsMap, PlayerInfo } = world;
  seconds(3);
  stage.touches.start(0, 0, 0);
  stage.touches.end(0);
  seconds(1);
  const drag = (from: Point, to: Point) => {
    stage.touches.start(0, from.x, from.y);
    stage.touches.move(0, from.x, from.y + 30);
    world.frames(10);
    stage.touches.move(0, to.x, to.y);
    stage.touches.end(0);
    // Touch again quickly, before the next step is shown.
    stage.touches.start(0, from.x, from.y);
    stage.touches.end(0);
    seconds(1);
  };
  const slot = world.composeBoxs.placeOf(PlayerInfo.boxData.haveBoxType1[0])!;
  const cell = boxsMap.getPosByColRow(2, 1);
  drag(slot, cell);
  return { world, drag, slot, cell };
}

it('the first cannon cannot leave the field', () => {
  const { world, drag, slot, cell } = firstWave();
  const { boxData } = world.PlayerInfo;
  expect(boxData.mapBox).toHaveLength(1);
  drag(cell, slot);
  expect(boxData.mapBox).toHaveLength(1);
});

it('in the first game, buttons open no windows, and lessons wait while a window is open', () => {
  const { world } = firstWave();
  const { tap, seconds, game, Main, Guide, PlayerInfo } = world;
  for (const button of ['setBtn', 'activityBtn', 'creazyBtn', 'unlockBtn', 'menuBtn']) {
    tap(game.node.find(button)!);
    seconds(0.5);
    expect([button, Main.covered, game.node.find('leftMenu')!.active]).toEqual([button, false, false]);
  }
  Main.open('setNode');
  seconds(60);
  expect([Guide!.lesson, PlayerInfo.userData.firstGameGuideStep]).toEqual(['firstGame', 2]);
  game.setNode!.close();
  expect(playTutorial(world).length).toBeGreaterThan(10);
  tap(game.node.find('setBtn')!);
  expect(Main.covered).toBe(true);
});

it('a cannon that was merged in the merge grid is accepted instead of a merge on the field', () => {
  const { world, drag, cell } = firstWave();
  const { monsters, stageAct, Guide, PlayerInfo, composeBoxs, stage, seconds } = world;
  // Merged in the merge grid between two waves.
  composeBoxs.addBox(1, 2, 0, true);
  monsters.clsAll();
  stageAct.stageUp();
  seconds(4);
  stage.touches.start(0, 0, 0);
  stage.touches.end(0);
  seconds(1);
  expect([PlayerInfo.userData.firstGameGuideStep, Guide!.holdsWave]).toEqual([3, true]);
  drag(composeBoxs.placeOf(PlayerInfo.boxData.haveBoxType1.find(({ lv }) => lv === 2)!)!, cell);
  expect(PlayerInfo.boxData.mapBox).toMatchObject([{ lv: 2 }]);
  expect([PlayerInfo.userData.firstGameGuideStep, Guide!.holdsWave]).toEqual([4, false]);
});

/** Starts with a player who has just beaten the boss before a stage, and has read what that stage unlocks. */
function reach(stage: number, grid = [5, 4, 3]) {
  const kinds = [1, 2, 3, 4, 5].map((lv) => ({ id: 100 + lv, lv: ZERO }));
  const world = startGame({
    save: {
      userData: { bestStage: stage - 2, stage: stage - 2, gem: encodeNum(0) },
      researchData: { research1: kinds },
      boxData: { haveBoxType1: grid.map((lv) => ({ lv })), mapBox: [{ type: 1, lv: 5, x: 2, y: 1 }] },
    },
  });
  world.seconds(3);
  world.monsters.clsAll();
  world.stageAct.stageUp();
  world.seconds(2);
  world.tap(world.game.getBossGift!.find('getBtn')!);
  world.seconds(2);
  closeUnlockPopup(world);
  return world;
}

function closeUnlockPopup({ game, seconds, tap }: ReturnType<typeof startGame>): void {
  seconds(2);
  tap(game.unlock!.find('close')!);
  seconds(3);
}

describe('a newly unlocked feature', () => {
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
  ])('is explained at stage %i in %i lines, and then the game goes on', (stage, count) => {
    const world = reach(stage);
    world.runs.autoCompose.add(600);
    expect(world.Guide!.node.active).toBe(true);
    expect(playTutorial(world)).toHaveLength(count);
    expect([world.Guide!.node.active, world.Guide!.holdsWave]).toEqual([false, false]);
  });

  it('costs nothing while the player learns it', () => {
    const research = reach(21);
    research.frames(10);
    const { Main, tap } = research;
    const level = (kind: number) => Main.getResearchLvById(1, kind);
    for (let i = 0; i < 40 && level(5) === 0; i++) playTutorial(research, 1);
    // The button right above the highlighted one is blocked. It would upgrade another cannon for free.
    tap(Main.node.find('researchPage')!.find('content')!.children[3].find('lvUp')!);
    playTutorial(research);
    expect([1, 2, 3, 4, 5].map(level)).toEqual([0, 0, 0, 0, 3]);

    const runes = reach(76);
    playTutorial(runes);
    const { haveStone, stoneUsed } = runes.PlayerInfo.stoneData;
    expect(haveStone[0]).toMatchObject({ lv: 1, num: 1 });
    expect(stoneUsed[2][1]).toBe(0);
  });

  it.each([
    [16, 6, 6],
    [21, 3, 10],
    [46, 0, 3],
    [46, 6, 4],
    [76, 10, 13],
    [76, 22, 8],
  ])(
    'is explained again to a player who has quit at stage %i after %i steps, in %i lines, and gives nothing twice',
    (stage, steps, count) => {
      const world = reach(stage);
      playTutorial(world, steps);
      world.host.hide();
      const { storage } = world;
      const later = startGame({ storage });
      later.seconds(2);
      if (later.game.getGiftItem) later.tap(later.game.getGiftItem.find('getBtn')!);
      later.seconds(2);
      closeUnlockPopup(later);
      expect(playTutorial(later)).toHaveLength(count);
      const { researchData, stoneData, userData } = later.PlayerInfo;
      const levels = researchData.research1.map(({ id }) => later.Main.getResearchLvById(1, id % 100));
      expect(levels.reduce((sum, level) => sum + level)).toBe(stage === 21 ? 3 : 0);
      expect(stoneData.haveStone[0]).toMatchObject(stage === 76 ? { lv: 1, num: 1 } : { lv: 0, num: 0 });
      expect(userData.unlocked).toBeUndefined();
    },
  );

  it.each([
    [151, 'petWindow', 'petHelp'],
    [191, 'zhanling', 'passHelp'],
    [231, 'zhanbu', 'zhanbuOdds'],
  ] as const)(
    'at stage %i has a hand that points at the help, and the player may ignore it',
    (stage, feature, help) => {
      const world = reach(stage);
      const { Guide, game } = world;
      playTutorial(world);
      expect([game[feature]?.live, game[help]?.live, Guide!.node.active]).toEqual([true, true, false]);

      const other = reach(stage);
      playTutorial(other, 1);
      other.seconds(1);
      expect(other.Guide!.node.find('hand')!.active).toBe(true);
      other.game[feature]!.close();
      other.seconds(1);
      expect([other.Guide!.node.active, other.PlayerInfo.userData.unlocked]).toEqual([false, undefined]);
    },
  );

  it('leads the player through all preparations for the first match', () => {
    const world = reach(251);
    playTutorial(world);
    const { userData, boxData } = world.PlayerInfo;
    const { skill, bd } = userData.pvpData;
    expect([skill, bd.slice(0, 2)]).toEqual([
      [1, 2, 4],
      [1, 4],
    ]);
    expect(boxData.pvpBoxs).toHaveLength(6);
  });

  it('continues after a tablet was rotated, which creates the window again', () => {
    const tablet = { width: 768, height: 1024 };
    const world = startGame({ ...tablet, save: { userData: { bestStage: 300, stage: 300 } } });
    world.seconds(2);
    world.Main.open('pvpWindow');
    world.seconds(1);
    const lines = [];
    for (let turned = 0; world.Guide!.node.active && lines.length < 100; turned++) {
      lines.push(...playTutorial(world, 1));
      const { width, height } = tablet;
      world.stage.resize(...(turned % 2 ? ([width, height] as const) : ([height, width] as const)));
    }
    expect([world.PlayerInfo.userData.pvpData.skill, world.Guide!.node.active]).toEqual([[1, 2, 4], false]);
  });

  it.each([5, 15, 25, 29])('continues with the remaining choices if the player has quit at step %d', (step) => {
    const world = reach(251);
    playTutorial(world, step);
    world.host.hide();
    const later = startGame({ storage: world.storage });
    later.seconds(2);
    later.Main.open('pvpWindow');
    later.seconds(1);
    playTutorial(later);
    const { skill, bd } = later.PlayerInfo.userData.pvpData;
    expect([skill, bd.slice(0, 2), later.Guide!.node.active]).toEqual([[1, 2, 4], [1, 4], false]);
  });

  it.each([
    ['few cannons', [5, 4, 3]],
    ['a grid of several pages', Array(30).fill(2)],
  ])('teaches a formation with a longer road, with %s', (_what, grid) => {
    const world = reach(16, grid);
    (world.game.node.find('grid') as GridView).turn(1);
    playTutorial(world);
    expect(world.PlayerInfo.boxData.mapBox).toHaveLength(4);
    expect([world.game.editing, world.Guide!.node.active]).toEqual([false, false]);
  });

  it('is not explained while its page is closed, and the game goes on', () => {
    const world = reach(16);
    const { game, Guide, PlayerInfo, seconds } = world;
    // Something keeps the editor from opening when the player taps its button.
    game.editMap = () => {};
    expect(playTutorial(world, 1)).toEqual([]);
    seconds(2);
    expect(Guide!.node.find('speech')!.active).toBe(false);
    seconds(10);
    expect([Guide!.node.active, PlayerInfo.userData.unlocked]).toEqual([false, 16]);
  });

  it('lets the first monster walk the new road before a celebration covers it', () => {
    const world = reach(16);
    const { game, Main, monsters, frames } = world;
    playTutorial(world, 14);
    expect(game.editing).toBe(false);
    Main.open('getNewPao', 106, { kind: 'diamond', num: 10 }, () => {});
    let walked = 0;
    for (let i = 0; i < 3000 && !game.getNewPao; i++) {
      frames(1);
      if (monsters.monstersJs.length > 0) walked++;
    }
    expect(game.getNewPao).toBeDefined();
    expect(walked).toBeGreaterThan(60);
  });

  it('keeps the card of a medal open until the player taps, and finally lets them use the whole page', () => {
    const world = reach(21);
    const { Main, Global, Guide, seconds, stage, tap, PlayerInfo } = world;
    const page = Main.node.find('researchPage')!;
    const isRead = () => page.find('tips')!.active;
    for (let i = 0; i < 40 && !page.find('tips')?.active; i++) playTutorial(world, 1);
    seconds(20);
    expect(isRead()).toBe(true);
    stage.touches.start(0, 0, 0);
    stage.touches.end(0);
    seconds(0.5);
    expect(isRead()).toBe(false);
    for (let i = 0; i < 4; i++) playTutorial(world, 1);
    seconds(1);
    tap(page.find('tab0')!);
    expect(page.find('medal1')!.live).toBe(true);
    expect([Guide!.lesson, PlayerInfo.userData.unlocked]).toEqual(['research', 21]);
    // From now on, upgrades cost gold again.
    Global.moneyChange(PlayerInfo.userData.money);
    const upgrade = page.find('listNode')!.find('lvUp')!;
    const levels = () => PlayerInfo.researchData.research1.map(({ lv }) => decodeNum(lv));
    tap(upgrade);
    expect(levels()).toEqual([0, 0, 0, 0, 3]);
    // The button can also be held down.
    Global.moneyChange(1e6, true);
    const { x, y } = upgrade.toWorld();
    stage.touches.start(0, x, y);
    seconds(2);
    stage.touches.end(0);
    expect(levels()[0]).toBeGreaterThan(3);
    tap(world.bottom.node.find('battleBtn')!);
    seconds(1);
    expect([Guide!.lesson, PlayerInfo.userData.unlocked]).toEqual([undefined, undefined]);
  });

  it('asks for rainbow time once the cannons from the boss have been merged', () => {
    const world = reach(31, Array(8).fill(4));
    const { Guide, PlayerInfo, runs, seconds } = world;
    seconds(5);
    expect([playTutorial(world, 5), Guide!.lesson, Guide!.holdsWave]).toEqual([[], 'rainbow', false]);
    runs.autoCompose.add(60);
    for (let second = 0; second < 20; second++) {
      // Close the window that presents a new cannon.
      world.Main.popTarget?.close();
      seconds(1);
    }
    expect(PlayerInfo.boxData.haveBoxType1.length).toBeLessThan(10);
    expect(playTutorial(world)).toEqual(['请点击彩虹槽，然后疯狂打造吧！']);
    expect(world.bottom.rainbowing).toBe(true);
  });

  it('does not hold back popups while it waits for free cells', () => {
    const { Guide, Main, seconds } = reach(31, Array(12).fill(4));
    const seen = new Set<string | undefined>();
    for (const name of ['getBossGift', 'dieTip'] as const) Main.open({ name, turn: 'last' });
    for (let second = 0; second < 20; second++) {
      seen.add(Main.popTarget?.name);
      Main.popTarget?.close();
      seconds(1);
    }
    expect([Guide!.lesson, seen.has('getBossGift'), seen.has('dieTip')]).toEqual(['rainbow', true, true]);
  });

  it('gives one rune even in the crazy state, promises no second one, and continues however the chest is opened', () => {
    const world = reach(76);
    const { game, seconds, tap, tips } = world;
    game.getCreazyType = () => 1;
    for (let i = 0; i < 60 && !game.getItemNode; i++) playTutorial(world, 1);
    seconds(1);
    tap(game.getItemNode!.find('skipBtn')!);
    seconds(2);
    expect(playTutorial(world, 1)).toEqual(['太棒了，抽到一个加暴击伤害的符文！']);
    expect(tips.filter((text) => text.includes('额外获得'))).toEqual([]);
  });

  it('lets the player tap only the cannon to be moved, and shows no details over the others', () => {
    const world = reach(16);
    playTutorial(world, 3);
    const { Main, PlayerInfo, boxsMap, composeBoxs, stage, frames } = world;
    const tapped = vi.spyOn(composeBoxs, 'tapped' as never);
    const tap = ({ x, y }: Point) => {
      stage.touches.start(0, x, y);
      stage.touches.end(0);
      frames(1);
    };
    for (const cannon of PlayerInfo.boxData.haveBoxType1) tap(composeBoxs.placeOf(cannon)!);
    expect(tapped).not.toHaveBeenCalled();
    tap(boxsMap.getPosByColRow(2, 1));
    expect(tapped).toHaveBeenCalled();
    expect(Main.node.find('details')).toBeUndefined();
  });
});

const SLOT = { width: 100, height: 100 };

it.each([
  ['while building, on no slot of the grid', 0, '打造炮台'],
  ['on the research page, on no text', 21, '升级'],
])('places instructions %s', (_, stage, about) => {
  const world = stage ? reach(stage) : startGame({ newcomer: true });
  world.seconds(3);
  const { composeBoxs, Guide } = world;
  const line = Guide!.node.find('line') as Label;
  const box = line.parent!;
  let seen = 0;
  for (let i = 0; i < 400 && Guide!.node.active; i++) {
    playTutorial(world, 1);
    if (!box.active || !line.text.includes(about)) continue;
    seen++;
    const slots = world.PlayerInfo.boxData.haveBoxType1.map((piece) => ({ ...composeBoxs.placeOf(piece)!, ...SLOT }));
    expect([...textsInFront(), ...(stage ? [] : slots)].filter((area) => overlap(box, area))).toEqual([]);
  }
  expect(seen).toBeGreaterThan(2);
});

describe('the features for star cannons', () => {
  const star = { lv: 13, d: { i: 1, l: ONE, star: ONE } };
  const begin = (userData: Partial<UserData> = {}, storage?: Map<string, string>) =>
    startGame(
      storage
        ? { storage }
        : {
            save: {
              userData: { bestStage: 84, stage: 84, starRooms: undefined, ...userData },
              boxData: { haveBoxType1: [star], mapBox: [] },
            },
          },
    );

  it('have a badge on the page button, and are pointed at until the player has opened that page', () => {
    const first = begin();
    first.seconds(4);
    const trials = (world: typeof first) => world.bottom.node.find('trials') as PageButton;
    expect([first.Guide!.lesson, first.monsters.monstersJs.length, trials(first).redDot]).toEqual([
      'starFeatures',
      0,
      true,
    ]);

    const later = begin({}, first.storage);
    later.seconds(4);
    expect(playTutorial(later)).toHaveLength(1);
    expect(later.Main.nowIndex).toBe(PAGE.trials);
    later.host.hide();

    const last = begin({}, later.storage);
    last.seconds(4);
    expect([last.Guide!.node.active, trials(last).redDot]).toEqual([false, true]);
  });

  it('are not pointed at if the player has already used them', () => {
    const world = begin({ slt: { stage: ONE, freeTime: ZERO } });
    world.seconds(4);
    expect(world.Guide!.node.active).toBe(false);
  });
});
