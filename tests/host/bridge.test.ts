import { expect, it, vi } from 'vitest';
import { type Bridge, findBridge, type HostName, offerShortcut } from '../../src/host/bridge.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import { bridgeSharing } from '../../src/host/sharing.ts';
import { bridgeStorage } from '../../src/host/storage.ts';
import { bridgeSystem } from '../../src/host/system.ts';
import { changeSettings } from '../../src/settings.ts';

const getSystemInfoSync = () => ({ windowWidth: 360, windowHeight: 800 });

it('recognises a host by its bridge, and ignores other objects with the same name', () => {
  const bridge: Bridge = { getSystemInfoSync };
  // In every web page, an element with the id "tt" is also a global variable.
  expect(findBridge({ tt: { tagName: 'DIV' }, wx: { config() {} } })).toBeUndefined();
  expect(findBridge({ wx: bridge })?.name).toBe('wx');
  expect(findBridge({ wx: bridge, qq: bridge })?.name).toBe('qq');
  expect(findBridge({ wx: bridge, qg: bridge })?.name).toBe('quick');
});

it('offers to add the game to the desktop, unless the player has already done it', () => {
  const showAddToDesktopGuide = vi.fn();
  const installShortcut = vi.fn();
  offerShortcut({ getSystemInfoSync, showAddToDesktopGuide });
  for (const isInstalled of [true, false]) {
    offerShortcut({ getSystemInfoSync, installShortcut, hasShortcutInstalled: ({ success }) => success(isInstalled) });
  }
  expect(showAddToDesktopGuide.mock.calls).toEqual([[{ type: 'bar', content: '一键添加到我的桌面' }]]);
  expect(installShortcut).toHaveBeenCalledTimes(1);
});

it('stores texts in the format of each host', () => {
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
  ['a notch that the host reports', 'wx', 800, { top: 40 }, 80],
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
  ['wx', () => {}, 'unknown'],
])('reports the result of a share through %s as the host does', (name, shareAppMessage, result) => {
  const done = vi.fn();
  bridgeSharing(name, { getSystemInfoSync, shareAppMessage }).share(
    { title: '', picture: '', query: 'inviter=7' },
    done,
  );
  expect(done.mock.calls).toEqual([[result]]);
});

const INVITATION = { title: '来守城', imageUrl: 'share.png', query: 'inviter=7&visit=1' };
const PROMOTER = { shareUserId: 5, mId: 'm', bindFlag: 1, wxId: 'w' };
const PROMOTED = 'inviter=7&visit=1&shareUserId=5&mId=m&goodsId=0';

it.each<[HostName, page: object, sent: object[], reports?: object[]]>([
  ['qq', { globalData: PROMOTER }, [INVITATION]],
  ['wx', {}, [{ ...INVITATION, query: 'inviter=7&wxgamebranchid=$1&visit=1' }]],
  ['tt', {}, [INVITATION]],
  ['tt', { globalData: PROMOTER }, [{ ...INVITATION, query: PROMOTED }], [{ queryStr: PROMOTED, ...PROMOTER }]],
  [
    'bilibili',
    {},
    [{ ...INVITATION, title: '嘟嘟守殿', subtitle: '来守城', imageUrl: 'https://dudu.example/share.png?' }],
  ],
  ['bilibili', { status: 404 }, []],
])('sends an invitation through %s in the format of that host, with %j', (name, page, sent, reports = []) => {
  const { status: statusCode = 200 } = page as { status?: number };
  const errorReport = vi.fn();
  useServices({ ...defaultServices, errorReport });
  changeSettings({ wxBranch: '$1' });
  for (const [key, value] of Object.entries({ location: { href: 'https://dudu.example/?a' }, ...page }))
    vi.stubGlobal(key, value);
  const shareAppMessage = vi.fn();
  const downloadFile: Bridge['downloadFile'] = ({ url, success }) => success({ statusCode, tempFilePath: `${url}?` });
  const { title, imageUrl: picture, query } = INVITATION;
  bridgeSharing(name, { getSystemInfoSync, shareAppMessage, downloadFile }).share({ title, picture, query }, vi.fn());
  expect(shareAppMessage.mock.calls).toMatchObject(sent.map((message) => [message]));
  expect(errorReport.mock.calls).toEqual(reports.map((data) => ['tuiWaShare', data]));
  vi.unstubAllGlobals();
  useServices();
  changeSettings({});
});
