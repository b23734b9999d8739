import { afterEach, describe, expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import { countPayment } from '../../src/core/purchases.ts';
import { claimReward } from '../../src/core/rewardList.ts';
import type { EventName } from '../../src/data/events.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { pageEvents } from '../../src/events/currentEvents.ts';
import { hasEventsRedDot } from '../../src/events/entries.ts';
import { canTakePart } from '../../src/events/pageEvents.ts';
import { type Ranking, type Rankings, useRankings } from '../../src/events/rankings/rankings.ts';
import { monthDay } from '../../src/events/shared/dates.ts';
import { usePayments } from '../../src/store/orders/payments.ts';
import { rewardRowOf } from '../../src/ui/rewardListRow.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
/**
 * Returns noon of a day in January 2027, in UTC+8. The ranking by diamonds starts on January 22, the one by payments a
 * week earlier. Rewards can be claimed on the sixth day.
 */
const january = (day: number): number => Date.UTC(2027, 0, day, 4);

afterEach(() => {
  useRankings();
  usePayments();
  onFailure((error) => {
    throw error;
  });
});

interface Start {
  now: number;
  user?: object;
  cantPay?: boolean;
  storage?: Map<string, string>;
}

function play({ now, user = {}, cantPay = false, storage }: Start) {
  const save = storage ? undefined : { userData: { stage: 128, bestStage: 128, ...user } };
  const world = startGame({ now, save, storage, settings: { cantPay } });
  world.seconds(2);
  return world;
}

const eventOf = (name: EventName) => pageEvents.find((event) => event.name === name && canTakePart(event));

function rowsOf(name: EventName): string[] {
  const { rewards } = eventOf(name)!;
  return Array.from({ length: rewards.size }, (_, index) => {
    const { title, text } = rewardRowOf(rewards, index);
    return `${title} ${text}`.trim();
  });
}

/** Claims everything that can be claimed and returns the indexes of the rewards. */
function takeAll(name: EventName): number[] {
  const rewards = eventOf(name)?.rewards;
  const rows = Array.from({ length: rewards?.size ?? 0 }, (_, index) => index);
  return rows.filter((index) => claimReward(rewards!, index).length > 0);
}

const spent = (diamonds: number) => ({ activity: { useUP: [20270122, encodeNum(diamonds), 0] } });

describe('a ranking', () => {
  it.each([
    [0, '', []],
    [1060, '消耗1060\n未上榜', []],
    [1061, '消耗1061\n排名15', [5]],
    [5700, '消耗5700\n排名6', [5]],
    [7500, '消耗7500\n排名3', [2]],
    [99999, '消耗99999\n排名1', [0]],
  ])('places a player who has spent %d diamonds', (diamonds, own, taken) => {
    const { PlayerInfo } = play({ now: january(27), user: spent(diamonds) });
    expect([eventOf('useUP')?.ownRank?.(), hasEventsRedDot()]).toEqual([own, true]);
    expect(takeAll('useUP')).toEqual(taken);
    expect(takeAll('useUP')).toEqual([]);
    expect(PlayerInfo.userData.activity.useUP[2]).toBe(taken.length);
  });

  it('lists the best players, and the player at their own place', () => {
    const { PlayerInfo, seconds } = play({ now: january(26), user: spent(7500) });
    PlayerInfo.username = '小炮';
    const day = monthDay(january(27) - DAY / 2);
    expect(rowsOf('useUP').slice(2)).toEqual([
      `排行第3名  小炮  消耗7500 ${day}领取`,
      `排行第4名  铁皮小邮差  消耗7470 ${day}领取`,
      `排行第5名  风里有橘子  消耗6940 ${day}领取`,
      `排行前15名  消耗1240 ${day}领取`,
    ]);
    useNow(() => january(27));
    seconds(1);
    expect(rowsOf('useUP').map((row) => row.split(' ').at(-1))).toEqual([
      '未达到',
      '未达到',
      '领取',
      '消耗7470',
      '消耗6940',
      '消耗1240',
    ]);
  });

  it('stops counting before its rewards are given, and starts again four weeks later', () => {
    const { Global, PlayerInfo, seconds } = play({
      now: january(26),
      user: { ...spent(7000), diamond: encodeNum(1e6) },
    });
    const goTo = (now: number) => {
      useNow(() => now);
      seconds(1);
    };
    Global.diamondChange(-500);
    goTo(january(27));
    Global.diamondChange(-50_000);
    const page = eventOf('useUP')!;
    expect(page.ownRank?.()).toBe('消耗7500\n排名3');
    goTo(page.end);
    expect([claimReward(page.rewards, 2), page.rewards.state(2), eventOf('useUP')]).toEqual([[], 'expired', undefined]);
    goTo(january(27) + 28 * DAY);
    expect([PlayerInfo.userData.activity.useUP[0], takeAll('useUP')]).toEqual([20270219, []]);
  });

  it.each([-1, 1])('pays once, though the clock is wrong by %d days in between', (days) => {
    const first = play({ now: january(27), user: spent(7500) });
    expect(takeAll('useUP')).toEqual([2]);
    first.seconds(1);
    first.host.hide();
    play({ now: january(27) + days * DAY, storage: first.storage }).host.hide();
    play({ now: january(27) + 60_000, storage: first.storage });
    expect([takeAll('useUP'), eventOf('useUP')?.ownRank?.()]).toEqual([[], '消耗7500\n排名3']);
  });

  it('by payments exists only where something can be bought', () => {
    play({ now: january(16), cantPay: true });
    expect(eventOf('topUP')).toBeUndefined();
    const { PlayerInfo, seconds } = play({ now: january(16) });
    countPayment(648);
    countPayment(6);
    expect(eventOf('topUP')?.ownRank?.()).toBe('充值654元\n排名8');
    useNow(() => january(20));
    seconds(1);
    const before = decodeNum(PlayerInfo.userData.diamond);
    expect([takeAll('topUP'), decodeNum(PlayerInfo.userData.diamond) - before]).toEqual([[5], 500]);
  });
});

describe('a ranking service', () => {
  const answer: Ranking = { best: [['别人', 900]], amount: 30, place: 40 };

  it.each([
    ['useUP', 27],
    ['topUP', 20],
  ] as const)('is required where goods cost real money: %s', (name, day) => {
    play({ now: january(day), user: spent(7500) });
    expect(eventOf(name)).toBeDefined();
    usePayments({ pay() {}, recall() {} });
    expect(eventOf(name)).toBeUndefined();
    useRankings(() => answer);
    expect(rowsOf(name)[0]).toMatch(/^排行第1名 {2}别人 {2}..900 未达到$/);
    expect(takeAll(name)).toEqual([6]);
  });

  it.each<[how: string, ask: () => unknown, isHeld: boolean]>([
    ['that fails', () => JSON.parse(''), false],
    ['that has nothing to say yet', () => null, false],
    ['that answers nonsense', () => ({ error: 'busy' }), false],
    ['without a place for the player', () => ({ ...answer, place: -1 }), true],
  ])('%s brings no rewards, and does not affect other events', (_, ask, isHeld) => {
    onFailure(() => {});
    useRankings(ask as Rankings);
    play({ now: january(27), user: spent(7500) });
    expect([eventOf('useUP') !== undefined, takeAll('useUP')]).toEqual([isHeld, []]);
  });

  const period = (from: number) => ({
    startTime: new Date(january(from)).toISOString(),
    giftTime: new Date(january(from + 7)).toISOString(),
    endTime: new Date(january(from + 9)).toISOString(),
  });
  const NEWCOMERS: EventName[] = ['newpTopUP', 'newpUseUP', 'rank'];

  it('provides the rankings among new players, who do not see the general rankings yet', () => {
    play({ now: january(27) });
    expect(NEWCOMERS.map(eventOf)).toEqual([undefined, undefined, undefined]);
    const { PlayerInfo } = play({ now: january(27), user: { ...spent(7500), rankActivity: period(19) } });
    expect([eventOf('useUP'), rowsOf('rank')[0]]).toEqual([undefined, '排行第1名 未上榜']);
    useRankings(() => answer);
    expect(eventOf('rank')?.ownRank?.()).toBe('我的排名\n40');
    expect(NEWCOMERS.map(takeAll)).toEqual([[5], [5], [5]]);
    expect(NEWCOMERS.map(takeAll)).toEqual([[], [], []]);
    expect(PlayerInfo.userData).toMatchObject({ rt: 3, activity: { newpTopUPGeted: 1, newpUseUPGeted: 1 } });
  });

  it.each([{}, { startTime: '?' }, { ...period(10), endTime: 'soon' }, period(1)])(
    'has no effect with invalid or old dates: %o',
    (dates) => {
      play({ now: january(27), user: { rankActivity: dates } });
      expect(NEWCOMERS.map(eventOf)).toEqual([undefined, undefined, undefined]);
    },
  );
});
