import { afterEach, describe, expect, it, vi } from 'vitest';
import { decodeNum, encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { after } from '../../src/engine/clock.ts';
import { Label } from '../../src/engine/label.ts';
import { defaultServices, type RankPlace, type Services, useServices } from '../../src/host/services.ts';
import type { RankRow } from '../../src/rewards/rank/rankRow.ts';
import { aroundMe, bestInMatches, bestOfArea, placeOf } from '../../src/rewards/rank/ranks.ts';
import { salaryOf } from '../../src/rewards/rank/salaryRules.ts';
import type { Button } from '../../src/ui/button.ts';
import type { SegmentedControl } from '../../src/ui/segmentedControl.ts';
import { COLOUR } from '../../src/ui/style.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { playTutorial } from '../playTutorial.ts';
import { type StartOptions, startGame } from '../startGame.ts';

afterEach(() => useServices());

const HOUR = 3_600_000;
const NOW = new Date(2026, 5, 10, 12).getTime();

/** Starts the game on the ranking page, with a player who has reached this stage. */
function begin(stage: number, user: Partial<UserData> = {}, options: StartOptions = {}) {
  const save = { userData: { stage: stage - 1, bestStage: stage - 1, ...user } };
  const world = startGame({ save, now: NOW, ...options });
  world.seconds(2);
  world.bottom.btnEvent(undefined, 0);
  world.seconds(1);
  const node = (name: string) => world.Main.node.find(name)!;
  const tapAt = (name: string) => {
    world.tap(node(name));
    world.seconds(0.6);
  };
  const { userData } = world.PlayerInfo;
  const hoursLeft = () => Math.round((userData.rankMoneyTime! - NOW) / HOUR + 8);
  const owned = () => [userData.diamond, userData.gem, userData.rkmn].map(decodeNum);
  return Object.assign(world, { node, tapAt, userData, hoursLeft, owned });
}

describe('the place', () => {
  it.each([
    [1749, 1],
    [1748, 2],
    [506, 50],
    [505, 51],
    [48, 474],
    [46, 482],
    [45, 488],
  ])('of a player at stage %i is %i', (stage, place) => expect(placeOf(stage)).toBe(place));

  it('never gets worse with a higher stage', () => {
    const places = Array.from({ length: 1800 }, (_, stage) => placeOf(stage + 1));
    expect(places).toEqual(places.toSorted((a, b) => b - a));
  });

  it.each([46, 129, 500, 600, 3000])('belongs to the player alone at stage %i, in every list', (stage) => {
    begin(stage);
    const place = placeOf(stage);
    for (const list of [bestOfArea(), aroundMe()]) {
      expect(list.map(({ rank }) => rank - list[0].rank)).toEqual([...list.keys()]);
      expect(new Set(list.map(({ id }) => id)).size).toBe(list.length);
      expect(list.map(({ score }) => score)).toEqual(list.map(({ score }) => score).toSorted((a, b) => b - a));
      const reaches = place <= list.at(-1)!.rank;
      expect(list.filter(({ own }) => own).map(({ rank }) => rank)).toEqual(reaches ? [place] : []);
    }
    expect(aroundMe().some(({ own }) => own)).toBe(true);
  });
});

describe('a ranking service', () => {
  const ask = (answer: unknown, user: Partial<UserData> = {}, test = false) => {
    const rankUploadRecord = vi.fn<Services['rankUploadRecord']>((_record, done) => done(answer as RankPlace));
    useServices({ ...defaultServices, rankUploadRecord });
    const world = begin(60, user, { settings: { test } });
    return Object.assign(world, { rankUploadRecord });
  };
  const ESTIMATED = placeOf(60);

  it.each<[answer: unknown, place: number, area: number, tips: string[]]>([
    [{ place: 5, players: 20, area: 7, areaName: '守殿一区' }, 5, 7, ['账号已合并到守殿一区', '排名5，超过了75%']],
    [{ place: 300_000, area: 7 }, 300_000, 7, ['账号已合并到8区', '排名300000，超过了0%']],
    [{ place: 2, players: 1, area: 0 }, 2, 0, ['排名2，超过了']],
    [{ place: 0, players: 'x', area: -1, areaName: '<b>' }, ESTIMATED, 0, [`排名${ESTIMATED}，超过了`]],
    ['nonsense', ESTIMATED, 0, [`排名${ESTIMATED}，超过了`]],
  ])('that answers %j places the player at %i', (answer, place, area, texts) => {
    const { Rank, tips, userData } = ask(answer);
    Rank!.updateMyInfo(true);
    expect([tips.length, ...texts.map((text) => tips.some((tip) => tip.includes(text)))]).toEqual([
      texts.length,
      ...texts.map(() => true),
    ]);
    expect(userData.area).toBe(area);
    for (const list of [bestOfArea(), aroundMe()]) {
      const scores = list.map(({ score }) => score);
      expect(scores).toEqual(scores.toSorted((a, b) => b - a));
      expect(list.map(({ rank }) => rank - list[0].rank)).toEqual([...list.keys()]);
      expect(new Set(list.map(({ id }) => id)).size).toBe(list.length);
    }
    expect(aroundMe().find(({ own }) => own)?.rank).toBe(place);
    // Players who are in both lists have the same data in both.
    const best = new Map(bestOfArea().map((row) => [row.rank, row]));
    for (const row of aroundMe()) expect(best.get(row.rank) ?? row).toEqual(row);
  });

  it('is ignored after three seconds without an answer', () => {
    const { Rank, rankUploadRecord, seconds, tips } = ask(undefined);
    rankUploadRecord.mockImplementation((_record, done) => after(4, () => done({ place: 1 })));
    Rank!.updateMyInfo(true);
    seconds(2.9);
    expect(tips).toEqual([]);
    seconds(3);
    expect(tips).toEqual([expect.stringContaining(`排名${ESTIMATED}，`)]);
  });

  it("receives the player's data at most once in five minutes, and never that of test accounts", () => {
    const { rankUploadRecord, bottom, seconds, PlayerInfo, Rank, userData } = ask({ place: 5 });
    bottom.btnEvent(undefined, 2);
    seconds(1);
    bottom.btnEvent(undefined, 0);
    seconds(1);
    expect(rankUploadRecord).toHaveBeenCalledTimes(1);

    const d = { i: 1, l: encodeNum(9), star: encodeNum(3), dz: 2 };
    PlayerInfo.boxData.mapBox = [
      { type: 2, x: 1, y: 0, lv: 13, d },
      { type: 3, x: 2, y: 0, lv: 1, d: { t: 2 } },
    ];
    PlayerInfo.username = '守殿';
    userData.bestStage = 45;
    Rank!.updateMyInfo(false);
    const [{ data, ...record }] = rankUploadRecord.mock.lastCall!;
    expect(record).toEqual({ channelId: '0', area: 0, score: 45, ios: 0, dw: 1, adGame: 1, name: '守殿' });
    const { box, research, ...build } = JSON.parse(data);
    expect(box).toEqual([
      { type: 2, x: 1, y: 0, lv: 13, star: 3, dz: 2 },
      { type: 3, x: 2, y: 0, lv: 1, star: { t: 2 } },
    ]);
    expect([research.research1[6], research.research3]).toEqual([{ id: 107, lv: 0, skill: '1' }, undefined]);
    expect(build).toMatchObject({ score: 45, vipBuff: 1, stone: [] });
    expect(ask({ place: 5 }, {}, true).rankUploadRecord).not.toHaveBeenCalled();
  });

  it('receives the data at every visit of the page if the channel has a leaderboard, from the first stage on', () => {
    const rankUploadRecord = vi.fn<Services['rankUploadRecord']>((_record, done) => done({ place: 5 }));
    useServices({ ...defaultServices, rankUploadRecord });
    const { bottom, seconds } = begin(20, {}, { settings: { test: false, channel: '4399' } });
    for (const page of [2, 0] as const) {
      bottom.btnEvent(undefined, page);
      seconds(1);
    }
    expect(rankUploadRecord.mock.calls.map(([{ score }]) => score)).toEqual([19, 19]);
  });
});

describe('the page', () => {
  it('replaces its list by the friends that the host draws, and hides them while a window is open', () => {
    const postMessage = vi.fn();
    useServices({ ...defaultServices, postMessage });
    const { node, tapAt, game, bottom, seconds } = begin(129, { rankMoneyTime: NOW });
    const list = node('listNode').children[0];
    const sent = () => postMessage.mock.calls.splice(0).map(([command]) => command);
    expect(postMessage.mock.lastCall).toEqual([1, 0, list.height, list.toWorld().y - list.height / 2]);
    sent();
    tapAt('tab2');
    expect([sent(), list.active]).toEqual([[7], false]);
    tapAt('getMoneyBtn');
    expect(sent()).toEqual([6]);
    game.getRankMoney!.close();
    seconds(1);
    expect(sent()).toEqual([7]);
    bottom.btnEvent(undefined, 2);
    seconds(1);
    expect(sent()).toEqual([6]);
  });

  it("shows neither the player's own place nor a salary before stage 46", () => {
    const { node, tap, seconds, userData, PlayerInfo } = begin(45);
    const tabs = node('areaTabs') as Tabs;
    tap(tabs.children[1]);
    seconds(0.3);
    expect([tabs.chosen, node('getMoneyBtn').live]).toEqual([0, false]);
    userData.bestStage++;
    PlayerInfo.saveUserData('userData');
    seconds(0.1);
    expect(node('getMoneyBtn').live).toBe(true);
  });

  it.each([
    ['0', true, 8],
    ['gamexiao7', true, 7],
    ['0', false, 11],
  ])('on channel %s (pay edition: %s) names are bright from VIP level %i on', (channel, payGame, from) => {
    const vip = { lv: 10, exp: encodeNum(0), giftGeted: [] };
    const { node } = begin(1600, { vip }, { settings: { payGame, channel } });
    const rows = node('listNode').find('content')!.children as RankRow[];
    const looks = rows.map((row) => {
      const name = row.children.find((child) => child instanceof Label) as Label;
      return [name.text, name.colour === COLOUR.gold, row.find('colours')!.active];
    });
    const players = bestOfArea().slice(0, rows.length);
    expect(rows.length).toBeGreaterThan(8);
    expect(looks).toEqual(players.map(({ name, vip }) => [name, vip >= from, payGame && vip === 10]));
  });
});

describe('the salary', () => {
  it('can be claimed once after eight hours, and then starts again', () => {
    const { node, tapAt, tap, seconds, userData, hoursLeft, owned, game } = begin(129, { rankMoneyTime: 0 });
    const button = node('getMoneyBtn') as Button;
    const look = () => [button.text, button.find('redPoint')?.active];
    expect(look()).toEqual(['赚俸禄', true]);
    tapAt('getMoneyBtn');
    tapAt('startCountBtn');
    expect([hoursLeft(), ...look()]).toEqual([8, '等待中', false]);
    userData.rankMoneyTime! -= 8 * HOUR;
    seconds(0.1);
    expect(look()).toEqual(['领俸禄', true]);
    seconds(0.5);
    const getBtn = node('getBtn');
    tap(getBtn);
    tap(getBtn);
    seconds(1);
    expect(owned()).toEqual([20, 1000, 1]);
    expect([hoursLeft(), game.getRankMoney?.live]).toEqual([8, true]);
  });

  it('is claimed by a double tap, which does not buy what appears in the place of the button', () => {
    const user = { rankMoneyTime: 1, diamond: encodeNum(250) };
    const { node, tapAt, tap, seconds, hoursLeft, owned } = begin(129, user, { settings: { payGame: true } });
    tapAt('getMoneyBtn');
    const [getBtn, halfBtn] = [node('getBtn'), node('halfBtn')];
    tap(getBtn);
    seconds(0.15);
    expect(halfBtn.live).toBe(true);
    tap(halfBtn);
    seconds(1);
    expect([hoursLeft(), owned()[0]]).toEqual([8, 270]);
  });

  it('is doubled by a video, even if another finger holds the button for the normal salary', () => {
    const { node, tapAt, seconds, owned, stage, AD } = begin(129, { rankMoneyTime: 1 });
    let watched = (_result: 1) => {};
    AD.showRewardAd = (answer) => {
      watched = answer!;
    };
    tapAt('getMoneyBtn');
    for (const [finger, name] of ['adBtn', 'getBtn'].entries()) {
      const { x, y } = node(name).toWorld();
      stage.touches.start(finger, x, y);
    }
    for (const finger of [0, 1]) {
      stage.touches.end(finger);
      seconds(0.1);
    }
    watched(1);
    expect(owned()).toEqual([40, 2000, 1]);
  });

  it('is doubled from VIP level 5 on', () => {
    const { node, tapAt, owned, userData } = begin(129, { rankMoneyTime: 1 }, { settings: { payGame: true } });
    userData.vip.lv = 5;
    tapAt('getMoneyBtn');
    expect(node('getBtn').active).toBe(false);
    tapAt('vipBtn');
    expect(owned()).toEqual([40, 2000, 1]);
  });

  it('is started in its tutorial, and the popup closes by itself', () => {
    const { node, tapAt, hoursLeft, seconds, Guide, game } = begin(46, { rankMoneyTime: 0 });
    Guide!.teach('rank');
    for (const name of ['pages', 'pages', 'getMoneyBtn', 'startCountBtn']) {
      seconds(3);
      tapAt(name);
    }
    expect([hoursLeft(), game.getRankMoney, Guide!.lesson]).toEqual([8, undefined, 'rank']);
    expect((node('getMoneyBtn') as Button).text).toBe('等待中');
  });

  it('is left for later if it is still locked when the tutorial explains it', () => {
    const world = begin(45);
    world.Guide!.teach('rank');
    expect(playTutorial(world).slice(2)).toEqual([
      '好像你的网络不是很好',
      '等网络连接好了，记得点右下角的赚俸禄按钮看看哦',
      '点击下方按钮回到战场',
    ]);
  });

  it('can be claimed twelve times a day', () => {
    const { tapAt, owned, game } = begin(129, { rankMoneyTime: 1, rkmn: encodeNum(12) });
    tapAt('getMoneyBtn');
    expect(game.getRankMoney?.live).toBe(true);
    tapAt('getBtn');
    expect([owned(), game.getRankMoney]).toEqual([[0, 0, 12], undefined]);
  });

  it('is ready in half the remaining time for diamonds, if at least three hours are left', () => {
    const user = { rankMoneyTime: NOW, diamond: encodeNum(250) };
    const { node, tapAt, hoursLeft, owned } = begin(129, user, { settings: { payGame: true } });
    tapAt('getMoneyBtn');
    for (const [hours, diamonds] of [
      [4, 150],
      [2, 50],
      [2, 50],
    ]) {
      tapAt('halfBtn');
      expect([hoursLeft(), owned()[0]]).toEqual([hours, diamonds]);
    }
    expect((node('halfBtn') as Button).enabled).toBe(false);
  });

  it.each([
    [1, 2000],
    [8, 1860],
    [50, 1020],
    [51, 1000],
    [5000, 1000],
  ])('of place %i has %i gems', (place, gems) => {
    begin(129);
    expect(salaryOf(place)[2].num).toBe(gems);
  });
});

describe('in matches', () => {
  const play = (stage: number, guide: number, stars = 1) => {
    const pvpData = { guide, month: 5, dwLv: encodeTagNum('dw', stars) } as UserData['pvpData'];
    const world = begin(stage, { pvpData });
    (world.node('types') as SegmentedControl).choose(1);
    world.tapAt('seasonBtn');
    const opened = world.game.giftWindow !== undefined;
    world.game.giftWindow?.close();
    world.seconds(1);
    (world.node('worldTabs') as Tabs).choose(1);
    return [...world.tips, opened];
  };

  it.each([
    [250, 1, 1, ['赛季奖励在第251关开启', '我的排名在第251关解锁', false]],
    [251, 1, 1, ['请先进行一局对战游戏', '请先进行一局对战游戏', false]],
    [251, 0, 109, ['榜单暂未刷新', true]],
    [251, 0, 110, [true]],
  ])('tells what is missing at stage %i (first match to play: %i, stars: %i)', (stage, guide, stars, answers) =>
    expect(play(stage, guide, stars)).toEqual(answers),
  );

  it('more stars lead to a better place', () => {
    play(251, 0, 400);
    const list = bestInMatches();
    expect(list.map(({ rank }) => rank)).toEqual(Array.from({ length: 50 }, (_, at) => at + 1));
    expect(list.map(({ stars }) => stars)).toEqual(list.map(({ stars }) => stars!).toSorted((a, b) => b - a));
    expect(list.find(({ own }) => own)?.rank).toBe(7);
  });
});
