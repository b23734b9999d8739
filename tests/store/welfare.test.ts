/*
 * Checks the welfare page of the store: drawing cannons, its priced cards, and the exchange of
 * points for goods. `begin` starts a game with a given purse and board, opens the page and
 * collects its cards and exchange rows in page order, so tests address them by index. Most tests
 * press a button and compare the purse and the board with what they were before. Some start a
 * second game from the same storage, to see what was saved or what happened while the game was
 * closed.
 */
import { expect, it } from 'vitest';
import { getStoreMoneyBaseNum } from '../../src/core/economy.ts';
import { decodeNum, encodeNum, encodeTagNum, ZERO } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { StarCannonRecord, UserData } from '../../src/core/records.ts';
import { exchangeOffers } from '../../src/data/exchange.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { ExchangeRow } from '../../src/store/exchangeRow.ts';
import { OfferCard } from '../../src/store/offerCard.ts';
import type { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

/**
 * Item ids in the bag. A single draw takes one ticket and ten draws take ten.
 */
const [TICKET, POINTS, BREAD, PASS_CARD] = [1008, 1023, 1012, 1017];
const EMPTY_BOARD = { light: 0, shadow: 0 };

/**
 * What a test wants to differ from the default game. Without `payGame`, draws are paid with
 * videos. `held` maps item ids to counts, and `cannons` sets how many stand in each of the two
 * rooms.
 */
interface Start {
  payGame?: boolean;
  cantPay?: boolean;
  held?: Record<number, number>;
  record?: Partial<UserData>;
  cannons?: Partial<typeof EMPTY_BOARD>;
}

/**
 * Searches depth first and does not look inside a match, so the result keeps the order of the
 * page.
 */
const allOf = <T extends Node>(kind: new (...args: never[]) => T, node: Node): T[] =>
  node.children.flatMap((child) => (child instanceof kind ? [child] : allOf(kind, child)));

/**
 * `record` is spread last, so it overrides the defaults, including the whole `bag` that was built
 * from `held`.
 */
function begin({ payGame = false, cantPay = false, held = {}, record = {}, cannons = {} }: Start = {}) {
  const items = Object.entries(held).map(([id, num]) => ({ id: Number(id), num: encodeNum(num) }));
  const { light, shadow } = { ...EMPTY_BOARD, ...cannons };
  // The callback makes a new object for each place, so merging or removing one cannon can't change
  // the others.
  const row = (length: number) => Array.from({ length }, () => ({ lv: 1 }));
  const world = startGame({
    settings: { payGame, cantPay },
    save: {
      userData: {
        stage: 129,
        bestStage: 129,
        diamond: encodeNum(1000),
        gem: ZERO,
        chou: { version: 1, num: ZERO, geted: [] },
        bag: { items, boxs: [], activity: [], equips: [] },
        ...record,
      },
      boxData: { haveBoxType1: row(light), haveBoxType2: row(shadow) },
    },
  });
  world.seconds(1);
  const { PlayerInfo, Store, game, stage, seconds } = world;
  Store!.show('welfare');
  seconds(2);
  const page = stage.root.find('welfarePage')!;
  const { userData, boxData } = PlayerInfo;
  // `user` and `state` read the live save, while `cards` and `rows` are collected once, when the
  // page has opened.
  return Object.assign(world, {
    user: userData,
    cards: allOf(OfferCard, page),
    rows: allOf(ExchangeRow, page),
    window: (name: 'getItemNode' | 'fragmentChoice') => game[name],
    owned: () => [...boxData.haveBoxType1, ...boxData.haveBoxType2].map(({ lv }) => lv),
    press(button: Button) {
      button.tapped();
      seconds(1);
    },
    // Copies plain numbers, so an earlier result stays unchanged and can be compared with a later
    // one.
    state: () => ({
      diamonds: decodeNum(userData.diamond),
      tickets: world.held(TICKET),
      points: world.held(POINTS),
      one: userData.onePaoTime,
      ten: userData.tenPaoTime,
      event: decodeNum((userData.chou as { num: string }).num),
      cannons: boxData.haveBoxType1.length + boxData.haveBoxType2.length,
    }),
  });
}

const crazy = { creazyType: { date: new Date(2026, 5, 10, 11, 59).getTime(), type: 2 as const } };

// `draw` is the index of the card: 0 draws one cannon, 1 draws ten. The rows fix the order of
// payment: the free draw leaves the tickets alone, a ticket goes before diamonds, and in the video
// edition a ticket replaces the video but still uses up one of the day's draws. `onePaoFreeTime`
// is the number of seconds until the next free draw, so 99 rules that out.
it.each<[how: string, start: Start, draw: 0 | 1, changes: Partial<Record<string, number>>]>([
  ['free', { payGame: true, held: { [TICKET]: 3 } }, 0, { cannons: 1, event: 1 }],
  ['a ticket', { payGame: true, held: { [TICKET]: 3 }, record: { onePaoFreeTime: 99 } }, 0, { tickets: -1 }],
  ['diamonds', { payGame: true, record: { onePaoFreeTime: 99 } }, 0, { diamonds: -40 }],
  ['a video', {}, 0, { one: -1 }],
  ['a video in the crazy state', { record: crazy }, 0, { one: -1, cannons: 3 }],
  ['a ticket instead of a video', { held: { [TICKET]: 1 } }, 0, { one: -1, tickets: -1 }],
  ['ten for diamonds', { record: crazy }, 1, { diamonds: -200, ten: -1, cannons: 10, event: 10 }],
  ['ten in the pay edition', { payGame: true }, 1, { diamonds: -400, ten: -1, cannons: 10, event: 10 }],
  ['ten for tickets', { held: { [TICKET]: 12 } }, 1, { tickets: -10, ten: -1, cannons: 10, event: 10 }],
])('draws cannons: %s', (_, start, draw, changes) => {
  const world = begin(start);
  const before = world.state();
  world.press(world.cards[draw].button);
  // Unless a row says otherwise, a draw adds one cannon and one event point. Keys that are not
  // listed must stay the same. A video in the crazy state thus means three cannons, but still one
  // event point.
  const wanted: Record<string, number> = { cannons: 1, event: 1, ...changes };
  const after = Object.entries(before).map(([key, value]) => [key, value + (wanted[key] ?? 0)]);
  expect(world.state()).toEqual(Object.fromEntries(after));
  expect(world.window('getItemNode')).toBeDefined();
  // The board starts empty, so all cannons come from the draw. Ten draws hold exactly one of level
  // 12 and a single draw holds none, which is why `draw` doubles as the expected number.
  const best = world.owned().filter((lv) => lv === 12);
  expect(best.length).toBe(draw);
  expect(world.owned().every((lv) => lv === 12 || (lv >= 5 && lv <= 10))).toBe(true);

  // A fresh game from the same storage shows that both the payment and the cannons were saved.
  const { PlayerInfo, seconds } = startGame({ storage: world.storage });
  seconds(1);
  expect(decodeNum(PlayerInfo.userData.diamond)).toBe(world.state().diamonds);
  expect(PlayerInfo.boxData.haveBoxType1.length + PlayerInfo.boxData.haveBoxType2.length).toBe(world.state().cannons);
});

/** A running super month card. */
const SUPER = { have: [0, 1], start: [0, new Date(2026, 5, 1).getTime()], todyGet: [0, 0] };

// The last card opens at stage 191, so a best stage of 190 is enough. With `cantPay` the cards
// that cost money disappear, but a player who already has the super card can still collect its 500
// diamonds.
it.each<[Start, string[]]>([
  [{}, ['免费', '200', '第191关解锁']],
  [{ record: { bestStage: 190 } }, ['免费', '200', '观看视频次数30次']],
  [{ payGame: true, cantPay: true }, ['免费', '400']],
  [{ payGame: true, cantPay: true, record: { yk: SUPER } }, ['免费', '400', '领取500钻石']],
  [{ payGame: true }, ['免费', '400', '30元', '118元', '6元', '第191关解锁']],
  [{ payGame: true, record: { bestStage: 190 } }, ['免费', '400', '30元', '118元', '6元', '30元']],
])('asks for money only where something can be bought: %o', (start, prices) => {
  const { cards } = begin(start);
  expect(cards.filter(({ live }) => live).map(({ button }) => button.text)).toEqual(prices);
});

const FULL = '合成室放不下了，请合成后购买!';

// The first three draws would each bring one room to 80 cannons: 79 + 1, 77 + 3 in the crazy
// state, and 70 + 10. They are refused although the other room is empty. A ticket does not get
// round the daily limit, and 199 diamonds are one short of the price.
it.each<[Start, draw: 0 | 1, reason: string]>([
  [{ cannons: { light: 79 } }, 0, FULL],
  [{ cannons: { shadow: 77 }, record: crazy }, 0, FULL],
  [{ cannons: { shadow: 70 } }, 1, FULL],
  [{ record: { onePaoTime: 0 }, held: { [TICKET]: 1 } }, 0, '今日次数已用完'],
  [{ record: { tenPaoTime: 0 } }, 1, '今日次数已用完'],
  [{ record: { diamond: encodeNum(199) } }, 1, '钻石不足！'],
])('draws nothing and takes nothing: %o', (start, draw, reason) => {
  const world = begin(start);
  const before = world.state();
  world.press(world.cards[draw].button);
  expect(world.tips.at(-1)).toBe(reason);
  expect(world.state()).toEqual(before);
});

it('offers a free draw every 24 hours, including time while the game is closed', () => {
  const { storage, cards, press, user } = begin({ payGame: true });
  press(cards[0].button);
  expect(cards[0].button.text).toBe('40');
  // The countdown starts at 24 * 3600 = 86400 seconds, and a second has passed since the tap.
  expect(user.onePaoFreeTime).toBeGreaterThan(86390);
  // By one o'clock on the next day the countdown has run out without any ticks, and it stops at 0
  // instead of going negative.
  const later = startGame({ storage, settings: { payGame: true }, now: new Date(2026, 5, 11, 13).getTime() });
  later.seconds(2);
  expect(later.PlayerInfo.userData.onePaoFreeTime).toBe(0);
});

it('gives a pass card for thirty videos', () => {
  // 31 videos pay for one card and leave 1, so the second press fails. Stage 190 is needed because
  // the card is locked before.
  const { cards, press, held, user, tips } = begin({ record: { bestStage: 190, adForZhanling: 31 } });
  const { button } = cards.at(-1)!;
  press(button);
  press(button);
  expect([held(PASS_CARD), user.adForZhanling]).toEqual([1, 1]);
  expect(tips).toContain('购买成功，可以去进阶战令了');
  expect(tips.at(-1)).toBe('观看视频次数不足');
});

it('exchanges points for all goods of a pack, as long as there are enough points', () => {
  const { rows, press, held, user, tips } = begin({ held: { [POINTS]: 99 } });
  // Taken before the purchase. It is the least that the player must own afterwards, as the check
  // below asks for this amount or more.
  const most = NumMath.add(user.money, NumMath.multi(getStoreMoneyBaseNum(), 2000));
  const { button } = rows[2];
  press(button);
  press(button);
  // The pack costs 50 points, so 49 are left after the first press and the second is refused. The
  // one purchase is also counted in `jifenXG`.
  expect([held(POINTS), held(BREAD), decodeNum(user.gem), user.jifenXG]).toEqual([49, 5, 20000, { cl: 1 }]);
  expect(NumMath.numCompare(user.money, most)).toBeGreaterThanOrEqual(0);
  expect(tips).toEqual(['活动积分不足！']);
});

it('exchanges points for star cannons', () => {
  const { rows, press, PlayerInfo, held } = begin({ held: { [POINTS]: 200 } });
  // Ten exchanges at 20 points each use up the 200 points exactly.
  for (let i = 0; i < 10; i++) press(rows[4].button);
  const { haveBoxType1, haveBoxType2 } = PlayerInfo.boxData;
  const cannons = [...haveBoxType1, ...haveBoxType2];
  expect([held(POINTS), cannons.length]).toEqual([0, 10]);
  for (const { lv, d } of cannons) {
    expect(lv >= 13 && lv <= 18).toBe(true);
    expect([1, 2, 3, 4, 5]).toContain(decodeNum((d as StarCannonRecord).star));
  }
});

it('exchanges points for a chosen fragment only if the player can use it', () => {
  const { Main, user, held, tips, press, seconds, tap, window } = begin({
    held: { [POINTS]: 30 },
    record: { bestStage: 249 },
  });
  const [offer] = exchangeOffers;
  // The last two digits of a fragment id are the id of its skill: 8011 belongs to skill 11 and
  // 8006 to skill 6.
  const ids = (offer.gives as { choice: number[] }).choice;
  Main.open('fragmentChoice', offer, ids);
  seconds(1);
  const part = <T>(name: string) => window('fragmentChoice')!.find(name) as T;
  const ask = () => press(part<Button>('okBtn'));
  /** Taps the name of a fragment, which works like a tap on its picture. */
  const choose = (id: number) => tap(allOf(Label, part<Node>('candidates').children[ids.indexOf(id)]).at(-1)!);
  ask();
  choose(8011);
  ask();
  // Stage 251 is the next one after the best, so 250 unlocks the exchange. From here on the
  // refusal depends on the fragment alone.
  user.bestStage = 250;
  user.pvpData.skillHave.push(11);
  ask();
  user.pvpData.skillSuip[13] = encodeTagNum('sp', 25);
  choose(8013);
  ask();
  expect(held(POINTS)).toBe(30);
  // Four refusals have cost nothing. This choice is neither owned nor complete, so it takes 15
  // points and adds one fragment without any message.
  choose(8006);
  ask();
  expect(held(POINTS)).toBe(15);
  expect(user.pvpData.skillSuip[6]).toBe(encodeTagNum('sp', 1));
  expect(tips).toEqual(['请点击选择兑换目标', '第251关解锁', '您已拥有该技能', '您的碎片已经足够合成']);
});
