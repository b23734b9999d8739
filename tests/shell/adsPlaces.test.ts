import { afterEach, expect, it, vi } from 'vitest';
import type { WindowName } from '../../src/contracts/windows.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { PAGE } from '../../src/data/pages.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { Node } from '../../src/engine/node.ts';
import { ADChannelConfig, type Closed, defaultKit, type Kit, kit, PublicConstant, useKit } from '../../src/host/kit.ts';
import type { Button } from '../../src/ui/button.ts';
import { Popup } from '../../src/ui/popup.ts';
import { WINDOWS } from '../../src/windows.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  useKit();
  vi.restoreAllMocks();
  onFailure((error) => {
    throw error;
  });
});

/** Describes an argument: nodes by their names, and callbacks only as such. */
const describeArgument = (value: unknown): unknown => {
  if (value instanceof Node) return value.name;
  return typeof value === 'function' || typeof value === 'object' ? 'callback' : value;
};

/** Installs a kit that records each call with its arguments, without the empty ones at the end. */
function record(other: Partial<Kit> = {}): string[] {
  const calls: string[] = [];
  const recorded: Kit = { ...defaultKit, ...other };
  for (const name of Object.keys(recorded) as (keyof Kit)[]) {
    const own = recorded[name] as (...args: unknown[]) => never;
    recorded[name] = (...args: unknown[]) => {
      calls.push([name, ...args.map((value) => value && describeArgument(value))].join().replace(/,+$/, ''));
      return own(...args);
    };
  }
  useKit(recorded);
  return calls;
}

const begin = () => startGame({ save: { userData: { bestStage: 300 } } });

const INTERSTITIAL = 'showNativeInsert,0,,,,,,,,,,4';
const ICON = 'showPopupIcon,btn_popup';
const BANNER = 'adNode,adChakan,adWuchu';

it('ads are requested for the scene, its pages and other uses of the battle page', () => {
  let earned = () => {};
  const calls = record({ initNativePopup: (_reward, it) => (earned = it) });
  const { bottom, game, host, seconds } = begin();
  const turn = (page: keyof typeof PAGE) => () => bottom.btnEvent(undefined, PAGE[page]);
  seconds(1.5);
  expect(calls.splice(0)).toEqual([
    'initNativePopup,金币x200,callback,callback',
    'hideRfBanner',
    'isApkOppo',
    ICON,
    'showNativeIcon,0,0,maskNode,page,100',
    INTERSTITIAL,
  ]);
  seconds(4);
  expect(calls.splice(0)).toEqual(['isPopupStarted', ICON]);
  const steps: [() => void, string[]][] = [
    [turn('research'), ['hideAdMask', 'hideRfBanner', ICON]],
    [turn('trials'), ['hideAdMask', ICON, 'hideRfBanner']],
    [turn('battle'), ['hideRfBanner', 'showAdMask', ICON, INTERSTITIAL]],
    [() => game.editMap(), ['showNativeInsert,0']],
  ];
  for (const [step, asked] of steps) {
    step();
    seconds(1);
    expect(calls.splice(0)).toEqual(asked);
  }
  earned();
  expect(host.toasts).toEqual(['获得200金币']);
});

it.each<[WindowName, onOpen: string[], onClose: string[]]>([
  ['zhanling', [ICON, 'hideRfBanner'], []],
  ['getItemNode', [ICON, 'hideAdMask'], ['showAdMask', INTERSTITIAL]],
  ['zhandou', ['hideRfBanner', 'showNativeIcon,0,0,maskNode,zhandou'], ['hideAdMask']],
  [
    'activity',
    ['hideAdMask', `showNativeBanner,0,0,${BANNER},activity,false,,callback`, 'showNativeInsert,0,,callback'],
    ['clearBanner', 'hideRfBanner', 'showAdMask', INTERSTITIAL],
  ],
  [
    'claimedPassRewards',
    [
      'clearBanner',
      'showRfBanner',
      `showNativeBanner,0,1,${BANNER},claimedPassRewards,false,,callback`,
      'showNativeInsert,0,,callback,,,,,,,,1,close',
    ],
    ['hideRfBanner', 'clearBanner'],
  ],
  [
    'zhanbuOdds',
    [
      'clearBanner',
      `showNativeBanner,0,0,${BANNER},zhanbuOdds,false,true,callback`,
      'showNativeInsert,0,,,,,,,,,,,close',
    ],
    ['hideRfBanner', 'clearBanner'],
  ],
])('ads are requested when %s opens and closes', (name, onOpen, onClose) => {
  const { Main, game, seconds } = begin();
  vi.spyOn(WINDOWS[name as 'zhanling'], 'make').mockImplementation(() => new Popup({ width: 400, height: 300 }));
  seconds(1.5);
  const calls = record();
  Main.open(name as 'zhanling');
  seconds(1);
  expect(calls.splice(0)).toEqual(onOpen);
  game[name]!.close();
  seconds(1);
  expect(calls).toEqual(onClose);
});

const shown = (closed: Closed) => closed(true);
const twice = (closed: Closed) => [closed(true), closed(true)];
const broken = () => {
  throw new Error('kit');
};

it.each<[string, Partial<Kit>, gold: number]>([
  ['none', {}, 0],
  ['one', { showNineBox: shown }, 1],
  ['two that answer twice', { showCrazyBox: twice, showNineBox: twice }, 1],
  [
    'one after an unavailable video',
    { isAutoADVideo: () => true, showVideo: (_, it) => it.none(), showNineBox: shown },
    1,
  ],
  ['a broken one', { showCrazyBox: broken, showNativeBanner: broken }, 0],
])("the button continues after the kit's screens, which pay some gold: %s", (_what, other, gold) => {
  onFailure(() => {});
  const { Main, PlayerInfo, game, host, seconds, tap } = begin();
  seconds(1.5);
  record(other);
  const before = PlayerInfo.userData.money;
  Main.open('tiaozhanResult');
  seconds(1);
  tap(game.tiaozhanResult!.find('okBtn')!);
  seconds(1);
  expect(game.tiaozhanResult).toBeUndefined();
  expect(PlayerInfo.userData.money).toEqual(NumMath.add(before, 100 * gold));
  expect(host.toasts).toEqual(Array(gold).fill('获得100金币'));
});

it('the player can continue after a cancelled video, and if a screen of the kit never opens', () => {
  const { Main, game, seconds, tap } = begin();
  seconds(1.5);
  let hasVideo = true;
  const isAutoADVideo = () => hasVideo;
  record({ isAutoADVideo, showVideo: (_, { cancel }) => cancel(), showCrazyBox() {} });
  Main.open('tiaozhanResult');
  seconds(1);
  const button = game.tiaozhanResult!.find('okBtn') as Button;
  const open = [true, false].map((video) => {
    hasVideo = video;
    tap(button);
    seconds(3);
    return game.tiaozhanResult !== undefined;
  });
  expect(open).toEqual([true, true]);
  tap(button);
  seconds(1);
  expect(game.tiaozhanResult).toBeUndefined();
});

it('dismissing the banner claims the plain boss gift', () => {
  const { Main, game, seconds } = begin();
  seconds(1.5);
  let closeBanner = (_code: number) => {};
  const boxes: Closed[] = [];
  record({ showNativeBanner: (...args) => (closeBanner = args[8]!), showCrazyBox: (closed) => boxes.push(closed) });
  Main.open('getBossGift');
  seconds(2);
  closeBanner(0);
  closeBanner(-1);
  closeBanner(-1);
  seconds(5);
  expect(game.getBossGift).toBeDefined();
  boxes[0](true);
  seconds(5);
  expect(game.getBossGift).toBeUndefined();
  closeBanner(-1);
  expect(boxes).toHaveLength(1);
});

it.each<[video: string, banner: string | undefined, button: string, name: WindowName, ...args: unknown[]]>([
  ['fastAdd', undefined, 'watch', 'addTimeReduceNode'],
  ['bossGift', 'bossGift', 'adBtn', 'getBossGift'],
  ['helpfullGift', undefined, 'adBtn', 'getHelpfullGift'],
  ['morePao1', 'morePao1', 'adBtnNode', 'getItemNode', 'pao', [105]],
  ['moreStone2', 'moreStone2', 'adBtnNode', 'getItemNode', 'stone', Array(10).fill(0)],
])('the purposes of the video %s and its banner are set in advance', (video, banner, button, name, ...args) => {
  const world = begin();
  world.seconds(1.5);
  const { AD, Main, game, seconds } = world;
  Object.assign(AD, { rewardSence: 'offLine', bannerSence: 'share' });
  const asked: unknown[] = [];
  vi.spyOn(AD, 'showBanner').mockImplementation(() => asked.push(AD.bannerSence));
  record({ showVideo: () => asked.push(AD.rewardSence) });
  Main.open(name as 'zhanling', ...(args as []));
  seconds(1);
  (game[name]!.find(button) as Button).tapped();
  expect(asked).toEqual([banner, video]);
});

it.each(['doubleDamage', 'doubleSpeed'] as const)('the kit is asked for a video before the tutorial %s', (lesson) => {
  PublicConstant.isNeedVideo = false;
  const { Guide, seconds } = begin();
  seconds(1.5);
  Guide!.teach(lesson);
  seconds(0.5);
  expect(PublicConstant).toEqual({ OPEN_GAME_PAUSE: true, OPEN_NATIVE: true, isNeedVideo: true });
});

it.each<[string, Partial<typeof ADChannelConfig>, menu: boolean, more: boolean]>([
  ['the web', {}, true, true],
  ['an app', { sdkType: ADChannelConfig.SDK_TYPE.android }, true, false],
  ['a special build', { isSpecialBag: 1 }, false, true],
])('the menu has what the kit allows on %s', (_where, config, menu, more) => {
  const usual = { ...ADChannelConfig };
  Object.assign(ADChannelConfig, config);
  vi.spyOn(kit, 'isMutualPush').mockReturnValue(true);
  const { stage } = startGame({ scene: 'start' });
  Object.assign(ADChannelConfig, usual);
  expect([stage.root.find('menu')!.active, stage.root.find('more')!.active]).toEqual([menu, more]);
});
