import { afterEach, describe, expect, it, test, vi } from 'vitest';
import type { UserData } from '../../src/core/records.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import { changeSettings, type Settings } from '../../src/settings.ts';
import { vipDetails } from '../../src/store/vip.ts';
import { startGame } from '../startGame.ts';

const fail = (error: unknown) => {
  throw error;
};

afterEach(() => {
  vi.unstubAllGlobals();
  useServices();
  changeSettings({});
  onFailure(fail);
});

/** Starts the pay edition in a page with these global variables. */
function begin(
  page: object,
  { user = {}, settings = {} }: { user?: Partial<UserData>; settings?: Partial<Settings> } = {},
) {
  for (const [name, value] of Object.entries(page)) vi.stubGlobal(name, value);
  const userData = { stage: 99, bestStage: 99, userName: encodeURIComponent('守护者'), ...user };
  const world = startGame({ save: { userData }, settings: { payGame: true, cantPay: false, ...settings } });
  world.seconds(2);
  return world;
}

describe('an order', () => {
  const lx = (getPaySupportPlatform?: unknown) => ({ channel_id: '4686', lx: { getPaySupportPlatform } });
  const broken = () => {
    throw new Error('broken');
  };

  test.each<[string, page: object, user: Partial<UserData>, message: string | undefined]>([
    ['on a normal page is accepted', {}, {}, undefined],
    ['with a payment method is accepted', lx(() => '["a"]'), {}, undefined],
    [
      'with a payment method that is listed later is accepted',
      lx((answer: (list: string) => void) => answer('["a"]')),
      {},
      undefined,
    ],
    ['without a payment method is refused', lx(() => '[]'), {}, '暂无可用支付方式'],
    ['is refused if the page lists nothing', lx(), {}, '暂无可用支付方式'],
    ['is refused if the list is invalid', lx(() => '{'), {}, '暂无可用支付方式'],
    ['is refused if the page throws an error', lx(broken), {}, '暂无可用支付方式'],
    ['before the login is refused', { QuickSDK: {} }, {}, '用户信息错误，请尝试重新登录！'],
    ['after the login is accepted', { QuickSDK: {}, QuickSDKLogined: true }, {}, undefined],
    ['of a known account is accepted', { QuickSDK: {} }, { uid: 7 }, undefined],
    ['is accepted even if the page can’t count it', { rptPayInfo: broken }, {}, undefined],
  ])('%s', (_, page, user, message) => {
    onFailure(() => {});
    const { PlayerInfo, Store, tips } = begin(page, { user });
    Store!.order('points', 45);
    expect(tips.at(-1)).toBe(message);
    expect(PlayerInfo.userData.parRecord).toHaveLength(message ? 0 : 1);
  });

  it('is accepted as soon as the page lists a payment method', () => {
    const page = lx(() => '[]');
    const { Store, tips } = begin(page);
    Store!.order('points', 45);
    page.lx.getPaySupportPlatform = () => '["a"]';
    Store!.order('points', 45);
    Store!.order('points', 45);
    expect(tips).toEqual(['暂无可用支付方式', '等待订单生成中']);
    changeSettings({ realName: true });
    Store!.order('points', 45);
    expect(tips.at(-1)).toBe('订单生成中，未实名认证先认证哦');
  });

  it('is reported to the page once it is paid', () => {
    const rptPayInfo = vi.fn();
    const { PlayerInfo, Store } = begin({ rptPayInfo });
    Store!.order('points', 45);
    const { id, parRecord } = PlayerInfo.userData;
    const [order] = parRecord;
    const at = Math.floor(order / 1000);
    const sent = [1, order, String(order), '', '', 45, 45, 45, at, 1, '', '', '守护者', id];
    expect(rptPayInfo.mock.calls).toEqual([sent]);
  });
});

test.each([
  ['17', '客服QQ 1', '客服QQ 1'],
  ['17', '', '如有充值长时间不到账，请尝试重启游戏'],
  ['18', '客服QQ 1', '如有充值长时间不到账，请尝试重启游戏'],
])('on channel %s with the support contact "%s", the VIP window shows "%s"', (channel, support, text) => {
  begin({}, { settings: { channel, support } });
  const texts: string[] = [];
  const read = (node: Node) => {
    if (node instanceof Label) texts.push(node.text);
    node.children.forEach(read);
  };
  read(vipDetails()!);
  expect(texts).toContain(text);
});

it.each([
  [{ wxPay: {} }, false],
  [{ wxPay: { goCustomer() {} } }, true],
  [{ wxPay: { goCustomer() {} }, gamexiao7: true }, false],
])('with %o the market page has a button for customer service: %s', (page, shown) => {
  const goCustomer = vi.fn();
  if ('goCustomer' in page.wxPay) page.wxPay.goCustomer = goCustomer;
  const { Store, stage, seconds, tap, PlayerInfo } = begin(page);
  Store!.show('market');
  seconds(2);
  const button = stage.root.find('serviceBtn')!;
  expect(button.active).toBe(shown);
  if (!shown) return;
  tap(button);
  expect(goCustomer.mock.calls).toEqual([[{ playerId: String(PlayerInfo.userData.id), name: '守护者' }]]);
  Store!.show('welfare');
  seconds(1);
  expect(button.active).toBe(false);
});

describe('the agent of a channel', () => {
  const agent = { HORTOR_AGENT: {} };

  it('adds two buttons beside the field: for the code to follow the game, and for its best customers', () => {
    const buttons = ({ stage }: ReturnType<typeof begin>) =>
      ['svipBtn', 'followBtn'].map((name) => stage.root.find(name)!);
    expect(buttons(begin({})).map(({ active }) => active)).toEqual([false, false]);

    const world = begin(agent);
    const opened: string[] = [];
    useServices({
      ...defaultServices,
      showFollowCode: () => void opened.push('code'),
      openSvip: () => void opened.push('svip'),
    });
    const [svip, follow] = buttons(world);
    world.tap(svip);
    world.tap(follow);
    world.seconds(1);
    world.tap(world.game.creazyGameGuanzhu!.find('doBtn')!);
    expect(opened).toEqual(['svip', 'code']);
  });

  it('counts a share as soon as the player confirms it', () => {
    const { Main, PlayerInfo, game, host, seconds, stage, tap, tips } = begin(agent);
    Main.open('shareNode');
    seconds(1);
    tap(stage.root.find('shareBtn')!);
    seconds(1);
    expect([PlayerInfo.userData.todyShared, tips]).toEqual([undefined, []]);
    tap(game.creazyGameGuide!.find('doBtn')!);
    seconds(1);
    expect([PlayerInfo.userData.todyShared, tips, host.shared]).toEqual([true, ['分享成功'], []]);
  });
});

it("hides the button of the host's player club while something fills the screen", () => {
  const gameClubButton = { show: vi.fn(), hide: vi.fn() };
  useServices({ ...defaultServices, gameClubButton });
  const { Main, game, seconds } = begin({});
  const calls = () => [gameClubButton.hide.mock.calls.length, gameClubButton.show.mock.calls.length];
  const steps = [calls()];
  const after = (act: () => void) => {
    act();
    seconds(2);
    steps.push(calls());
  };
  after(() => Main.open('setNode'));
  after(() => game.setNode!.close());
  after(() => Main.open('stoneNode'));
  after(() => game.stoneNode!.close());
  after(() => Main.open('pvpWindow'));
  after(() => game.pvpWindow!.close());
  after(() => Main.turnPage(0));
  after(() => Main.turnPage(1));
  expect(steps).toEqual([
    [0, 0],
    [0, 0],
    [0, 0],
    [1, 0],
    [1, 1],
    [2, 1],
    [2, 2],
    [3, 2],
    [3, 3],
  ]);
});
