import { expect, it, vi } from 'vitest';
import { type Bridge, findBridge, type HostName } from '../../src/host/bridge.ts';
import { bridgeSharing } from '../../src/host/sharing.ts';
import { bridgeStorage } from '../../src/host/storage.ts';
import { bridgeSystem } from '../../src/host/system.ts';

const getSystemInfoSync = () => ({ windowWidth: 360, windowHeight: 800 });

it('knows a host by its bridge, and takes nothing else for one', () => {
  const bridge: Bridge = { getSystemInfoSync };
  // An element with the id "tt" stands under that name in every web page.
  expect(findBridge({ tt: { tagName: 'DIV' }, wx: { config() {} } })).toBeUndefined();
  expect(findBridge({ wx: bridge })?.name).toBe('wx');
  expect(findBridge({ wx: bridge, qq: bridge })?.name).toBe('qq');
  expect(findBridge({ wx: bridge, qg: bridge })?.name).toBe('quick');
});

it('stores texts the way each host wants them', () => {
  const setStorageSync = vi.fn();
  const getStorageSync = (key: string | { key: string }) => `text of ${typeof key === 'string' ? key : key.key}`;
  const bridge: Bridge = { getSystemInfoSync, getStorageSync, setStorageSync };
  bridgeStorage('quick', bridge).set('userData', 'a');
  bridgeStorage('wx', bridge).set('userData', 'b');
  expect(setStorageSync.mock.calls).toEqual([[{ key: 'userData', value: 'a' }], ['userData', 'b']]);
  for (const name of ['quick', 'wx'] as const) {
    expect(bridgeStorage(name, bridge).get('userData')).toBe('text of userData');
  }
});

it.each<[string, HostName, number, Partial<Bridge> & { top?: number; platform?: string }, inset: number]>([
  ['a notch that the host tells of', 'wx', 800, { top: 40 }, 80],
  ['no notch on a short screen', 'wx', 640, { top: 20 }, 0],
  ['an iPhone with a notch', 'wx', 779, { top: 44, platform: 'ios' }, 50],
  ['a menu button', 'tt', 800, { getMenuButtonLayout: () => ({ top: 30 }) }, 60],
  ['a menu button on a rather high screen', 'tt', 700, { getMenuButtonLayout: () => ({ top: 35 }) }, 40],
  ['the buttons of a quick game', 'quick', 740, {}, 58],
])('keeps the top free for %s', (_what, name, height, { top, platform, ...calls }, inset) => {
  const safeArea = top === undefined ? undefined : { top, left: 0, right: 360, bottom: height };
  const bridge: Bridge = {
    getSystemInfoSync: () => ({ windowWidth: 360, windowHeight: height, platform, safeArea }),
    ...calls,
  };
  expect(bridgeSystem(name, bridge).topInset(1600)).toBeCloseTo(inset);
});

it.each<[HostName, (message: { success?(): void; fail?(): void }) => void, string]>([
  ['qq', (message) => message.success?.(), 'sent'],
  ['swan', (message) => message.fail?.(), 'failed'],
  ['wx', () => {}, 'untold'],
])('says of a share through %s what the host tells', (name, shareAppMessage, result) => {
  const done = vi.fn();
  bridgeSharing(name, { getSystemInfoSync, shareAppMessage }).share(
    { title: '', picture: '', query: 'inviter=7' },
    done,
  );
  expect(done.mock.calls).toEqual([[result]]);
});
