/*
 * Plays through the window of a 30-day event on a simulated clock: daily sign-in, exchanging
 * stones for a cannon, quests and chests. The begin helper builds a save relative to a fixed day,
 * starts the game, opens the window and returns helpers that tap the shown buttons. Tests then
 * check the live event record, the held items and the tips. The payment callbacks are shared state
 * outside a single game, so they are set again after each test.
 */
import { afterEach, expect, it } from 'vitest';
import { decodeNum, encodeNum, ZERO } from '../../src/core/encoding.ts';
import { allPieces } from '../../src/core/pieces.ts';
import type { StarCannonRecord, UserData, WishRecord } from '../../src/core/records.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { type Answer, usePayments } from '../../src/store/orders/payments.ts';
import { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
const TODAY = new Date(2025, 5, 10).getTime();
/**
 * In the order of the tab bar's children, because turn() uses the index in this list to pick the
 * tab.
 */
const PAGES = ['sign', 'target', 'quests', 'chests'] as const;

afterEach(() => usePayments());

interface Start {
  /** Number of days of the period that are over. */
  days?: number;
  stones?: number;
  xy?: Partial<WishRecord>;
  user?: Partial<UserData>;
  quests?: Record<string, number>;
  now?: number;
  cantPay?: boolean;
}

/**
 * An inactive node drops its whole subtree, so active children of a hidden page are left out as
 * well.
 */
const shown = (node: Node): Node[] => (node.active ? [node, ...node.children.flatMap(shown)] : []);

function begin({ days = 0, stones = 0, xy, user, quests = {}, now = TODAY + DAY / 2, cantPay = false }: Start = {}) {
  // With days = 2 the period began two midnights ago and its third day is running. With days = 29
  // the end, 30 days after the start, falls on the coming midnight.
  const start = TODAY - days * DAY;
  // Without stones the bag has no entry for them, rather than one with count zero. Fields of xy
  // are merged one by one, but a field in user replaces the whole field of the save.
  const userData = {
    stage: 300,
    bestStage: 300,
    diamond: ZERO,
    lastLoginDayTime: TODAY,
    bag: { items: stones ? [{ id: 1036, num: encodeNum(stones) }] : [], boxs: [], activity: [], equips: [] },
    xy: { start, end: start + 30 * DAY, signGeted: [], questGeted: {}, boxBuy: [ZERO, 0] as [string, number], ...xy },
    ...user,
  };
  const questData = Object.fromEntries(Object.entries(quests).map(([id, num]) => [id, [num, 0]])) as never;
  const world = startGame({ now, settings: { payGame: true, cantPay }, save: { userData, questData } });
  const { game, Main, PlayerInfo, seconds, tap } = world;
  seconds(1);
  Main.open('xuyuan');
  seconds(1);
  const buttons = (text: string) =>
    shown(game.xuyuan!).filter((node): node is Button => node instanceof Button && node.text === text);
  return Object.assign(world, {
    buttons,
    record: PlayerInfo.userData.xy!,
    turn(page: (typeof PAGES)[number]) {
      tap(game.xuyuan!.find('tabsNode')!.children[PAGES.indexOf(page)]);
      seconds(0.5);
    },
    /** Taps the button with this text twice in quick succession. */
    tapTwice(text: string) {
      // Looked up once, so the second tap hits the same node even if the first tap changed its
      // text.
      const button = buttons(text)[0];
      tap(button);
      tap(button);
      seconds(3);
    },
    closeList() {
      seconds(1);
      if (game.getGiftItem) tap(game.getGiftItem.find('getBtn')!);
      seconds(4);
    },
  });
}

it('one sign-in reward unlocks each day, and unclaimed ones are kept', () => {
  // Two days are over and the third is running, so three rewards are open. One is claimed, and
  // midnight opens the fourth, which makes three again.
  const { buttons, closeList, held, record, seconds, tapTwice } = begin({ days: 2, now: TODAY + DAY - 10_000 });
  expect(buttons('领取')).toHaveLength(3);
  tapTwice('领取');
  closeList();
  // A double tap must pay out once: day 0 is marked a single time.
  expect([record.signGeted, held(1036), held(1002)]).toEqual([[0], 20, 5]);
  seconds(10);
  expect(buttons('领取')).toHaveLength(3);
});

it('a quest is rewarded once a day, and again when it is completed on the next day', () => {
  // Only killNum can be claimed at the start; onLine is 30 short of 30 * 60.
  const quests = { killNum: 300, onLine: 30 * 60 - 30, lvUpPao: 49 };
  const { buttons, held, Global, record, seconds, tapTwice, turn } = begin({ quests, now: TODAY + DAY - 20_000 });
  turn('quests');
  expect(buttons('领取')).toHaveLength(1);
  tapTwice('领取');
  expect([record.questGeted, held(1036), buttons('领取').length]).toEqual([{ killNum: 1 }, 2, 0]);
  seconds(20);
  expect([record.questGeted, buttons('领取').length]).toEqual([{}, 0]);
  // Midnight cleared the progress along with the claimed marks, so the kills have to be made again
  // before the button returns.
  Global.addQuestNum('killNum', 300);
  seconds(1);
  tapTwice('领取');
  expect(held(1036)).toBe(4);
});

it('the player exchanges stones for the chosen cannon, and can then make a new wish', () => {
  const { buttons, closeList, held, game, PlayerInfo, record, seconds, tap, tapTwice, turn } = begin({ stones: 666 });
  turn('target');
  tapTwice('我要许愿');
  const cells = game.xyChoose!.find('cells')!.children;
  expect(cells).toHaveLength(6);
  tap(cells[4]);
  tap(game.xyChoose!.find('okBtn')!);
  seconds(1);
  expect(record.pao).toBe(232);
  tapTwice('兑换');
  closeList();
  // The chosen 232 arrives as a piece of type 2 with level 32.
  const gods = allPieces(PlayerInfo.boxData).filter(({ type, record: { lv } }) => type === 2 && lv === 32);
  expect(gods.map(({ record: { d } }) => decodeNum((d as StarCannonRecord).star))).toEqual([5]);
  // The 666 stones are used up exactly: the bag entry is removed instead of staying at zero, and
  // clearing pao makes the next wish possible.
  expect([held(1036), PlayerInfo.userData.bag.items, record.pao]).toEqual([0, [], undefined]);
  expect(buttons('我要许愿')).toHaveLength(1);
});

it('an exchange with too few stones costs nothing', () => {
  const { held, record, tapTwice, tips, turn } = begin({ stones: 665, xy: { pao: 232 } });
  turn('target');
  tapTwice('兑换');
  expect([held(1036), record.pao, tips.at(-1)]).toEqual([665, 232, '许愿石不足']);
});

it('from the second period on, the player can choose any god or demon', () => {
  const { game, tapTwice, turn } = begin({ xy: { free: 1 } });
  turn('target');
  tapTwice('我要许愿');
  expect(game.xyChoose!.find('cells')!.children).toHaveLength(12);
});

it('each value chest is sold once, at its own price', () => {
  const waiting: Answer[] = [];
  // Stores the answer without calling it, so an order stays open until the test decides that it
  // was paid.
  const pay = (_: unknown, answer: Answer) => void waiting.push(answer);
  usePayments({ pay, recall: pay });
  // Exactly the sum of the two diamond prices, 11576, so the balance must end at 0.
  const user = { diamond: encodeNum(1688 + 9888) };
  const { buttons, closeList, held, PlayerInfo, record, tapTwice, turn } = begin({ user });
  const bought = () => decodeNum(record.boxBuy[0]);
  turn('chests');
  for (const [index, price] of ['1688', '9888', '68元', '118元', '198元'].entries()) {
    tapTwice(price);
    // The next price appears only after this order has been paid.
    if (index > 1) {
      expect([bought(), waiting.length]).toEqual([index, 1]);
      // Tapping again while the first order is open must not create a second one.
      tapTwice(price);
      expect(waiting).toHaveLength(1);
      waiting.pop()!(true);
    }
    closeList();
    expect([bought(), held(1036), held(1002)]).toEqual([index + 1, 100 * (index + 1), 32 * (index + 1)]);
  }
  expect(decodeNum(PlayerInfo.userData.diamond)).toBe(0);
  expect(buttons('已售完').map(({ enabled }) => enabled)).toEqual([false]);
});

it('the VIP level limits the number of supreme chests, including orders without an answer', () => {
  const waiting: Answer[] = [];
  const pay = (_: unknown, answer: Answer) => void waiting.push(answer);
  usePayments({ pay, recall: pay });
  const { closeList, held, record, tapTwice, tips, turn } = begin({
    xy: { boxBuy: [ZERO, 2] },
    user: { vip: { lv: 3, exp: ZERO, giftGeted: [] } as never },
  });
  turn('chests');
  // Two chests bought earlier plus two unanswered orders reach the limit of four, so the six taps
  // create only two orders and then show the message.
  for (let i = 0; i < 3; i++) tapTwice('648元');
  expect([waiting.length, tips.at(-1)]).toEqual([2, '购买次数已达上限']);
  for (const answer of waiting) answer(true);
  closeList();
  expect([record.boxBuy[1], held(1033)]).toEqual([4, 400]);
});

it('the window shows no offers for money where nothing can be bought', () => {
  const { game, turn } = begin({ cantPay: true });
  expect(game.xuyuan!.find('tabsNode')!.children).toHaveLength(3);
  turn('quests');
  const texts = shown(game.xuyuan!).map((node) => (node instanceof Label ? node.text : ''));
  // Finding the quest text shows that the page was really drawn; otherwise the missing payment
  // text would prove nothing.
  expect([texts.includes('击败300个怪物'), texts.join().includes('充值')]).toEqual([true, false]);
});

it('the window closes when the event ends', () => {
  const { game, seconds, tips } = begin({ days: 29, now: TODAY + DAY - 10_000 });
  expect(game.xuyuan).toBeDefined();
  seconds(10);
  expect([game.xuyuan, tips.at(-1)]).toEqual([undefined, '抱歉，活动已过期']);
});
