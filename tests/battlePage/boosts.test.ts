import { afterEach, describe, expect, it, test, vi } from 'vitest';
import { type CreazyMoment, updateCreazyRecord } from '../../src/battlePage/boosts/creazyRules.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { Countdown } from '../../src/ui/countdown.ts';
import type { SegmentedControl } from '../../src/ui/segmentedControl.ts';
import { newWorld } from '../core/world.ts';
import { type StartOptions, startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllEnvs();
});

const at = (hour: number, minute = 0, day = 10) => new Date(2026, 5, day, hour, minute).getTime();

describe('the crazy state', () => {
  const turn = (
    todyAdTimes: number,
    creazyType: UserData['creazyType'],
    now: number,
    { last = now - 1000, ...moment }: Partial<CreazyMoment> & { last?: number } = {},
  ) => {
    newWorld(now);
    const user: Parameters<typeof updateCreazyRecord>[0] = { todyAdTimes, creazyType: null };
    // The state has been updated before.
    updateCreazyRecord(user, { now: last, midnight: new Date(last).setHours(0, 0, 0, 0) });
    Object.assign(user, { todyAdTimes, creazyType });
    const news = updateCreazyRecord(user, { now, midnight: at(0), ...moment });
    return [news, user.creazyType?.type ?? 0, user.todyAdTimes];
  };
  const half = (date: number) => ({ date, type: 1 }) as const;
  const full = (date: number) => ({ date, type: 2 }) as const;

  test.each([
    ['starts with the fifth video', 5, null, at(12), {}, ['half', 1, 5]],
    ['does not start with four videos', 4, null, at(12), {}, [undefined, 0, 4]],
    ['becomes fully crazy with the tenth video', 10, half(at(9)), at(12), {}, ['raised', 2, 10]],
    ['continues without a message', 11, full(at(9)), at(12), {}, [undefined, 2, 11]],
    ['is reported when the game starts', 11, full(at(9)), at(12), { first: true }, ['full', 2, 11]],
    ['ends at 8 hours', 7, half(at(7, 59)), at(8), {}, ['halfOver', 0, 0]],
    ['lasts from 8 to 18 hours', 12, full(at(8)), at(17, 59), {}, [undefined, 2, 12]],
    ['ends at 18 hours', 12, full(at(8)), at(18), {}, ['fullOver', 0, 0]],
    ['lasts through the night', 12, full(at(19, 0, 9)), at(7), {}, [undefined, 2, 12]],
    ['videos of the last half day do not count', 3, null, at(18), {}, [undefined, 0, 0]],
    ['a video just before the reset does not count', 3, null, at(18), { last: at(18) - 1 }, [undefined, 0, 0]],
    [
      'videos do not count if the game was closed during the reset',
      3,
      null,
      at(20),
      { last: at(17) },
      [undefined, 0, 0],
    ],
  ])('%s', (_, videos, state, now, moment, expected) => {
    expect(turn(videos, state, now, moment)).toEqual(expected);
  });

  it('lasts through the night after the clocks were set back', () => {
    vi.stubEnv('TZ', 'Europe/Berlin');
    const [evening, morning] = [new Date(2026, 9, 25, 23), new Date(2026, 9, 26, 7)].map(Number);
    const midnight = new Date(2026, 9, 26).getTime();
    expect(turn(12, full(evening), morning, { last: evening, midnight })).toEqual([undefined, 2, 12]);
  });
});

test.each([
  ['was dated by a wrong clock ends with the half day', [at(12, 0, 33), at(12), at(19)], [1, 1, 0]],
  ['was interrupted by a lost date continues', [at(12), new Date(1970, 0, 2, 12).getTime(), at(13)], [1, 1, 1]],
])('a crazy state that %s', (_, starts, expected) => {
  const storage = new Map<string, string>();
  const types = starts.map((now, index) => {
    const { game, host, seconds, PlayerInfo } = startGame({ storage, now });
    seconds(1);
    if (index === 0) PlayerInfo.userData.todyAdTimes += 5;
    seconds(1);
    host.hide();
    return game.getCreazyType();
  });
  expect(types).toEqual(expected);
});

it('videos from before the last reset do not count, even if the save has no date for them', () => {
  const timeData = { lastDate: at(17) };
  const game = startGame({ now: at(19), save: { userData: { todyAdTimes: 4 }, timeData } });
  game.seconds(1);
  expect(game.PlayerInfo.userData.todyAdTimes).toBe(0);
});

interface Begin extends StartOptions {
  user?: Partial<UserData>;
  last?: number;
}

function begin({ user = {}, last, ...options }: Begin = {}) {
  const now = options.now ?? at(12);
  const world = startGame({
    ...options,
    now,
    save: { userData: { bestStage: 80, ...user }, timeData: { lastDate: last ?? now } },
  });
  world.seconds(1.5);
  const { Main, frames, tap } = world;
  return Object.assign(world, {
    user: world.PlayerInfo.userData,
    /** Taps buttons one after the other, by their names. */
    press(...buttons: string[]) {
      for (const button of buttons) {
        tap(Main.node.find(button)!);
        frames(60);
      }
    },
  });
}

const crazy = (type: 1 | 2, date = at(11)): Partial<UserData> => ({
  todyAdTimes: 5 * type,
  creazyType: { date, type },
});

describe('boosts', () => {
  it('continue after the game was closed, with the time that is left', () => {
    const { game, runs, seconds, tips } = begin({
      user: { doubleDamageTime: 305, addTimeReduceTime: 200 },
      last: at(11, 55),
    });
    seconds(1);
    expect([game.doubleDamage, runs.addTimeReduce.on]).toEqual([true, false]);
    expect(runs.doubleDamage.share).toBeGreaterThan(0.6);
    seconds(5);
    expect([game.doubleDamage, tips]).toEqual([false, ['双倍伤害已到期']]);
  });

  it.each([
    [3, 1800],
    [4, 3600],
    [9, 10800],
  ])('last longer if their own video starts the crazy state, after %i other videos', (todyAdTimes, won) => {
    const { user, press, host, PlayerInfo } = begin({ user: { todyAdTimes, doubleDamageTime: 100 } });
    host.video = 'cancel';
    press('doubleDamageBtn', 'watch');
    expect([user.todyAdTimes, user.doubleDamageTime < 100]).toEqual([todyAdTimes, true]);
    host.video = 'success';
    press('watch');
    expect(user.doubleDamageTime - won).toBeGreaterThan(90);
    expect(PlayerInfo.questData.doubleDamage?.[0]).toBe(1);
  });

  it('double speed ends after its time, and special fights have their own speed', () => {
    const { game, Global, runs, press, seconds, tips } = begin();
    press('doubleSpeedBtn', 'watch', 'close');
    expect([game.doubleSpeed, Math.round(runs.doubleSpeed.left / 10)]).toEqual([1, 60]);
    Global.tiaozhaning = true;
    expect(game.doubleSpeed).toBe(0);
    Global.tiaozhaning = false;
    game.doubleSpeed = 5;
    runs.doubleSpeed.stop();
    runs.doubleSpeed.add(2);
    seconds(3);
    expect([game.doubleSpeed, tips.at(-1)]).toEqual([5, '双倍速度体验时间已到期']);
    game.doubleSpeed = undefined;
    expect(game.doubleSpeed).toBe(0);
  });

  it('do not end in the crazy state, until the next reset', () => {
    const { game, runs, user, press, seconds, tips } = begin({ now: at(17, 59) + 40_000, user: crazy(2) });
    press('doubleSpeedBtn', 'watch');
    expect([game.doubleSpeed, runs.doubleSpeed.left, user.todyAdTimes]).toEqual([1, Number.POSITIVE_INFINITY, 10]);
    const choice = game.doubleSpeedNode!.find('speedSwitch') as SegmentedControl;
    choice.choose(1);
    expect(game.doubleSpeed).toBe(2);
    for (const mode of ['autoAdd', 'autoCompose'] as const) runs[mode].add(Number.POSITIVE_INFINITY);
    seconds(20);
    expect([runs.doubleSpeed.on, runs.autoAdd.on, runs.autoCompose.on]).toEqual([false, false, false]);
    expect([game.getCreazyType(), user.todyAdTimes, tips.at(-1)]).toEqual([0, 0, '疯狂状态已到期']);
  });

  it('halve the time to the next charge', () => {
    const { user, runs, frames } = begin({ user: { addNum: 0 } });
    const nextCharge = () => {
      const before = user.addNum;
      let ticks = 0;
      for (; user.addNum === before && ticks < 1000; ticks++) frames(1);
      return ticks;
    };
    nextCharge();
    const usual = nextCharge();
    runs.addTimeReduce.add(60);
    expect(Math.round((20 * nextCharge()) / usual)).toBe(10);
  });
});

it.each([
  ['autoAddBtn', 3600, '60:00'],
  ['autoComposeBtn', 65, '1:05'],
  ['autoAddBtn', 8, '08'],
  ['doubleMoneyNode', 3725, '双倍 1:02:05'],
  ['doubleMoneyNode', 56, '双倍 56'],
])('%s with %i seconds left shows %s', (name, left, text) => {
  const { Main, user, runs, frames } = begin({ user: { doubleMoney: 60 } });
  user.doubleMoney = left;
  for (const mode of ['autoAdd', 'autoCompose'] as const) runs[mode].add(left);
  frames(1);
  const node = Main.node.find(name)!;
  const times = [node, ...node.children].filter((part) => part instanceof Countdown);
  expect(times.map((time) => time.text)).toEqual([text]);
});

describe('in the pay edition', () => {
  const settings = { payGame: true, cantPay: false };
  const vip = (lv: number) => ({ lv, exp: encodeNum(0), giftGeted: [] }) as unknown as UserData['vip'];

  it('boosts cost diamonds', () => {
    const { runs, user, press, tips } = begin({ settings, user: { diamond: encodeNum(49) } });
    press('fastAddBtn', 'pay', 'pay');
    expect([decodeNum(user.diamond), Math.round(runs.addTimeReduce.left / 10)]).toEqual([24, 180]);
    expect(tips).toEqual(['钻石不足！']);
  });

  it.each([
    [4, 1],
    [6, 2],
  ])('VIP %i switches speed on and off', (level, speed) => {
    const { game, press } = begin({ settings, user: { vip: vip(level) } });
    const speeds = [game.doubleSpeed];
    for (let tap = 0; tap < 2; tap++) {
      press('doubleSpeedBtn');
      speeds.push(game.doubleSpeed);
    }
    expect(speeds).toEqual([speed, 0, speed]);
  });

  it.each([
    [65, 'doubleSpeed', ['doubleSpeed']],
    [66, 'doubleSpeed', []],
    [10, 'add', ['autoAdd']],
  ] as const)('a player with best stage %i can try %s', (bestStage, feature, tried) => {
    const { Main, runs, press, frames } = begin({ settings, user: { bestStage, vip: vip(1) } });
    runs.autoCompose.stop();
    Main.open('vipTip', feature);
    frames(40);
    press('close');
    const on = (['doubleSpeed', 'autoAdd', 'autoCompose'] as const).filter((run) => runs[run].on);
    expect(on).toEqual(tried);
  });
});

it('automatic merging is offered before rainbow time starts', () => {
  const { bottom, game, runs, press } = begin({ user: { rainbowExp: 700 } });
  press('rainbowTimeBg', 'watch');
  expect([runs.autoCompose.on, bottom.rainbowing, game.rainbowTipNode]).toEqual([true, false, undefined]);
  press('rainbowTimeBg');
  expect(bottom.rainbowing).toBe(true);

  const other = begin({ user: { rainbowExp: 700 } });
  other.press('rainbowTimeBg', 'close');
  expect([other.runs.autoCompose.on, other.bottom.rainbowing]).toEqual([false, true]);
});
