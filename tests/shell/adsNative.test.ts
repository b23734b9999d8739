import { afterEach, expect, it, vi } from 'vitest';
import type { Placement } from '../../src/contracts/windows.ts';
import { ADChannelConfig, CrossInterface, QXNativeAdMgr } from '../../src/host/kit.ts';
import { Popup } from '../../src/ui/popup.ts';
import { WINDOWS } from '../../src/windows.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

const { NATIVE_PLACE_TYPE: PLACE, NATIVE_BANNER_STYLE: STYLE } = QXNativeAdMgr;
const CALLS = ['clearBanner', 'showRfBanner', 'hideRfBanner', 'showNativeBanner', 'showNativeInsert'] as const;

const none = (count: number) => Array(count).fill(undefined);
const node = (name: string) => expect.objectContaining({ name });
const banner = (...start: number[]) => [...start, node('adNode'), node('adChakan'), node('adWuchu')];
const unheard = { success: expect.any(Function), cancel: expect.any(Function), fail: expect.any(Function) };

it.each<[Placement, opened: unknown[][]]>([
  [
    {},
    [
      ['clearBanner'],
      ['showNativeBanner', ...banner(PLACE.BASE, STYLE.ONE), node('pvpWindow'), false],
      ['showNativeInsert', PLACE.BASE, undefined, unheard, ...none(7), 1, node('close')],
    ],
  ],
  [
    { style: 'TWO', place: 'JIESUAN', refreshes: true },
    [
      ['clearBanner'],
      ['showRfBanner'],
      ['showNativeBanner', ...banner(PLACE.JIESUAN, STYLE.TWO), node('pvpWindow'), false, true],
      ['showNativeInsert', PLACE.JIESUAN, ...none(10), node('close')],
    ],
  ],
  [{ style: 'PICBANNER' }, [['clearBanner'], ['showNativeInsert', PLACE.BASE, ...none(10), node('close')]]],
])('asks the kit for what a window names, and clears it away: %o', (native, opened) => {
  const { Main, game, seconds } = startGame({ save: { userData: { firstGame: false } } });
  vi.spyOn(WINDOWS.pvpWindow, 'make').mockImplementation(() => new Popup({ width: 400, height: 300 }));
  Object.assign(WINDOWS.pvpWindow, { waits: undefined, native });
  seconds(1.5);
  const calls: unknown[][] = [];
  for (const name of CALLS) vi.spyOn(CrossInterface, name).mockImplementation((...args) => calls.push([name, ...args]));
  Main.open('pvpWindow');
  seconds(1);
  expect(calls.splice(0)).toEqual(opened);
  game.pvpWindow!.close();
  seconds(1);
  expect(calls).toEqual([['hideRfBanner'], ['clearBanner']]);
});

it.each<[string, Partial<typeof ADChannelConfig>, menu: boolean, more: boolean]>([
  ['the web', {}, true, true],
  ['an app', { sdkType: ADChannelConfig.SDK_TYPE.android }, true, false],
  ['a special build', { isSpecialBag: 1 }, false, true],
])('has the menu that the kit allows on %s', (_where, config, menu, more) => {
  const usual = { ...ADChannelConfig };
  Object.assign(ADChannelConfig, config);
  vi.spyOn(CrossInterface, 'isMutualPush').mockReturnValue(true);
  const { stage } = startGame({ scene: 'start' });
  Object.assign(ADChannelConfig, usual);
  expect([stage.root.find('menu')!.active, stage.root.find('more')!.active]).toEqual([menu, more]);
});
