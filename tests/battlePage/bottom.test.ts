/*
 * Plays short simulated games to check the bottom bar: building cannons, rainbow time, turning
 * pages, red dots and the pack bubble. Most tests get their game from begin, act through btnEvent,
 * a tap or a direct call, advance the clock with seconds or frames, and then compare the bar's
 * state with the player's records. The kit and the failure handler are shared between tests, so
 * they are set again after each one.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { UserData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { defaultKit, type Kit, useKit } from '../../src/host/kit.ts';
import { watchVideo } from '../../src/ui/video.ts';
import { startGame } from '../startGame.ts';

// The video cases install their own kit and a failure handler that swallows errors. Without this
// reset, later tests would run with that video function and would not notice reported failures.
afterEach(() => {
  useKit();
  onFailure((error) => {
    throw error;
  });
});

/** Starts a game without cannons, so that no monster dies. */
function begin(userData: Partial<UserData> = {}) {
  const world = startGame({
    save: { userData: { ...userData }, boxData: { haveBoxType1: [], haveBoxType2: [] } },
  });
  // These 1.5 seconds count towards the timers, so the first free cannon or charge comes a little
  // earlier than the waits in the tests suggest.
  world.seconds(1.5);
  // Sums both lists, so the count doesn't depend on the list that receives a new cannon. It starts
  // at 0.
  const owned = () => world.PlayerInfo.boxData.haveBoxType1.length + world.PlayerInfo.boxData.haveBoxType2.length;
  /** Taps the build button. */
  const build = () => world.bottom.btnEvent(undefined, 2);
  return { ...world, world, user: world.PlayerInfo.userData, owned, build };
}

describe('building', () => {
  it('uses a charge for each cannon, fails without one, and refills charges over time', () => {
    const { world, user, owned, build, seconds, audio } = begin({ addNum: 2 });
    // Four taps meet two charges: two build a cannon, and the other two are refused, each with its
    // own sound.
    for (let tap = 0; tap < 4; tap++) build();
    expect([user.addNum, owned()]).toEqual([0, 2]);
    expect(audio.effects).toEqual({ add: 2, refused: 2 });
    seconds(8.1);
    expect(user.addNum).toBe(1);
    // The earlier wait has brought one charge back, so only this flag can stop the next tap from
    // building. The count stays at 2.
    world.bottom.addBoxLick = true;
    build();
    expect(owned()).toBe(2);
  });

  it('adds a free cannon every 20 seconds, but not in the formation editor or to a full grid', () => {
    const { world, owned, seconds } = begin({ addNum: 0 });
    seconds(20);
    expect(owned()).toBe(1);
    world.game.editing = true;
    // Long enough for two more free cannons if the editor didn't hold them back.
    seconds(40);
    expect(owned()).toBe(1);
    world.game.editing = false;
    // One piece is owned, so a limit of 1 makes the grid full. The call afterwards applies the new
    // limit to the running grid.
    world.PlayerInfo.userData.maxComposeNum = 1;
    world.composeBoxs.updateSwitchLb();
    seconds(21);
    expect(owned()).toBe(1);
  });
});

describe('rainbow time', () => {
  it('needs its stage and a full gauge, then refills charges much faster for ten seconds', () => {
    // The gauge starts just short of full, so it is still hidden after the 1.5 seconds in begin
    // and appears during the next 4.
    const { world, user, seconds } = begin({ bestStage: 40, stage: 40, rainbowExp: 697, addNum: 0 });
    // Makes room for the more than 30 charges expected below.
    world.Global.addBoxMaxNum = 99;
    const gauge = world.Main.node.find('rainbowTimeBg')!;
    expect(gauge.active).toBe(false);
    seconds(4);
    expect(gauge.active).toBe(true);
    world.runs.autoCompose.add(60);
    gauge.touch!.end!({ id: 1, x: 0, y: 0, startX: 0, startY: 0, dx: 0, dy: 0 });
    expect([world.bottom.rainbowing, user.rainbowExp]).toEqual([true, 0]);
    const before = user.addNum;
    // The normal rate is about one charge in 8 seconds, so more than 30 in ten seconds can only
    // come from rainbow time.
    seconds(10);
    expect(user.addNum - before).toBeGreaterThan(30);
    seconds(2);
    expect(world.bottom.rainbowing).toBe(false);
    expect(user.rainbowExp).toBeGreaterThan(0);
  });
});

it('rainbow time does not start while the grid is full, and its gauge stays full', () => {
  const { world, user, frames } = begin({ bestStage: 40, stage: 40, rainbowExp: 700 });
  // With a limit of 0 even an empty grid counts as full.
  user.maxComposeNum = 0;
  world.composeBoxs.updateSwitchLb();
  frames(60);
  // Tries both ways to start, a tap on the gauge and a direct call. Each is answered with the same
  // tip, hence two of them.
  world.tap(world.Main.node.find('rainbowTimeBg')!);
  world.bottom.startRainbowTIme();
  frames(60);
  expect([world.tips, world.game.rainbowTipNode]).toEqual([Array(2).fill('合成室已满，请合成后再打造!'), undefined]);
  expect([world.bottom.rainbowing, user.rainbowExp]).toEqual([false, 700]);
});

describe('turning pages', () => {
  it('delays the next wave while another page is open, and ignores taps during the animation', () => {
    const { world, seconds, frames } = begin();
    const { bottom, monsters, Main } = world;
    bottom.btnEvent(undefined, 1);
    frames(3);
    // Comes three frames after the previous tap, while the page still moves, so it has no effect
    // and page 1 opens.
    bottom.btnEvent(undefined, 4);
    seconds(0.5);
    expect([bottom.nowPage, Main.nowIndex, monsters.pauseStage]).toEqual([1, 1, true]);
    bottom.btnEvent(undefined, 4);
    seconds(0.5);
    bottom.btnEvent(undefined, 2);
    seconds(0.5);
    expect([bottom.nowPage, Main.nowIndex, monsters.pauseStage]).toEqual([2, 2, false]);
    expect(Main.node.find('page')!.opacity).toBe(255);
  });

  it('is not possible while a popup delays the waves or a video is pending', () => {
    const { world } = begin();
    const { bottom, monsters, game } = world;
    monsters.delayWave('unlock');
    bottom.btnEvent(undefined, 1);
    // Ends the delay before the key is set, so that each tap is blocked by one cause alone.
    monsters.endDelay('unlock');
    game.key = true;
    bottom.btnEvent(undefined, 1);
    expect(bottom.nowPage).toBe(2);
  });

  // The number is how many seconds may pass until pages turn again. A video that never reports
  // back must be given up within 151 seconds.
  it.each<[string, Kit['showVideo'], seconds: number]>([
    ['fails', (_place, { fail }) => fail(), 1],
    [
      'throws an error',
      () => {
        throw new Error('no script');
      },
      1,
    ],
    ['never reports its end', () => {}, 151],
  ])('is possible again after a video that %s', (_how, showVideo, duration) => {
    const { world, seconds } = begin();
    const { bottom } = world;
    const earned = vi.fn();
    onFailure(() => {});
    useKit({ ...defaultKit, showVideo });
    watchVideo(earned);
    bottom.btnEvent(undefined, PAGE.research);
    // Holds even where the video fails or throws at once: the page is not released in the same
    // moment, but within the following second.
    expect(bottom.nowPage).toBe(PAGE.battle);
    seconds(duration);
    bottom.btnEvent(undefined, PAGE.research);
    expect([bottom.nowPage, earned.mock.calls.length]).toEqual([PAGE.research, 0]);
  });

  it('shows red dots on pages with something to do, until they are opened', () => {
    const { world, seconds } = begin({ bestStage: 50, stage: 50, rankMoneyTime: 0 });
    // Filters a fixed list of names, so the result keeps that order whichever dot was lit first.
    const lit = () =>
      ['rank', 'research', 'trials', 'store'].filter((name) =>
        world.Main.node.find(name)!.children.some((child) => child.name === 'redPoint' && child.active),
      );
    expect(lit()).toEqual(['rank', 'store']);
    world.bottom.btnEvent(undefined, 0);
    seconds(1);
    expect(lit()).toEqual(['store']);
  });
});

it('a pack for the merge grid is advertised every half a minute, until the store was opened', () => {
  const world = startGame({
    save: { userData: { stage: 29, bestStage: 29 } },
    settings: { payGame: true, cantPay: false },
  });
  const shown = () => world.Main.node.find('packBubble')!.active;
  const after = (seconds: number) => {
    world.seconds(seconds);
    return shown();
  };
  // The clock reads 28, 32, 37 and 62 seconds at these checks: the bubble appears after about 30,
  // is gone by 37, and is back by 62.
  expect([after(28), after(4), after(5), after(25)]).toEqual([false, true, false, true]);
  world.tap(world.Main.node.find('packBubble')!);
  expect([world.bottom.nowPage, after(1)]).toEqual([4, false]);
  world.bottom.btnEvent(undefined, 2);
  // Another 34 seconds on the battle page would have brought the bubble back if the store had not
  // been opened.
  expect([after(30), after(4)]).toEqual([false, false]);
});
