import { afterEach, describe, expect, it, onTestFinished, test, vi } from 'vitest';
import type { Goods } from '../../src/contracts/store.ts';
import { decodeNum, encodeNum, encodeTagNum, ZERO } from '../../src/core/encoding.ts';
import { addMatchExperience } from '../../src/core/matchLevel.ts';
import { useNow } from '../../src/core/now.ts';
import type { UserData } from '../../src/core/records.ts';
import { giftPacks } from '../../src/data/giftPacks.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import { type Answer, usePayments } from '../../src/store/orders/payments.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
const NOW = new Date(2026, 5, 10, 12).getTime();
const settings = { payGame: true, cantPay: false };

const fail = (error: unknown) => {
  throw error;
};

afterEach(() => {
  usePayments();
  onFailure(fail);
});

function begin(user: Partial<UserData> = {}, storage?: Map<string, string>) {
  const userData = {
    stage: 299,
    bestStage: 299,
    diamond: ZERO,
    ...Object.fromEntries(Object.values(giftPacks).map(({ ends }) => [ends, NOW + DAY])),
    xy: { start: NOW, end: NOW + DAY, signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] as [string, number] },
    ...user,
  };
  const boxData = { haveBoxType1: [{ lv: 1 }], haveBoxType2: [] };
  const world = startGame({ now: NOW, settings, ...(storage ? { storage } : { save: { userData, boxData } }) });
  world.seconds(2);
  const { PlayerInfo, Store } = world;
  return Object.assign(world, {
    user: PlayerInfo.userData,
    order: (goods: Goods, yuan: number) => Store!.order(goods, yuan),
    owned() {
      const { diamond, bag, suiPian, yk, vip, pvpData, xy, losebuyTime } = PlayerInfo.userData;
      const { haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
      return structuredClone({
        diamonds: decodeNum(diamond),
        items: Object.fromEntries(bag.items.map(({ id, num }) => [id, decodeNum(num)])),
        fragments: decodeNum(suiPian),
        // Cannons of low levels are built and merged all the time.
        cannons: [...haveBoxType1, ...haveBoxType2].map(({ lv }) => lv).filter((lv) => lv >= 12),
        cards: yk.have,
        match: [pvpData.lv, pvpData.exp],
        mergeTechnology: PlayerInfo.researchData.research4[1],
        chests: xy?.boxBuy,
        paid: decodeNum(vip.payNum),
        offer: losebuyTime,
      });
    },
  });
}

type Owned = ReturnType<ReturnType<typeof begin>['owned']>;

/** Sets a payment service that waits for `answer` to be called. `hasPaid` is its answer to `recall`. */
function slowShop(hasPaid = false) {
  const open: Answer[] = [];
  usePayments({
    pay: (_order, answer) => void open.push(answer),
    recall: (_order, answer) => answer(hasPaid),
  });
  return {
    answer(yes = true) {
      for (const answer of open) answer(yes);
    },
  };
}

const GOODS: [Goods, number, Partial<Owned>][] = [
  ['diamonds', 68, { diamonds: 1360 }],
  ['passCard', 30, { items: { 1017: 1 } }],
  ['monthCard', 118, { items: { 1022: 1 }, cards: [0, 1] }],
  ['mergePack', 6, { items: {}, mergeTechnology: encodeNum(10) }],
  ['wishChest', 118, { items: { 1036: 100, 1002: 32 }, chests: [encodeNum(1), 0] }],
  ['wishChest', 648, { items: { 1036: 300, 1002: 128, 1033: 200 }, chests: [ZERO, 1] }],
  ['points', 45, { items: { 1023: 45 } }],
  ['tickets', 45, { items: { 1021: 10 } }],
  ['fragments', 30, { items: { 1025: 4 } }],
  ['experience', 30, { items: {}, match: [encodeTagNum('lv', 8), encodeTagNum('ex', 35)] }],
  ['stones', 648, { items: { 1041: 60 } }],
  ['losePack', 6, { cannons: [17, 12, 13], offer: 0 }],
  ['petPack', 30, { items: { 1012: 6, 1009: 5, 1018: 66 } }],
  ['towerPack', 68, { items: { 1004: 10, 1005: 10 }, fragments: 600 }],
  ['passPack', 128, { items: { 1017: 1, 1014: 1, 1022: 1 }, cards: [1, 1] }],
  ['reforgePack', 30, { items: { 1002: 100 } }],
  ['ticketPack', 98, { items: { 1021: 100 } }],
  ['matchPack', 128, { items: { 1024: 10, 1025: 50 }, match: [encodeTagNum('lv', 8), encodeTagNum('ex', 35)] }],
];

test.each(GOODS)('%s for %i yuan are granted exactly once, whenever the page closes', async (goods, yuan, gained) => {
  const shop = slowShop();
  const game = begin();
  const before = game.owned();
  const closed: { at: string; storage: Map<string, string>; paid: boolean }[] = [];
  const keep = async (at: string, paid: boolean) => {
    await Promise.resolve();
    closed.push({ at, storage: new Map(game.storage), paid });
  };

  game.order(goods, yuan);
  await keep('tap', false);
  game.frames(1);
  await keep('asked for money', false);
  await keep('paid, but not yet confirmed', true);
  shop.answer();
  const after = game.owned();
  await keep('granted', true);
  shop.answer();
  game.seconds(1);
  game.tap(game.game.getGiftItem!.find('getBtn')!);
  game.seconds(4);
  await keep('collected', true);

  expect(after).toEqual({ ...before, cannons: [17], paid: yuan, ...gained });
  expect(game.owned()).toEqual(after);
  for (const { at, storage, paid } of closed) {
    slowShop(paid);
    const next = begin({}, storage);
    const waiting = next.user.orders?.filter(({ refused }) => !refused) ?? [];
    expect([at, next.owned(), waiting]).toEqual([at, paid ? after : before, []]);
  }
});

describe('an order', () => {
  it('is confirmed at once if there is no payment service', () => {
    const game = begin();
    game.order('diamonds', 68);
    game.order('points', 45);
    game.seconds(1);
    game.tap(game.game.getGiftItem!.find('getBtn')!);
    game.seconds(4);
    expect([game.owned().diamonds, game.tips]).toEqual([
      1360,
      ['等待订单生成中', 'VIP等级已提升！', '获得首充奖励【圣光·boss杀手】'],
    ]);
    game.order('diamonds', 68);
    game.seconds(1);
    expect(game.owned()).toMatchObject({ diamonds: 1360 + 715, cannons: [17], paid: 136 });
    expect([game.user.vip.lv, decodeNum(game.user.vip.exp)]).toEqual([3, 136 - 61]);
  });

  it('that was refused does not block others, and can still be paid for a day', () => {
    const shop = slowShop();
    const game = begin();
    game.order('losePack', 6);
    shop.answer(false);
    const { storage } = game;
    game.frames(1);
    const kept = new Map(storage);
    game.seconds(1);
    game.order('losePack', 6);
    expect([game.tips, game.owned().paid]).toEqual([[], 0]);

    slowShop(true);
    expect(begin({}, new Map(kept)).owned().paid).toBe(6);
    // After a day the order is checked one last time: players who have paid and stayed away lose nothing.
    for (const answers of [[true], [false, true], [false]]) {
      const late = new Map(kept);
      const visit = () => {
        const recall = (_order: unknown, answer: Answer) => {
          for (const paid of answers) answer(paid);
        };
        usePayments({ pay() {}, recall });
        const { seconds, PlayerInfo } = startGame({ now: NOW + DAY + 10_000, settings, storage: late });
        seconds(2);
        return PlayerInfo.userData;
      };
      visit();
      const { orders, vip } = visit();
      expect([answers, orders, decodeNum(vip.payNum)]).toEqual([answers, [], answers.includes(true) ? 6 : 0]);
    }
  });

  it('that is confirmed right after midnight counts for the new day', () => {
    const shop = slowShop();
    const game = begin();
    game.order('diamonds', 68);
    useNow(() => NOW + DAY / 2 + 100);
    shop.answer();
    game.seconds(2);
    const { vip, activity, lastLoginDayTime } = game.user;
    expect(lastLoginDayTime).toBe(NOW + DAY / 2);
    expect([decodeNum(vip.todayPay?.num), activity.dayFirstPay[0]]).toEqual([68, 68]);
  });

  it('that is still unpaid is not granted by the built-in shop, but checked again by the next payment service', () => {
    slowShop();
    const game = begin();
    game.order('points', 45);
    game.frames(1);
    usePayments();
    const next = begin({}, game.storage);
    const before = next.owned().paid;
    slowShop(true);
    next.frames(1);
    expect([before, next.owned().paid, next.user.orders]).toEqual([0, 45, []]);
  });

  it.each([
    ['at once', () => fail(new Error('no wallet'))],
    ['late', () => Promise.reject(new Error('503'))],
  ])('that fails %s in the payment service can be made again', async (_, pay) => {
    const errors: unknown[] = [];
    onFailure((error) => void errors.push(error));
    usePayments({ pay, recall() {} });
    const game = begin();
    game.order('losePack', 6);
    await Promise.resolve();
    game.seconds(2);
    usePayments();
    game.order('losePack', 6);
    expect([game.tips, errors.length, game.owned().paid]).toEqual([['支付失败，请稍后再试'], 1, 6]);
  });

  it('with an invalid answer grants nothing, and can still be paid', () => {
    const answers: Answer[] = [];
    usePayments({ pay: (_, answer) => void answers.push(answer), recall() {} });
    const game = begin();
    game.order('losePack', 6);
    const paid = ['false', true].map((it) => {
      answers[0](it as boolean);
      return game.owned().paid;
    });
    expect(paid).toEqual([0, 6]);
  });

  it('without an answer stops blocking others after an hour, and is still granted when it is paid', () => {
    const shop = slowShop();
    const game = begin();
    game.order('losePack', 6);
    for (const minutes of [59, 61]) {
      useNow(() => NOW + minutes * 60_000);
      game.order('losePack', 6);
    }
    expect([game.tips, game.user.orders?.length]).toEqual([['等待订单生成中'], 2]);
    shop.answer();
    expect([game.owned().paid, game.user.orders]).toEqual([12, []]);
  });

  it.each(['full', 'taken over'])('is not sent to the payment service if it cannot be saved: storage %s', (how) => {
    const pay = vi.fn();
    usePayments({ pay, recall: pay });
    const game = begin();
    if (how === 'full') {
      game.host.storage.set = () => {
        throw new Error('full');
      };
    } else game.storage.set('owner', 'another page');
    game.order('points', 45);
    game.frames(1);
    expect([pay.mock.calls, game.user.orders, game.tips]).toEqual([[], [], ['进度暂时无法保存，请稍后再购买']]);
  });

  it('of diamonds brings the bonus of its price if it is the first one to be paid', () => {
    const open: Answer[] = [];
    usePayments({ pay: (_order, answer) => void open.push(answer), recall() {} });
    const game = begin();
    for (const after of [0, 2000, 4000]) {
      useNow(() => NOW + 5000 + after);
      game.order('diamonds', 68);
    }
    const paid = [1, 2, 0].map((at) => {
      const before = game.owned().diamonds;
      open[at](true);
      return game.owned().diamonds - before;
    });
    expect(paid).toEqual([1360, 715, 715]);
  });

  it('that causes an error in the payment service does not block others', () => {
    const errors: unknown[] = [];
    onFailure((error) => void errors.push(error));
    slowShop();
    const game = begin();
    for (const [at, yuan] of [45, 118].entries()) {
      useNow(() => NOW + 5000 + at * 2000);
      game.order('points', yuan);
    }
    usePayments({
      pay() {},
      recall({ yuan }, answer) {
        if (yuan === 45) throw new Error('unknown');
        answer(true);
      },
    });
    const next = begin({}, game.storage);
    expect([next.owned().paid, next.user.orders?.length, errors.length]).toEqual([118, 1, 1]);
  });

  it('that is paid during a match shows its goods after the match', () => {
    const shop = slowShop();
    const game = begin({ pvpData: { guide: 0 } as UserData['pvpData'] });
    game.order('points', 45);
    game.Main.open('pvpWindow');
    game.seconds(1);
    game.tap(game.game.pvpWindow!.find('startBtn')!);
    game.seconds(2);
    expect(game.game.banPick).toBeDefined();
    shop.answer();
    game.seconds(1);
    expect([game.owned().paid, game.game.getGiftItem, game.Main.isHavePop('getGiftItem')]).toEqual([
      45,
      undefined,
      true,
    ]);
  });

  it.each([
    ['passCard', 30, 191],
    ['tickets', 198, 231],
    ['ticketPack', 98, 231],
    ['fragments', 30, 251],
    ['matchPack', 128, 251],
    ['petPack', 30, 151],
    ['stones', 648, 251],
  ] as [Goods, number, number][])('of %s for %i yuan is refused before stage %i', (goods, yuan, stage) => {
    const game = begin({ stage: stage - 2, bestStage: stage - 2 });
    game.order(goods, yuan);
    expect([game.tips, game.owned().paid]).toEqual([[`第${stage}关解锁`], 0]);
    game.user.bestStage = stage - 1;
    game.order(goods, yuan);
    expect(game.owned().paid).toBe(yuan);
  });

  it('that is confirmed twice is granted once, and reported', () => {
    const errorReport = vi.fn();
    useServices({ ...defaultServices, errorReport });
    onTestFinished(() => useServices());
    const shop = slowShop();
    const game = begin();
    game.order('diamonds', 68);
    game.frames(1);
    shop.answer();
    expect(errorReport).not.toHaveBeenCalled();
    shop.answer();
    expect(errorReport.mock.calls).toEqual([['ddError', { id: game.user.parRecord[0] }]]);
    expect(game.owned().diamonds).toBe(1360);
  });

  it("without an answer counts towards all limits, so that the player doesn't pay twice for the same goods", () => {
    const shop = slowShop();
    const game = begin({ pvpData: { lv: encodeTagNum('lv', 97) } as UserData['pvpData'] });
    const orders: [Goods, number][] = [
      ['mergePack', 6],
      ['losePack', 6],
      ['fragments', 30],
      ['experience', 328],
      ['diamonds', 68],
    ];
    let time = NOW;
    for (const [goods, yuan] of [...orders, ...orders]) {
      time += 2000;
      useNow(() => time);
      game.order(goods, yuan);
    }
    expect(game.tips).toEqual(['等待订单生成中', '等待订单生成中', '今日购买次数已达上限', '等待订单生成中']);
    game.frames(1);
    shop.answer();
    expect(game.owned().diamonds).toBe(1360 + 715);
  });

  it.each([
    ['mergePack', '合成室科技已经超过10级'],
    ['losePack', '该礼包已购买'],
  ] as const)('for %s, which is sold once, is refused after the purchase, even for a second tap', (goods, reason) => {
    const game = begin();
    for (let tap = 0; tap < 2; tap++) game.order(goods, 6);
    expect([game.tips, game.owned().paid]).toEqual([[reason], 6]);
  });

  it.each([
    ['fragments', 30, { todyBuyExp30: 1 }, '今日购买次数已达上限'],
    ['fragments', 118, { todyBuyExp118: 2 }, '今日购买次数已达上限'],
    ['experience', 328, { pvpData: { lv: encodeTagNum('lv', 98) } }, '您的对战等级过高，无法购买'],
    ['experience', 30, { pvpData: { lv: encodeTagNum('lv', 99) } }, '您的对战等级已达到上限'],
  ] as [Goods, number, Partial<UserData>, string][])('for %s at %i yuan is refused', (goods, yuan, user, reason) => {
    const game = begin(user);
    game.order(goods, yuan);
    expect([game.tips, game.user.orders]).toEqual([[reason], undefined]);
  });
});

test('every payment counts for the events, but only the first one of a day counts for the weekly event', () => {
  const [start, end] = [NOW - DAY, NOW + DAY].map((ms) => new Date(ms).toISOString());
  const week = { version: 1, lastPayDay: -1, start, end, num: ZERO, geted: [] };
  const stones = { start: NOW - DAY, end: NOW + DAY, q: encodeNum(3), cz: encodeNum(25), free: ZERO, lcGeted: [] };
  const game = begin({ lianchong: week, actZS: stones });
  const counted = () => {
    const { lianchong, actZS, activity } = game.user as unknown as {
      lianchong: { num: string };
      actZS: { q: string; cz: string; free: string };
      activity: UserData['activity'];
    };
    return [...[lianchong.num, actZS.q, actZS.cz, actZS.free].map(decodeNum), activity.dayFirstPay[0]];
  };
  game.order('stones', 6);
  game.seconds(1);
  expect(counted()).toEqual([1, 4, 31, 1, 6]);
  game.order('points', 68);
  game.seconds(1);
  expect(counted()).toEqual([1, 4, 99, 7, 6]);
});

test.each<[Goods, number]>([
  ['petPack', 30],
  ['ticketPack', 98],
  ['matchPack', 128],
  ['passPack', 138],
])('%s for %i yuan does not count as the first payment of the day', (pack, yuan) => {
  const game = begin();
  const firstOfDay = (goods: Goods, price: number) => {
    game.order(goods, price);
    game.seconds(2);
    return game.user.activity.dayFirstPay[0];
  };
  expect([firstOfDay(pack, yuan), firstOfDay('points', 68)]).toEqual([0, 68]);
});

test('a late payment for an event that is over does not count for the next one', () => {
  const shop = slowShop();
  const game = begin();
  game.order('wishChest', 68);
  game.seconds(1);
  game.user.xy!.start = NOW + DAY;
  shop.answer();
  expect(game.owned()).toMatchObject({ paid: 68, chests: [ZERO, 0] });
});

test('a new VIP level raises the limits of the same day', () => {
  const vip = { lv: 5, exp: encodeNum(2400), giftGeted: [] };
  const trials = { slt: { freeTime: encodeNum(1) }, mow: { freeTime: ZERO } };
  const game = begin({ vip, xiPaoTime: 3, tenPaoTime: 0, todyZhanbu: 10, ...trials });
  game.order('points', 648);
  game.seconds(1);
  const { xiPaoTime, tenPaoTime, todyZhanbu, slt, mow } = game.user;
  expect([game.user.vip.lv, decodeNum(game.user.vip.exp)]).toEqual([7, 48]);
  expect([xiPaoTime, tenPaoTime, todyZhanbu]).toEqual([3 + 12, 15, 10 + 50]);
  expect([slt, mow].map((trial) => decodeNum(trial?.freeTime))).toEqual([2, 2]);
});

test('match experience has no effect beyond the highest level', () => {
  const { user } = begin({ pvpData: { lv: encodeTagNum('lv', 97) } as UserData['pvpData'] });
  addMatchExperience(3000);
  expect([user.pvpData.lv, user.pvpData.exp]).toEqual([encodeTagNum('lv', 99), encodeTagNum('ex', 0)]);
});

test('buying tickets removes their offer, even before the mystery shop was opened', async () => {
  const list = [
    { id: 1007, num: 10, zhekou: 50 },
    { id: 1021, jqIndex: 0 },
  ];
  const game = begin();
  game.PlayerInfo.shenmiData = { refreshTime: NOW + 3600_000, list } as never;
  game.PlayerInfo.saveUserData('shenmiData', true);
  game.frames(1);
  const next = begin({}, game.storage);
  next.order('tickets', 68);
  next.seconds(1);
  expect(next.PlayerInfo.loadUserData('shenmiData', true)?.list).toEqual([list[0], { ...list[1], done: 1 }]);
});
