import { afterEach, expect, it, test } from 'vitest';
import { battleEnv } from '../../src/battle/battleEnv.ts';
import { ufoGain } from '../../src/battlePage/ufo/ufoRules.ts';
import { useRandom } from '../../src/core/chance.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import type { UserData } from '../../src/core/records.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import type { HostName } from '../../src/host/bridge.ts';
import { type Channel, channelOf, channel as currentChannel } from '../../src/host/channel.ts';
import { salaryOf } from '../../src/rewards/rank/salaryRules.ts';
import { changeSettings } from '../../src/settings.ts';
import { startGame } from '../startGame.ts';

afterEach(() => changeSettings({}));

test.each<[HostName | 'page', ios: boolean, page: object, Partial<Channel>]>([
  ['page', false, {}, { toughMonsters: false, sells: true, prices: {}, ads: 'none' }],
  ['page', false, { channel_id: 4771 }, { toughMonsters: true, hardForNewPlayers: true, halfGold: false }],
  [
    'page',
    false,
    { channel_id: '1362', gamexiao7: true },
    { toughMonsters: true, hardForNewPlayers: true, vipTable: 'early' },
  ],
  ['wx', false, { wxPay: {} }, { prices: { 138: 128, 348: 328 }, smallPack: true }],
  ['wx', false, { xiaomi: {} }, { prices: { 348: 348 } }],
  ['bilibili', true, {}, { prices: { 138: 128, 348: 328 }, sells: false }],
  ['swan', false, { swan: {} }, { sells: false }],
  ['swan', false, { swan: { requestPolymerPayment() {} } }, { sells: true }],
  ['qq', true, {}, { ads: 'banner' }],
  ['qq', false, {}, { ads: 'none', earlyStore: true }],
  ['qq', true, { QuickSDK: {} }, { ads: 'none', loginFlag: 'QuickSDKLogined' }],
  ['tt', false, { wx: {} }, { ads: 'none', prices: { 138: 128, 348: 328 } }],
  ['swan', false, { swan: {} }, { offersShortcut: true }],
  ['swan', true, { swan: {} }, { offersShortcut: false }],
  ['quick', false, { oppo_payGame: true }, { offersShortcut: true, freeHelp: true }],
  ['quick', false, {}, { offersShortcut: false, freeHelp: true }],
  ['tt', false, { tt_ADGame: true }, { ads: 'all', id: 'toutiao_AD' }],
  ['tt', false, { tt_ADGame: true, xiaomi: {} }, { ads: 'none', id: undefined }],
  ['wx', true, { tt_ADGame: true }, { ads: 'none' }],
  ['wx', false, { jfsdk: {} }, { shareBy: undefined, shareTime: 2500 }],
])('finds the rules of a channel by host, global variables and number: %s, ios %s, %o', (name, ios, page, rules) => {
  const system = { ios, topInset: () => 0, bottomInset: () => 0 };
  expect(channelOf({ name, system }, page)).toMatchObject(rules);
});

const NAMED = ['游戏昵称：守护者', '我的ID:7', '所在区:桃园', true];

test.each([
  ['0', NAMED, '视频库存暂时不足\n请稍后再试'],
  ['qqShenhe', ['游戏昵称：玩家7', ...NAMED.slice(1, 3), false], '视频库存暂时不足\n请稍后再试'],
  ['4399', [NAMED[0], NAMED[2], '', ...NAMED.slice(3)], '今日视频次数已用完\n请明日继续'],
])('texts in windows on channel %s', (channel, settings, noVideo) => {
  const [userName, areaName] = ['守护者', '桃园'].map(encodeURIComponent);
  const { game, Main, seconds } = startGame({
    save: { userData: { id: 7, userName, areaName } },
    settings: { channel, test: false },
  });
  seconds(2);
  const textIn = (window: Node, name: string) => (window.find(name) as Label).text;
  Main.open('setNode');
  seconds(1);
  const set = game.setNode!;
  expect([...['name', 'id', 'area'].map((name) => textIn(set, name)), set.find('edit')!.active]).toEqual(settings);
  Main.open('adFailTipNode');
  expect(textIn(game.adFailTipNode!, 'text')).toBe(noVideo);
});

it('offers help without a video on channels that allow it', () => {
  const { game, Main, PlayerInfo, seconds, tap } = startGame();
  seconds(2);
  PlayerInfo.userData.maxComposeNum = 80;
  const cannons = () => PlayerInfo.boxData.haveBoxType1.length;
  const before = cannons();
  for (const freeHelp of [false, true]) {
    Object.assign(currentChannel, { freeHelp });
    Main.open('getHelpfullGift');
    seconds(1);
    const button = game.getHelpfullGift!.find('normalGetBtnNode')!;
    expect(button.active).toBe(freeHelp);
    if (freeHelp) tap(button);
    else game.getHelpfullGift!.close();
    seconds(1);
  }
  expect(cannons()).toBe(before + 12);
});

const DAY = 24 * 3_600_000;
const NOW = new Date(2026, 5, 10, 12).getTime();

/** Starts the pay edition with a player at stage 100 whose account is ten days old. */
function begin(channel: string, userData: Partial<UserData> = {}) {
  const user = { stage: 99, bestStage: 99, regDate: NOW - 10 * DAY, ...userData };
  const world = startGame({ now: NOW, save: { userData: user }, settings: { payGame: true, cantPay: false, channel } });
  world.seconds(2);
  return world;
}

const USUAL = { gold: 19653, ufo: 50, salary: 20, tough: false, hard: false, tenDraws: 5, cannons: 0 };

test.each([
  ['0', USUAL],
  ['xjygame', { ...USUAL, gold: 9826.5, ufo: 25, salary: 12, tough: true, hard: true }],
  ['gamexiao7', { ...USUAL, tough: true, tenDraws: 10, cannons: 2 }],
  ['4010', { ...USUAL, hard: true }],
])('rewards and difficulty on channel %s', (channel, expected) => {
  const { Global, PlayerInfo, Store } = begin(channel, { vip: { lv: 5, exp: encodeNum(0), giftGeted: [] } });
  useRandom(() => 0.5);
  const strongCannons = () => PlayerInfo.boxData.haveBoxType2.filter(({ lv }) => lv === 12).length;
  const { value, unit } = Global.getStoreMoneyBaseNum();
  const before = strongCannons();
  Store!.order('diamonds', 6);
  expect({
    gold: value * 1000 ** unit,
    ufo: ufoGain().num,
    salary: salaryOf(100)[1].num,
    tough: battleEnv.hardChannel,
    hard: battleEnv.hardMode,
    tenDraws: Global.tenPaoMaxTimes,
    cannons: strongCannons() - before,
  }).toEqual(expected);
});

it('only new accounts that have paid little play in hard mode', () => {
  const hard = (userData: Partial<UserData>) => {
    begin('xjygame', userData);
    return battleEnv.hardMode;
  };
  const paid = (yuan: number) => ({ vip: { lv: 0, exp: encodeNum(0), giftGeted: [], payNum: encodeNum(yuan) } });
  expect([hard({ firstGame: true, regDate: undefined }), hard({ regDate: undefined })]).toEqual([true, false]);
  expect([-29, -31, 400].map((day) => hard({ regDate: NOW + day * DAY }))).toEqual([true, false, false]);
  expect([hard(paid(999)), hard(paid(1000))]).toEqual([true, false]);
});

it('the first payment of each day brings cannons', () => {
  const { PlayerInfo, Store, seconds } = begin('gamexiao7');
  const { haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
  const strongCannons = [NOW, NOW + 5000, NOW + DAY].map((moment) => {
    useNow(() => moment);
    seconds(2);
    Store!.order('diamonds', 6);
    return [...haveBoxType1, ...haveBoxType2].filter(({ lv }) => lv === 12).length;
  });
  expect(strongCannons).toEqual([2, 2, 4]);
});

it.each([
  ['gamexiao7', [50, 75, 225, 2025]],
  ['wxPay', [50, 75, 225, 2025]],
  ['0', []],
])(
  'on channel %s the player is told their place at stages %j, unless the stage unlocks something',
  (channel, stages) => {
    const { Main, PlayerInfo, tips } = begin(channel);
    for (const stage of [25, 50, 60, 75, 200, 225, 2025]) {
      PlayerInfo.userData.bestStage = stage - 1;
      Main.checkUnlock();
    }
    const places = tips.map((text) =>
      text
        .match(/^通过第(\d+)关，排名(\d+)，超过了([\d.]+)%的玩家$/)
        ?.slice(1)
        .map(Number),
    );
    expect(places.map((place) => place?.[0])).toEqual(stages);
    if (stages.length > 0) expect([places[0]![2] > 90, places.at(-1)]).toEqual([true, [2025, 1, 99.9]]);
  },
);
