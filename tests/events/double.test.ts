/*
 * Checks an event in which the player pays a price, picks a card and gets a multiple back, once
 * per layer and day. Payments of the day unlock layers, and the record of the player lists the
 * layers already drawn. Some tests call the rules directly, others tap through the window of a
 * simulated game. The clock starts two minutes before midnight, so that a test can run into the
 * next day.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import type { UserData } from '../../src/core/records.ts';
import { eventTables } from '../../src/data/events.ts';
import { draw, firstLayer, layersOf } from '../../src/events/double/doubleDraws.ts';
import { barLength } from '../../src/events/double/doubleLayout.ts';
import { doubleEvent, hasDoubleRedDot, LAYER_PAYMENTS } from '../../src/events/double/doubleRules.ts';
import { startGame } from '../startGame.ts';

afterEach(() => {
  vi.restoreAllMocks();
});

/** Shortly before midnight, on a day of the event. */
const NOW = new Date(2025, 0, 22, 23, 58).getTime();

interface Start {
  paid?: number;
  drawn?: number[];
  diamonds?: number;
  random?: () => number;
}

/**
 * Starts a game with the given balance, then writes the payments and draws of the day into the
 * live record. The helpers read this record at each call, so they also see changes that a test
 * makes later.
 */
function begin({ paid = 0, drawn = [], diamonds = 1000, random }: Start = {}) {
  const userData: Partial<UserData> = { stage: 129, bestStage: 129, diamond: encodeNum(diamonds) };
  const world = startGame({ save: { userData }, now: NOW, random, settings: { payGame: true, cantPay: false } });
  const { Main, PlayerInfo, game, seconds, tap } = world;
  seconds(2);
  const user = PlayerInfo.userData;
  user.vip.todayPay!.num = encodeNum(paid);
  user.activity.fanbei = drawn;
  return Object.assign(world, {
    user,
    diamonds: () => decodeNum(user.diamond),
    open() {
      Main.open('fanbei');
      seconds(1);
    },
    touch(name: string, at?: number) {
      const node = game.fanbei!.find(name)!;
      // With an index, the child at that place is tapped, such as one card of the table.
      tap(at === undefined ? node : node.children[at]);
    },
  });
}

const ALL = [...LAYER_PAYMENTS.keys()];

// The lowest layer that is unlocked and not yet drawn is selected: with 0 and 2 drawn, it is 1. If
// none is left, the red dot is off. The bar grows evenly between two thresholds: from 250 to 299
// yuan it gains 49 * 0.46 = 22.54, which gives 275.54. It stops at its full length for very large
// payments.
it.each([
  { paid: 0, drawn: [], layer: 0, calls: true, bar: 0 },
  { paid: 0, drawn: [0], layer: 0, calls: false, bar: 0 },
  { paid: 250, drawn: [], layer: 0, calls: true, bar: 253 },
  { paid: 250, drawn: [0, 2], layer: 1, calls: true, bar: 253 },
  { paid: 299, drawn: [0, 1, 2], layer: 2, calls: false, bar: 275.54 },
  { paid: 9999, drawn: ALL, layer: 7, calls: false, bar: 644 },
])('with $paid yuan and layers $drawn drawn today, layer $layer is selected', ({ paid, drawn, layer, calls, bar }) => {
  begin({ paid, drawn });
  expect([firstLayer(), hasDoubleRedDot()]).toEqual([layer, calls]);
  expect(barLength(paid, LAYER_PAYMENTS)).toBeCloseTo(bar);
});

describe('a draw', () => {
  it('grants only the gain, once a day, and requires the full price', () => {
    const { diamonds, open, seconds, tips, touch, user } = begin({ diamonds: 49, random: () => 0 });
    open();
    const start = () => {
      touch('startBtn');
      seconds(2);
    };
    // A card tapped before the start must not draw anything.
    touch('table', 1);
    start();
    expect([tips.pop(), diamonds()]).toEqual(['钻石不足', 49]);
    user.diamond = encodeNum(50);
    start();
    touch('table', 1);
    touch('table', 2);
    // The price of 50 is taken and 65 are paid out, which leaves 50 - 50 + 65 = 65. The tap on a
    // second card changes nothing.
    expect([diamonds(), user.activity.fanbei]).toEqual([65, [0]]);
    seconds(2);
    expect(tips.pop()).toBe('恭喜获得65钻石，净赚15');
    start();
    expect(tips.pop()).toBe('该层已被领取');
    touch('8');
    start();
    expect([tips.pop(), diamonds()]).toEqual(['该层未解锁', 65]);
  });

  it('draws each multiplier of a layer equally often', () => {
    const { user } = begin({ paid: 30 });
    // The fixed seed makes the counts the same in every run.
    useRandom(createRandom(7));
    const [, layer] = layersOf(doubleEvent()!)!;
    const times = 20_000;
    const payouts = new Map<number, number>();
    for (let i = 0; i < times; i++) {
      // Without this reset, the layer would count as drawn and the second draw would be refused
      // with a text.
      user.activity.fanbei = [];
      const drawn = draw(layer);
      if (typeof drawn === 'string') throw new Error(drawn);
      payouts.set(drawn.payout, (payouts.get(drawn.payout) ?? 0) + 1);
    }
    expect([...payouts.keys()].sort((a, b) => a - b)).toEqual([90, 120, 150, 180, 240]);
    // Five multipliers share 20,000 draws, so each should come up about 4,000 times; the limit
    // allows a deviation of less than 300.
    for (const count of payouts.values()) expect(Math.abs(count / times - 0.2)).toBeLessThan(0.015);
  });
});

it('the event uses the currency of its first gift, in whole numbers', () => {
  const { Global, held, user } = begin({ random: () => 0 });
  const event = doubleEvent()!;
  const paidIn = (giftId: string) => {
    const giftList = LAYER_PAYMENTS.map(() => ({ need: 55, gift: [{ giftId, giftCount: 1 }] }));
    user.activity.fanbei = [];
    draw(layersOf({ ...event, giftList })![0]);
  };
  Global.addBagItemById('items', 1023, 55);
  user.gem = encodeNum(55);
  for (const id of ['1023', 'gem']) paidIn(id);
  // The lowest multiplier turns 50 into 65, so 55 becomes 71.5, which is rounded to 72. Both
  // currencies start at exactly the price.
  expect([held(1023), decodeNum(user.gem)]).toEqual([72, 72]);
  // If the gifts do not cover every layer, there are no layers at all.
  expect(layersOf({ ...event, giftList: event.giftList!.slice(1) })).toBeUndefined();
});

it('the window closes at midnight, and then all layers can be drawn again', () => {
  const { game, open, seconds, tips, user } = begin({ paid: 100, drawn: [0, 1, 2] });
  open();
  // Three minutes are enough to pass midnight from 23:58.
  seconds(180);
  expect(tips).toContain('新的一天，翻倍暴击活动已重置');
  expect([game.fanbei, user.activity.fanbei, hasDoubleRedDot()]).toEqual([undefined, [], true]);
});

it('if the event ends at midnight, there is only the message about its end', () => {
  // The event table gives times in UTC+8.
  const midnight = new Date(new Date(2025, 0, 23).getTime() + 8 * 3600 * 1000);
  // After the shift by eight hours, the ISO text shows the time in UTC+8. Splitting it at "T" and
  // "." drops the milliseconds and the zone.
  const [date, time] = midnight.toISOString().split(/[T.]/);
  const { repeating } = eventTables;
  const diamondZP = { ...repeating.diamondZP!, renew: undefined, endTime: `${date.replaceAll('-', '/')}+${time}` };
  vi.spyOn(eventTables, 'repeating', 'get').mockReturnValue({ ...repeating, diamondZP });
  const { game, open, seconds, tips } = begin();
  open();
  seconds(180);
  // The whole list of tips is compared, so a message about a new day would fail the test.
  expect([tips, Boolean(game.fanbei)]).toEqual([['抱歉，活动已过期'], false]);
});

it('the event is available to players who meet its conditions, until it ends', () => {
  begin();
  const event = doubleEvent()!;
  const meant = (count: number) => {
    // Changes the event object in place, which works because the rules return this same object
    // while its conditions are met.
    Object.assign(event, { condition: [{ name: 'stage', condition: '>=', count, mergetCondition: 'and' }] });
    return doubleEvent() === event;
  };
  // The saved stage 129 counts as stage 130, so 130 is met and 131 is not.
  expect([meant(131), meant(130)]).toEqual([false, true]);
  useNow(() => event.end);
  expect(doubleEvent()).toBeUndefined();
});
