import { describe, expect, it, vi } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import type { MysteryItem, MysteryOffer, PetEquip, UserData } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import type { Settings } from '../../src/settings.ts';
import type { mysteryLayout } from '../../src/store/mysteryLayout.ts';
import { describeOffer, drawOffers, markTicketsBought } from '../../src/store/mysteryRules.ts';
import { startGame } from '../startGame.ts';

const HOUR = 3600 * 1000;
const NOON = new Date(2026, 5, 10, 12).getTime();

const offers = (): MysteryOffer[] => [
  { id: 1008, num: 50, zhekou: 60 },
  { id: 1039, num: 7, zhekou: 40 },
  { id: 1021, jqIndex: 1 },
  { id: 'pet', index: 7 },
];

interface Visit {
  diamonds?: number;
  points?: number;
  userData?: Partial<UserData>;
  /** The shop's record from an earlier game. */
  shop?: object;
  settings?: Partial<Settings>;
}

/** Starts the game and opens the mystery shop. */
function visit({ diamonds = 5000, points = 5000, userData, settings, shop }: Visit = {}) {
  const bag = { items: [{ id: 1023, num: encodeNum(points) }], boxs: [], activity: [], equips: [] };
  const game = startGame({
    now: NOON,
    settings,
    save: {
      userData: { stage: 999, bestStage: 999, diamond: encodeNum(diamonds), bag, ...userData },
      ...(shop !== undefined && { shenmiData: shop }),
    },
  });
  game.seconds(1.2);
  game.Store!.show('mystery');
  game.seconds(1.5);
  const page = () => game.stage.root.find('mysteryPage')!;
  const part = <Name extends keyof ReturnType<typeof mysteryLayout>['parts']>(name: Name) =>
    page().find(name) as ReturnType<typeof mysteryLayout>['parts'][Name];
  return Object.assign(game, {
    part,
    cards: () => part('offers').cards,
    diamonds: () => decodeNum(game.PlayerInfo.userData.diamond),
    leave: () => {
      game.bottom.btnEvent(undefined, 2);
      game.seconds(1);
    },
    enter: () => {
      game.Store!.show('mystery');
      game.seconds(1.5);
    },
  });
}
const shopWith = (list: unknown = offers()) => ({ refreshTime: NOON + HOUR, list });

describe('the offers', () => {
  it('have the published contents, amounts and discounts', () => {
    const { PlayerInfo } = startGame();
    useRandom(createRandom(7));
    const seen: Record<number, Set<number>> = {};
    let scrolls = 0;
    for (let i = 0; i < 2000; i++) {
      drawOffers();
      const { list } = PlayerInfo.shenmiData!;
      const items = list.slice(0, 7) as MysteryItem[];
      expect(new Set(items.map(({ id }) => id)).size).toBe(7);
      items.forEach(({ id, num, zhekou }, at) => {
        const [least, most] = id === 1039 ? [40, 80] : at === 0 ? [30, 80] : at < 5 ? [50, 90] : [80, 100];
        expect(zhekou >= least && zhekou <= most).toBe(true);
        seen[id] ??= new Set();
        seen[id].add(num);
      });
      if (items[1].id === 1028) scrolls++;
      expect(list.slice(7)).toMatchObject([{ id: 1021 }, { id: 'pet' }]);
    }
    const to = (last: number) => Array.from({ length: last }, (_, at) => at + 1);
    const amounts = Object.entries(seen).map(([id, nums]) => [Number(id), [...nums].sort((a, b) => a - b)]);
    expect(Object.fromEntries(amounts)).toEqual({
      ...Object.fromEntries([1002, 1003, 1005, 1011, 1012, 1013, 1018, 1039].map((id) => [id, to(10)])),
      ...Object.fromEntries([1004, 1006, 1009, 1028].map((id) => [id, to(5)])),
      ...Object.fromEntries([1007, 1008].map((id) => [id, to(10).map((tens) => 10 * tens)])),
      1001: [1],
      1033: [10, 20, 50],
    });
    // A 30 % chance of its own, and its share of the remaining 70 %.
    expect(scrolls / 2000).toBeCloseTo(0.3 + 0.7 / 11, 1);
  });

  it.each([
    [{ id: 1008, num: 50, zhekou: 60 }, 'diamond', 1200, 2000],
    [{ id: 1039, num: 7, zhekou: 40 }, 'item', 14, 35],
    [{ id: 1028, num: 3, zhekou: 90 }, 'item', 270, 300],
    [{ id: 'pet', index: 6 }, 'item', 2500, 2500],
    [{ id: 1021, jqIndex: 4 }, 'yuan', 648, 648],
  ] as [MysteryOffer, string, number, number][])('%o cost %s %i', (offer, kind, num, listPrice) => {
    expect(describeOffer(offer)).toMatchObject({ price: { kind, num }, listPrice });
  });

  it('change after three hours, but only when the player opens the page', () => {
    const shop = visit();
    const first = shop.PlayerInfo.shenmiData!;
    expect(first.list).toHaveLength(9);
    expect(shop.tips).toEqual([]);
    useNow(() => first.refreshTime - (2 * 3600 + 5 * 60 + 7) * 1000);
    shop.frames(1);
    expect(shop.part('refreshTime').text).toBe('2小时5分钟07秒后刷新');
    useNow(() => first.refreshTime);
    shop.seconds(1);
    expect(shop.part('refreshTime').text).toBe('重新打开后刷新');
    expect(shop.PlayerInfo.shenmiData!.list).toEqual(first.list);
    shop.leave();
    shop.enter();
    expect(shop.PlayerInfo.shenmiData!.list).not.toEqual(first.list);
    expect(shop.tips).toEqual(['神秘商店道具已刷新']);
  });

  it('can be replaced for free once new ones are due, even while the page is open', () => {
    const shop = visit();
    const first = shop.PlayerInfo.shenmiData!;
    useNow(() => first.refreshTime);
    shop.seconds(1);
    expect(shop.part('refreshBtn').text).toBe('免费刷新');
    shop.tap(shop.part('refreshBtn'));
    shop.seconds(1);
    expect(shop.PlayerInfo.shenmiData!.list).not.toEqual(first.list);
    expect([shop.diamonds(), shop.part('refreshBtn').text]).toEqual([5000, '100 刷新']);
  });

  it('can be replaced for diamonds, at a price that rises until the day ends', () => {
    const shop = visit({ diamonds: 500 });
    for (const left of [400, 250, 50, 50]) {
      const { list } = shop.PlayerInfo.shenmiData!;
      shop.tap(shop.part('refreshBtn'));
      shop.tap(shop.part('refreshBtn'));
      shop.seconds(1);
      expect(shop.diamonds()).toBe(left);
      expect(shop.PlayerInfo.shenmiData!.list === list).toBe(left === 50 && shop.tips.includes('钻石不足！'));
    }
    expect(shop.tips[0]).toBe('道具已刷新，下次需150钻石（0点重置）');
    delete shop.PlayerInfo.userData.shenmiRefreshTime;
    shop.PlayerInfo.saveUserData('userData');
    shop.frames(2);
    expect(shop.part('refreshBtn').text).toBe('100 刷新');
  });

  it.each([
    [
      'a bad entry',
      shopWith([null, { id: 1008, num: '?', zhekou: 60 }, { id: 'pet', index: 'length' }, ...offers()]),
      true,
    ],
    ['no list', { refreshTime: NOON + HOUR, list: 'none' }, false],
    ['a date from a wrong clock', { refreshTime: NOON + 900 * HOUR, list: offers() }, false],
  ])('survive %s', (_, saved, kept) => {
    const { list } = visit({ shop: saved }).PlayerInfo.shenmiData!;
    if (kept) expect(list).toEqual(offers());
    else expect(list).toHaveLength(9);
  });
});

describe('a purchase', () => {
  it('is made once for two taps, and is kept after a restart', () => {
    const shop = visit({ shop: shopWith() });
    const { button } = shop.cards()[0];
    shop.tap(button);
    shop.tap(button);
    shop.seconds(1);
    expect([shop.diamonds(), shop.held(1008)]).toEqual([3800, 50]);
    expect(shop.tips).toEqual(['道具已放入背包，当前数量50']);
    expect(shop.PlayerInfo.questData).toMatchObject({ shenmi: [1, 0], costDiamond: [1200, 0] });
    expect(shop.cards().map(({ active }) => active)).toEqual([false, true, false, true, ...Array(5).fill(false)]);

    const again = startGame({ storage: shop.storage, now: NOON });
    again.seconds(1.2);
    again.Store!.show('mystery');
    again.seconds(1.5);
    expect(again.PlayerInfo.shenmiData!.list[0]).toMatchObject({ id: 1008, done: 1 });
  });

  it('can be made in the popup with the details', () => {
    const shop = visit({ shop: shopWith() });
    shop.cards()[1].tapped();
    shop.seconds(1);
    const details = shop.game.mysteryOffer as Node;
    shop.tap(details.find('buyBtn')!);
    shop.seconds(1);
    expect([shop.held(1023), shop.held(1039)]).toEqual([4986, 7]);
    expect(shop.game.mysteryOffer).toBeUndefined();
  });

  it.each([
    ['too few diamonds', 0, { diamonds: 1199 }, '钻石不足！'],
    ['too few points', 3, { points: 1499 }, '活动积分不足！'],
    ['no pet yet', 3, { userData: { stage: 149, bestStage: 149 } }, '第151关解锁'],
    ['no demon king yet', 1, { userData: { stage: 160, bestStage: 160 } }, '第1000关解锁'],
  ] as const)('is refused for %s', (_, at, player, reason) => {
    const shop = visit({ shop: shopWith(), ...player });
    const before = JSON.stringify([shop.PlayerInfo.userData.bag, shop.diamonds()]);
    shop.tap(shop.cards()[at].button);
    shop.seconds(1);
    expect(shop.tips).toEqual([reason]);
    expect(JSON.stringify([shop.PlayerInfo.userData.bag, shop.diamonds()])).toBe(before);
    expect(shop.PlayerInfo.shenmiData!.list[at].done).toBeUndefined();
  });

  it('of a set brings all three pieces', () => {
    const shop = visit({ shop: shopWith() });
    shop.tap(shop.cards()[3].button);
    shop.seconds(1);
    const pieces = shop.PlayerInfo.userData.bag.equips as PetEquip[];
    expect(pieces.map(({ id, n, tz }) => [id, Math.abs(Number(n)), tz])).toEqual([
      [4001, 0.9, 8],
      [4002, 0.9, 8],
      [4003, 0.9, 8],
    ]);
    expect(shop.held(1023)).toBe(3500);
  });

  it('of tickets creates an order, and their offer disappears when it is paid', () => {
    const shop = visit({ shop: shopWith(), settings: { payGame: true, cantPay: false } });
    const order = vi.spyOn(shop.Store!, 'order').mockImplementation(() => {});
    shop.tap(shop.cards()[2].button);
    expect(order).toHaveBeenCalledWith('tickets', 118);
    expect(shop.cards()[2].active).toBe(true);
    markTicketsBought();
    shop.seconds(1);
    expect(shop.cards()[2].active).toBe(false);
  });
});
