import { describe, expect, it } from 'vitest';
import { decodeNum, encodeNum, encodeTagNum, ONE } from '../../src/core/encoding.ts';
import { take } from '../../src/core/ladder.ts';
import { ranks } from '../../src/core/matchRanks.ts';
import { yuekaLastTime } from '../../src/core/monthCards.ts';
import { present } from '../../src/events/present.ts';
import { takeSeason } from '../../src/matches/rewards/rewardRules.ts';
import { HOURS } from '../../src/modes/bounty/bounties.ts';
import { accept, bounties, openBoard, secondsLeft, stateOf } from '../../src/modes/bounty/bountyRules.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
type Game = ReturnType<typeof startGame>;

const settings = { payGame: true, cantPay: false, test: false };

/** What a player has reached in all that a day, a week, a season or an event of his own renews. */
function reached({ PlayerInfo }: Game) {
  const { userData, questData } = PlayerInfo;
  const { zhanling, xy, actZS, vip, activity, dayXianGou, tenPaoTime, todySigned, signDay, slt, yk } = userData;
  const { doubleMoney = 0 } = userData;
  const { jinJie, lv, geted, start, end } = zhanling;
  openBoard();
  return structuredClone({
    // Rankings have a test of their own.
    events: present
      .filter(({ rewards }) => !rewards)
      .map(({ name, ladder }) => {
        const stands = Array.from({ length: ladder.size }, (_, at) => ladder.stand(at));
        return [name, name === 'dayOnLine' ? '' : stands.join()];
      }),
    today: [vip.todayPay, activity.dayFirstPay, activity.fanbei, dayXianGou, tenPaoTime, todySigned, signDay, slt],
    quests: questData.killNum,
    month: [questData.xsData!.yuedu, questData.xsData!.endTime, bounties().length],
    pass: { jinJie, lv, geted, start, end },
    wishes: xy,
    stones: actZS,
    season: [ranks.season(), ranks.stars(), ranks.last(), ranks.crowns()],
    cards: yk.have,
    hoursOfDoubleGold: Math.round(doubleMoney / 3600),
  });
}

function play(storage: Map<string, string>, now: number) {
  const game = startGame({ storage, now, settings });
  game.seconds(1);
  const found = reached(game);
  game.seconds(1);
  game.host.hide();
  return found;
}

/** Somebody in the midst of everything, after a pause of so many days; 0 where he has never played before. */
function begin(now: number, pause = 0) {
  const save = { userData: { stage: 600, bestStage: 600 } };
  const before = pause > 0 ? startGame({ now: now - pause * DAY, settings, save }) : undefined;
  before?.seconds(2);
  before?.host.hide();
  const game = startGame({ now, settings, ...(before ? { storage: before.storage } : { save }) });
  const { PlayerInfo, Store } = game;
  const { userData, questData } = PlayerInfo;
  game.seconds(2);
  Store!.order('diamonds', 68);
  game.seconds(1);
  Store!.order('monthCard', 30);
  openBoard();
  questData.xsData!.yuedu = ['a9', 'b9', 'a40', 'a1'];
  Object.assign(questData, { killNum: [500, 1] });
  const levels = Array.from({ length: 20 }, (_, at) => at);
  Object.assign(userData.zhanling, { jinJie: 1, lv: encodeNum(20), geted: levels, h_geted: levels });
  Object.assign(userData.xy!, { signGeted: [1], questGeted: { 1: 1 }, boxBuy: [ONE, 2] });
  Object.assign(userData.activity, { fanbei: [0] });
  Object.assign(userData, {
    todySigned: true,
    signDay: 7,
    doubleMoney: 5 * 24 * 3600,
    dayXianGou: { 1003: 2 },
    tenPaoTime: 1,
  });
  Object.assign(userData.pvpData, { guide: 0, dwLv: encodeTagNum('dw', 66), lastStars: 30 });
  PlayerInfo.saveUserData('userData');
  PlayerInfo.saveUserData('questData');
  game.seconds(1);
  game.host.hide();
  return game.storage;
}

/** Starts with a wrong clock, one or two in a row, by so many days. */
const WRONG = [[-40], [-14], [-5], [-1], [1], [5], [31], [400], [-39, -8], [-30, 100], [30, 4], [60, 400], [28, -28]];

it.each([
  [0, 0],
  [3, 14],
  [6, 1],
  [9, 0],
  [12, 20],
  [15, 2],
  [18, 0],
  [21, 7],
  [24, 14],
  [27, 1],
])('a wrong clock costs nothing, %i days into the month and %i after the last game', (days, pause) => {
  const now = new Date(2027, 0, 2 + days, 12).getTime();
  const saved = begin(now, pause);
  const right = play(new Map(saved), now + 60_000);
  for (const wrong of WRONG) {
    const storage = new Map(saved);
    for (const by of wrong) play(storage, now + by * DAY);
    expect(play(storage, now + 60_000), `wrong by ${wrong} days`).toEqual(right);
  }
});

describe('while the clock is wrong', () => {
  const NOW = new Date(2027, 0, 5, 12).getTime();

  /** What is done at a wrong time, and what it is seen to be once the time is right. */
  function between(by: number, act: (game: Game) => void): Game {
    const storage = begin(NOW);
    const wrong = startGame({ storage, now: NOW + by * DAY, settings });
    wrong.seconds(1);
    act(wrong);
    wrong.seconds(1);
    wrong.host.hide();
    const right = startGame({ storage, now: NOW + 60_000, settings });
    right.seconds(1);
    return right;
  }

  it.each([-40, -5, 1, 40])('by %i days, double gold that has been paid for goes on', (by) => {
    const { PlayerInfo } = between(by, () => {});
    expect(PlayerInfo.userData.doubleMoney! / 3600).toBeCloseTo(5 * 24, 0);
  });

  const dayPay = () => present.find(({ name }) => name === 'dayPay')!.ladder;

  it.each([-2, -1, 1])('by %i days, nothing can be taken twice', (by) => {
    const taken: number[] = [];
    between(by, () => taken.push(take(dayPay(), 0).length));
    taken.push(take(dayPay(), 0).length);
    expect(taken.filter(Boolean)).toHaveLength(1);
  });

  it.each([-400, -35, 10, 400])('by %i days, a month card that is bought runs for its month', (by) => {
    const { storage } = between(by, ({ Store }) => void Store!.order('monthCard', 118));
    // After some days nothing speaks for the other time any more.
    for (const day of [1, 2, 3, 4]) startGame({ storage, now: NOW + day * DAY, settings }).seconds(2);
    expect((yuekaLastTime(1) || { d: 0 }).d).toBeGreaterThanOrEqual(25);
    expect((yuekaLastTime(1) || { d: 0 }).d).toBeLessThanOrEqual(29);
  });

  it('a bounty that is accepted lasts its hours', () => {
    between(40, () => {
      openBoard();
      accept();
    });
    openBoard();
    const running = bounties().filter((bounty) => stateOf(bounty) === 'running');
    expect(running.length).toBeGreaterThan(0);
    for (const bounty of running) expect(secondsLeft(bounty)).toBeLessThanOrEqual(3600 * HOURS[bounty.stars]);
  });
});

describe('after a clock was wrong', () => {
  const HOUR = 3600_000;

  /** Starts in a row with one save. */
  function life() {
    const storage = new Map<string, string>();
    return (now: number, act: (game: Game) => void = () => {}) => {
      const save = storage.size === 0 ? { save: { userData: { stage: 600, bestStage: 600 } } } : {};
      const game = startGame({ storage, now, settings, ...save });
      game.seconds(1);
      act(game);
      game.PlayerInfo.saveUserData('userData');
      game.seconds(1);
      game.host.hide();
      return game;
    };
  }
  const stars = (num: number) => (game: Game) =>
    void Object.assign(game.PlayerInfo.userData.pvpData, { guide: 0, dwLv: encodeTagNum('dw', num) });

  it('a season of matches is rewarded for how it has ended', () => {
    const start = life();
    const now = new Date(2027, 0, 15, 12).getTime();
    start(now, stars(5));
    start(now + 20 * DAY);
    start(now + HOUR, stars(66));
    start(now + 18 * DAY, () => expect(ranks.last()?.stars).toBe(66));
  });

  it('the next month has its own season, whatever month the clock had shown', () => {
    const start = life();
    const now = new Date(2027, 1, 27, 12).getTime();
    start(now, stars(66));
    start(now + 35 * DAY);
    start(now + HOUR);
    start(now + 2 * DAY, () => expect([ranks.season(), ranks.last()?.stars]).toEqual(['S15赛季', 66]));
  });

  it.each([
    ['a moment', [4], [2]],
    ['days', [4, 5, 6, 7], [2, 3, 4, 5, 6, 7]],
  ])('a season that the clock had left out for %s ends as any other', (_, wrong, right) => {
    const start = life();
    const at = (month: number, day: number) => new Date(2027, month - 1, day, 12).getTime();
    start(at(1, 25));
    for (const day of wrong) start(at(3, day));
    for (const day of right) start(at(2, day), stars(66));
    start(at(3, 1), () => expect([ranks.season(), ranks.stars(), ranks.last()?.stars]).toEqual(['S15赛季', 1, 66]));
  });

  // Month, day and hour, which is noon where there is none.
  it.each([
    ['the next month, twice', '9.25 10.4 9.26 10.5 9.27 10.2 10.6'],
    ['January as the month ended', '9.25 9.30 1.1 10.1 10.2'],
    ['another year as the next one began', '9.30 20.14 10.1 10.2'],
    ['January when it was claimed', '9.25 10.1.7 1.5 10.1 10.2'],
    ['two later months before it ended', '9.25 11.8 10.17 9.25 10.13'],
    ['how an earlier month ended', '9.25 5.31 6.1 9.26 3.31 4.1 10.2'],
  ])('the reward of a season is paid once, though the clock has shown %s', (_, starts) => {
    const start = life();
    const paid = starts.split(' ').map((text, at) => {
      const [month, day, hour = 12] = text.split('.').map(Number);
      let diamonds = 0;
      start(new Date(2027, month - 1, day, hour).getTime(), (game) => {
        if (at === 0) stars(30)(game);
        const { userData } = game.PlayerInfo;
        const before = decodeNum(userData.diamond);
        takeSeason();
        diamonds = decodeNum(userData.diamond) - before;
      });
      return diamonds;
    });
    expect(paid.filter(Boolean)).toEqual([6666]);
  });

  it('double gold that was bought after a night stays whole when the clock is put back by a minute', () => {
    const start = life();
    const morning = new Date(2027, 0, 15, 8).getTime();
    const buy = (seconds: number) => (game: Game) => {
      const { userData } = game.PlayerInfo;
      userData.doubleMoney = (userData.doubleMoney ?? 0) + seconds;
    };
    start(morning - 10 * HOUR, buy(600));
    start(morning, buy(3 * 3600));
    const hours: number[] = [];
    const look = ({ PlayerInfo }: Game) => void hours.push(Math.round(PlayerInfo.userData.doubleMoney! / 3600));
    for (const back of [60_000, 9.9 * HOUR]) start(morning - back, look);
    expect(hours).toEqual([3, 3]);
  });

  it('a season pays after its month, though two wrong months have paid the one before', () => {
    const start = life();
    const at = (month: number, day: number) => new Date(2027, month - 1, day, 12).getTime();
    start(at(9, 25), stars(30));
    for (const wrong of [at(11, 8), at(10, 17)]) start(wrong, () => void takeSeason());
    start(at(9, 26));
    start(at(10, 13), stars(66));
    start(at(11, 4), () => expect(ranks.last()).toMatchObject({ stars: 66, claimed: false }));
  });

  it('a month card that was bought between two moments of another year runs for its month', () => {
    const start = life();
    const now = new Date(2027, 10, 5, 12).getTime();
    start(now + 400 * DAY);
    start(now, ({ Store }) => void Store!.order('monthCard', 30));
    start(now + 400 * DAY);
    for (const day of [0, 1, 2, 3, 4]) start(now + day * DAY + HOUR);
    expect((yuekaLastTime(0) || { d: 0 }).d).toBeGreaterThanOrEqual(25);
    expect((yuekaLastTime(0) || { d: 0 }).d).toBeLessThanOrEqual(30);
  });

  it('levels of a pass that has ended are given, also where the next one was begun too early', () => {
    const start = life();
    const now = new Date(2027, 0, 15, 12).getTime();
    start(now);
    start(now + 35 * DAY);
    start(now + HOUR, ({ PlayerInfo }) => {
      Object.assign(PlayerInfo.userData.zhanling, { jinJie: 1, lv: encodeNum(20) });
    });
    const { PlayerInfo } = start(now + 36 * DAY);
    const past = PlayerInfo.userData.earlier.zhanling.kept.map(({ it }) => it as { index: number; geted: number[] });
    expect(past.find(({ index }) => index === 1)?.geted).toHaveLength(20);
  });

  it.each([3, 8])('a week that a clock %i days ahead has begun runs from the day on that is right', (by) => {
    const start = life();
    const at = (day: number, hour: number) => new Date(2027, 0, 24 + day, hour).getTime();
    const weeks: unknown[] = [];
    const look = ({ PlayerInfo: { userData } }: Game) => void weeks.push(new Date(userData.lianchong!.end).getDate());
    for (const day of [0, 1]) start(at(day, 12));
    start(at(7 + by, 19));
    start(at(7, 9), look);
    for (const hour of [14, 24, 60]) start(at(7, hour), look);
    // By now it's the next event.
    start(at(14, 12), look);
    expect(weeks).toEqual([7, 7, 7, 7, 14]);
  });

  it.each([2, 3, 4])('each day is new, though the first start of one was %i days ahead', (by) => {
    const start = life();
    const at = (day: number) => new Date(2027, 0, 10 + day, 12).getTime();
    const left: number[] = [];
    const use = ({ PlayerInfo: { userData } }: Game) => void left.push(userData.todyUfo--);
    for (const day of [0, 1, 2]) start(at(day));
    start(at(3 + by), use);
    for (const day of [3, 4, 5, 6, 7, 8]) start(at(day), use);
    expect(left).toEqual([60, 59, 60, 60, 60, 60, 60]);
  });
});
