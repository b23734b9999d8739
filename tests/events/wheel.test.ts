import { afterEach, describe, expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { DIAMOND_POOL, wheel } from '../../src/data/wheel.ts';
import { type Draw, type SpinResult, spin, type Times, useDraw } from '../../src/events/wheel/wheelRules.ts';
import type { Counter } from '../../src/ui/counter.ts';
import { startGame } from '../startGame.ts';

const TICKET = 1027;
const [POOL, , TOWER, , , GOLD] = wheel.keys();
const DIAMONDS = 9;

interface Purse {
  tickets?: number;
  diamonds?: number;
}

function begin({ tickets = 0, diamonds = 5000 }: Purse = {}, record: Partial<UserData> = {}, payGame = false) {
  const bag = { items: [{ id: TICKET, num: encodeNum(tickets) }], boxs: [], activity: [], equips: [] };
  const userData = { bestStage: 300, stage: 300, diamond: encodeNum(diamonds), bag, ...record };
  const world = startGame({ save: { userData }, settings: { payGame, cantPay: !payGame } });
  world.seconds(1);
  const { held, Main, PlayerInfo, game, seconds, tap } = world;
  const user = PlayerInfo.userData;
  return Object.assign(world, {
    user,
    purse: () => [held(TICKET), decodeNum(user.diamond)],
    enter() {
      Main.open('zhuanpan');
      seconds(1);
    },
    tapOn: (name: string) => tap(game.zhuanpan!.find(name)!),
  });
}

const always =
  (...sectors: number[]): Draw =>
  (_, answer) =>
    answer(sectors);

/** Spins the wheel and returns the result, if there is one at once. */
function turn(times: Times): SpinResult | string | undefined {
  let result: SpinResult | string | undefined;
  spin(times, (it) => {
    result = it;
  });
  return result;
}

afterEach(() => useDraw());

it('every sector is drawn with the displayed odds', () => {
  const { user } = begin({ diamonds: 1e9 });
  const counts = wheel.map(() => 0);
  const rounds = 2000;
  for (let i = 0; i < rounds; i++) {
    user.zhuanpanCount = 0;
    for (const sector of (turn(10) as SpinResult).sectors) counts[sector]++;
  }
  expect(wheel.reduce((sum, { chance }) => sum + chance, 0)).toBeCloseTo(100);
  for (const [index, { chance }] of wheel.entries()) {
    const expected = (rounds * chance) / 10;
    expect(Math.abs(counts[index] - expected)).toBeLessThan(4.5 * Math.sqrt(expected));
  }
});

describe('the price', () => {
  it.each<[Times, Purse, number[]]>([
    [1, { tickets: 9 }, [8, 5000]],
    [1, {}, [0, 4800]],
    [10, { tickets: 9 }, [9, 3000]],
    [10, { tickets: 12 }, [2, 5000]],
  ])('of %d with %o leaves %o', (times, held, left) => {
    const { user, purse } = begin(held);
    const { onLine } = user.achievement;
    useDraw(always(...Array<number>(times).fill(GOLD)));
    expect(turn(times)).toMatchObject({ gains: { length: times } });
    expect(purse()).toEqual(left);
    expect([user.zhuanpanCount, user.achievement.onLine - onLine]).toEqual([times, times === 1 ? 60 : 300]);
  });

  it.each<[string, Purse, Partial<UserData>, Draw | undefined, string]>([
    ['too little', { tickets: 9, diamonds: 1999 }, {}, undefined, '钻石不足！'],
    ['an answer for one', {}, {}, always(GOLD), '数据出错，请稍候再试'],
    ['an answer that is no list', {}, {}, (_, answer) => answer({ length: 10 } as never), '数据出错，请稍候再试'],
    ['an unknown sector', {}, {}, always(...Array<number>(10).fill(10)), '数据出错，请稍候再试'],
    ['all spins of the day made', {}, { zhuanpanCount: 100 }, undefined, '今日次数已达上限'],
  ])('is not paid with %s', (_, held, record, draw, text) => {
    const { user, purse } = begin(held, record);
    const before = purse();
    useDraw(draw);
    expect(turn(10)).toBe(text);
    expect([purse(), user.zhuanpanCount]).toEqual([before, record.zhuanpanCount]);
  });
});

it.each([
  [0, 100],
  [7, 500],
  [9, 800],
  [12, 1000],
])('players with VIP level %d can spin if fewer than %d spins were made today', (lv, most) => {
  const { user } = begin({}, { zhuanpanCount: most - 1 }, true);
  user.vip.lv = lv;
  expect(turn(10)).toBeTypeOf('object');
  expect(turn(1)).toBe(lv < 10 ? '今日次数已达上限，可通过升级VIP提高' : '今日次数已达上限');
});

it('the wheel pays the displayed share of the pool, and every tower that was drawn', () => {
  const { PlayerInfo, purse, enter, game } = begin();
  const towers = PlayerInfo.boxData.haveBoxType3.length;
  useDraw(always(POOL, ...Array<number>(9).fill(TOWER)));
  enter();
  expect(game.zhuanpan!.find('poolLb')).toMatchObject({ text: `钻石奖池：${DIAMOND_POOL}` });
  turn(10);
  expect(purse()).toEqual([0, 3000 + Math.round(DIAMOND_POOL / 100)]);
  expect(PlayerInfo.boxData.haveBoxType3).toHaveLength(towers + 9);
});

it('the wheel shows and pays the shared diamond pool of a service', () => {
  const { purse, enter, game, seconds } = begin();
  let pool = 50_000.4;
  useDraw(always(POOL), () => pool);
  enter();
  const shown = () => game.zhuanpan!.find('poolLb');
  expect(shown()).toMatchObject({ text: '全服钻石奖金池：50000' });
  pool = 70_000;
  seconds(10);
  expect(shown()).toMatchObject({ text: '全服钻石奖金池：70000' });
  turn(1);
  expect(purse()).toEqual([0, 4800 + 700]);
  pool = Number.NaN;
  turn(1);
  expect(purse()).toEqual([0, 4600 + 700 + Math.round(DIAMOND_POOL / 100)]);
});

describe('the window', () => {
  it('charges a double tap once, stays open while the wheel turns, and stops at the prize', () => {
    const { enter, tapOn, purse, game, seconds } = begin();
    enter();
    const shown = () => [game.node.find('diamond'), game.zhuanpan!.find('diamonds')].map((it) => (it as Counter).text);
    useDraw(always(DIAMONDS));
    tapOn('oneBtn');
    tapOn('oneBtn');
    seconds(2);
    tapOn('close');
    seconds(1.9);
    expect([purse(), shown(), game.getGiftItem]).toEqual([[0, 4900], ['4800', '4800'], undefined]);
    seconds(2);
    expect(game.getGiftItem).toBeDefined();
    expect(shown()).toEqual(['4900', '4900']);
    const angle = game.zhuanpan!.find('plate')!.angle + 36 * DIAMONDS;
    expect(Math.abs(angle - 360 * Math.round(angle / 360))).toBeLessThanOrEqual(15);
  });

  it('keeps the prize if the game is closed while the wheel turns', () => {
    const { enter, tapOn, host, storage, seconds } = begin();
    enter();
    useDraw(always(DIAMONDS));
    tapOn('oneBtn');
    seconds(1);
    host.hide();
    const { PlayerInfo, seconds: wait } = startGame({ storage });
    wait(1);
    expect([decodeNum(PlayerInfo.userData.diamond), PlayerInfo.userData.zhuanpanCount]).toEqual([4900, 1]);
  });

  it('ignores an answer after the timeout, and can be used again', () => {
    const { enter, tapOn, purse, seconds } = begin();
    enter();
    let answer: Parameters<Draw>[1] = () => {};
    useDraw((_, it) => {
      answer = it;
    });
    tapOn('oneBtn');
    seconds(2.1);
    answer([DIAMONDS]);
    expect(purse()).toEqual([0, 5000]);
    useDraw(always(GOLD));
    tapOn('oneBtn');
    expect(purse()).toEqual([0, 4800]);
  });
});
