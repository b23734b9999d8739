import { afterEach, expect, it } from 'vitest';
import { useRandom } from '../../src/core/chance.ts';
import { getStoreMoneyBaseNum } from '../../src/core/economy.ts';
import { decodeNum, decodeTagNum, encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { UserData } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import { Sprite } from '../../src/engine/sprite.ts';
import { EventTab } from '../../src/events/shared/eventTab.ts';
import { GiftCard } from '../../src/events/shared/giftCard.ts';
import { draw } from '../../src/events/stones/tarotDraws.ts';
import { type Answer, usePayments } from '../../src/store/orders/payments.ts';
import type { Button } from '../../src/ui/button.ts';
import { RewardRow } from '../../src/ui/rewardRow.ts';
import { startGame } from '../startGame.ts';

const NOW = new Date(2026, 5, 10, 12).getTime();
const MINUTE = 60 * 1000;
const STONE = 1041;
const POINT = 1023;

afterEach(() => usePayments());

function* allOf<N extends Node>(node: Node, kind: new (...args: never[]) => N): Generator<N> {
  if (!node.active) return;
  if (node instanceof kind) yield node;
  for (const child of node.children) yield* allOf(child, kind);
}

interface Start {
  points?: number;
  layers?: number;
  free?: number;
  paid?: number;
  user?: Partial<UserData>;
  cantPay?: boolean;
}

/** Starts the game and opens the event in its last minute. */
function begin({ points = 0, layers = 0, free = 0, paid = 0, user = {}, cantPay = false }: Start = {}) {
  const [q, cz, draws] = [layers, paid, free].map(encodeNum);
  const actZS = { start: NOW - 4319 * MINUTE, end: NOW + MINUTE, lcGeted: [], q, cz, free: draws };
  const items = points ? [{ id: POINT, num: encodeNum(points) }] : [];
  const bag = { items, boxs: [], activity: [], equips: [] };
  const userData = { stage: 260, bestStage: 260, bag, actZS, diamond: encodeNum(0), ...user };
  const world = startGame({ now: NOW, save: { userData }, settings: { payGame: true, cantPay } });
  const { Main, PlayerInfo, game, seconds } = world;
  seconds(1);
  Main.open('pvpZS');
  seconds(1);
  const event = () => PlayerInfo.userData.actZS!;
  return Object.assign(world, {
    user: PlayerInfo.userData,
    layers: () => decodeNum(event().q),
    free: () => decodeNum(event().free),
    all: <N extends Node>(kind: new (...args: never[]) => N) => [...allOf(game.pvpZS!, kind)],
    turn(page: number) {
      [...allOf(game.pvpZS!, EventTab)].at(page)!.tapped();
      seconds(1);
    },
    press(name: string) {
      (game.pvpZS!.find(name) as Button).tapped();
      seconds(1);
    },
  });
}

const buttons = (rows: readonly RewardRow[]) => rows.map(({ button }) => button).filter(({ active }) => active);

it('six layers are sold one after another, first for points and then for money', () => {
  const { all, held, layers, seconds, game, tap } = begin({ points: 150 });
  for (const [index, price] of ['38积分', '48积分', '58积分', '6元', '30元', '45元'].entries()) {
    const open = buttons(all(RewardRow));
    expect(open.map(({ text }) => text)).toEqual([price]);
    // A quick second tap must not buy the next layer.
    open[0].tapped();
    open[0].tapped();
    seconds(2);
    if (game.getGiftItem) tap(game.getGiftItem.find('getBtn')!);
    seconds(3);
    expect([layers(), held(STONE)]).toEqual([index + 1, 5 * (index + 1)]);
  }
  expect([buttons(all(RewardRow)), held(POINT)]).toEqual([[], 150 - 144]);
});

it('a player with too few points can’t buy a layer', () => {
  const { all, held, layers, tips } = begin({ points: 30, layers: 1 });
  buttons(all(RewardRow))[0].tapped();
  expect([tips, layers(), held(POINT), held(STONE)]).toEqual([['积分不足'], 1, 30, 0]);
});

it('a layer can’t be ordered again until the first order is answered', () => {
  const answers: Answer[] = [];
  usePayments({ pay: (_, answer) => void answers.push(answer), recall() {} });
  const { all, held, layers, seconds, tips } = begin({ layers: 3 });
  for (let taps = 0; taps < 2; taps++) {
    buttons(all(RewardRow))[0].tapped();
    seconds(3);
  }
  expect([answers.length, tips]).toEqual([1, ['等待订单生成中']]);
  answers[0](true);
  expect([layers(), held(STONE)]).toEqual([4, 5]);
});

it('a payment for the large offer also unlocks the tiers, and brings a free draw for each ten yuan', () => {
  const { all, held, free, press, seconds, game, tap, turn } = begin();
  turn(2);
  press('buyBtn');
  seconds(1);
  tap(game.getGiftItem!.find('getBtn')!);
  seconds(3);
  expect([held(STONE), free()]).toEqual([60, 64]);
  turn(1);
  for (let tiers = 5; tiers > 0; tiers--) {
    const open = buttons(all(RewardRow));
    expect(open.length).toBe(tiers);
    open[0].tapped();
    seconds(2);
  }
  expect(held(STONE)).toBe(60 + 2 + 4 + 6 + 8 + 10);
});

it('the window shows no offers for money where nothing can be bought', () => {
  const { all } = begin({ cantPay: true, paid: 700 });
  expect([all(EventTab).length, all(RewardRow).length]).toEqual([2, 3]);
});

it.each<[button: string, start: Start, left: Start]>([
  ['oneBtn', { points: 9 }, { points: 9 }],
  ['oneBtn', { points: 10 }, {}],
  ['oneBtn', { points: 10, free: 1 }, { points: 10 }],
  ['tenBtn', { points: 99, free: 9 }, { points: 99, free: 9 }],
  ['tenBtn', { points: 100, free: 5 }, { free: 5 }],
  ['tenBtn', { points: 100, free: 12 }, { points: 100, free: 2 }],
])('a tap on %s with %j leaves %j', (button, start, left: { points?: number; free?: number }) => {
  const { all, held, free, press, seconds, tips, turn, user } = begin(start);
  const played = user.achievement.onLine;
  turn(-1);
  press(button);
  if (button === 'oneBtn') all(GiftCard)[4].tapped();
  seconds(2);
  const { points = 0, free: draws = 0 } = left;
  expect([held(POINT), free()]).toEqual([points, draws]);
  const refused = points === start.points && draws === (start.free ?? 0);
  expect(tips.includes('积分不足')).toBe(refused);
  expect(user.achievement.onLine - played >= 30).toBe(!refused);
});

it('a draw is paid when the player chooses a card; that card shows the prize, the others show the remaining prizes', () => {
  const { all, held, press, seconds, turn } = begin({ points: 20 });
  turn(-1);
  press('oneBtn');
  turn(0);
  turn(-1);
  all(GiftCard)[1].tapped();
  expect(held(POINT)).toBe(20);
  press('oneBtn');
  useRandom(() => 0.85);
  all(GiftCard)[1].tapped();
  expect([held(POINT), held(1039)]).toEqual([10, 2]);
  all(GiftCard)[2].tapped();
  seconds(2);
  const faces = all(GiftCard).map((card) => [...allOf(card, Sprite)].map(({ picture }) => picture));
  const shown = faces.map((pictures) => pictures.find((picture) => /^tarot\/\d/.test(picture)));
  expect([shown[1], new Set(shown).size, held(POINT)]).toEqual(['tarot/4', 6, 10]);
});

/** Random numbers at the limits between the cards. */
const BOUNDS = [0.299, 0.3, 0.499, 0.5, 0.699, 0.7, 0.799, 0.8, 0.899, 0.9];

it('ten draws grant their prizes at once, with the displayed odds', () => {
  const { held, user } = begin({ free: 10, user: { pvpData: { lv: encodeTagNum('lv', 0) } as UserData['pvpData'] } });
  const goal = NumMath.add(user.money, NumMath.multi(getStoreMoneyBaseNum(), 150));
  const chances = [...BOUNDS];
  useRandom(() => chances.shift()!);
  expect(draw(10)!.gains.length).toBe(6);
  expect([STONE, 1025, 1009, 1039, 1029].map((id) => held(id))).toEqual([1, 2, 2, 4, 0]);
  expect(NumMath.numToString(user.money)).toBe(NumMath.numToString(goal));
  // The first 5 of the 10 points of experience raise the level, the other 5 are kept.
  expect([user.pvpData.lv, user.pvpData.exp].map(decodeTagNum)).toEqual([1, 5]);
});

it('players at the highest match level get diamonds instead of match experience', () => {
  const { user } = begin({ free: 1, user: { pvpData: { lv: encodeTagNum('lv', 99) } as UserData['pvpData'] } });
  useRandom(() => 0.6);
  draw(1);
  expect(decodeNum(user.diamond)).toBe(100);
});

it('the window closes when the event ends, and can’t be opened again', () => {
  const { Main, game, seconds, tips } = begin();
  seconds(60);
  Main.open('pvpZS');
  expect([game.pvpZS, tips.filter((text) => text === '抱歉，活动已过期').length]).toEqual([undefined, 2]);
});
