/*
 * Checks the draws of the lucky house, both through the rule functions and through taps in its
 * window. A helper starts a game with chosen items and user data and adds shortcuts for reading
 * the purse and using the window. A draw returns either a list of gains or a text with the reason
 * for its refusal, and it changes the live user data right away. The tests therefore compare
 * amounts before and after, for the four tabs with their different currencies, limits and
 * guaranteed prizes.
 */
import { expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { pick, useRandom } from '../../src/core/chance.ts';
import { decodeNum, decodeTagNum, encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { luckyPrizes } from '../../src/data/luckyHouse.ts';
import { matchSkills, matchTechs } from '../../src/data/matchSkills.ts';
import { costOf, draw, type LuckyTab } from '../../src/modes/lucky/luckyDraws.ts';
import type { Button } from '../../src/ui/button.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { startGame } from '../startGame.ts';

const HEART = 1015;
const TOKENS = [1019, 1020];

/**
 * Items are given as plain amounts by id, and record overrides single fields of the user data.
 * Passing false for payGame starts the video edition. The find and tapAt helpers need the window,
 * so enter has to be called first.
 */
function begin(held: Record<number, number> = {}, record: Partial<UserData> = {}, payGame = true) {
  const items = Object.entries(held).map(([id, num]) => ({ id: Number(id), num: encodeNum(num) }));
  const bag = { items, boxs: [], activity: [], equips: [] };
  const userData = { bestStage: 300, stage: 300, diamond: encodeNum(0), bag, ...record };
  const world = startGame({ save: { userData }, settings: { payGame } });
  world.seconds(1);
  const { Main, PlayerInfo, game, seconds, tap } = world;
  const user = PlayerInfo.userData;
  return Object.assign(world, {
    user,
    diamonds: () => decodeNum(user.diamond),
    find: (name: string) => game.zhanbu!.find(name)!,
    enter(tab?: LuckyTab) {
      Main.open('zhanbu', tab);
      seconds(1);
    },
    tapAt(name: string) {
      tap(game.zhanbu!.find(name)!);
      seconds(2);
    },
  });
}

/** Draws prizes and returns their amounts by item id; 0 stands for diamonds. */
function drawn(tab: LuckyTab, times: 1 | 10): Map<number, number> {
  const gains = draw(tab, times);
  if (typeof gains === 'string') throw new Error(gains);
  // A Map keeps one amount per id, the last one it gets, so the sums built from it rely on draw
  // combining equal items.
  return new Map(gains.map((gain) => (gain.kind === 'item' ? [gain.id, gain.num] : [0, Number(gain.num)])));
}

it.each(Object.entries(luckyPrizes))('the prizes of %s are drawn with the displayed odds', (_, prizes) => {
  // The fixed seed makes the picks the same on every run, so the tolerance below can't fail by
  // chance.
  useRandom(createRandom(7));
  const picks = 200_000;
  const shares = prizes.map(({ share }) => share);
  expect(shares.reduce((sum, share) => sum + share)).toBeCloseTo(100);
  const counts = shares.map(() => 0);
  for (let i = 0; i < picks; i++) counts[pick(shares)]++;
  for (const [index, share] of shares.entries()) {
    const expected = (picks * share) / 100;
    // A prize with a share of 1 % is expected 2,000 times and may be off by about 201, which is
    // 4.5 times the square root of 2,000.
    expect(Math.abs(counts[index] - expected)).toBeLessThan(4.5 * Math.sqrt(expected));
  }
});

it('ten draws give one heart and at most one token, but none while locked; single draws give no tokens', () => {
  const { user } = begin({ 1021: 1_000_000 });
  // Make tokens very likely, so that only the rules keep them from being drawn.
  const prizes = luckyPrizes.choujiangquan;
  const shares = prizes.map(({ share }) => share);
  for (const prize of prizes) if (TOKENS.includes(prize.id)) prize.share = 10_000;
  try {
    for (let i = 0; i < 300; i++) {
      const locked = i % 3 === 0;
      // While xinwuBase exists, tokens are locked and each draw lowers it. From 5 a single draw
      // leaves 4, and the ten draws then use it up and remove the field, still without a token. In
      // the other rounds the field is missing at first, the ten draws give one token, and the lock
      // is set to 190.
      if (locked) user.xinwuBase = 5;
      else delete user.xinwuBase;
      expect([...drawn('choujiangquan', 1).keys()].some((id) => TOKENS.includes(id))).toBe(false);
      expect(user.xinwuBase).toBe(locked ? 4 : undefined);
      const ten = drawn('choujiangquan', 10);
      const tokens = TOKENS.reduce((sum, id) => sum + (ten.get(id) ?? 0), 0);
      expect([ten.get(HEART), tokens]).toEqual([1, locked ? 0 : 1]);
      expect(user.xinwuBase).toBe(locked ? undefined : 190);
    }
  } finally {
    // The prize table is shared by the whole module, so the shares must be put back even after a
    // failure, or later tests would draw with the changed odds.
    for (const [index, prize] of prizes.entries()) prize.share = shares[index];
  }
});

// A refused draw returns the reason and takes nothing from the player.
it.each<[tab: LuckyTab, times: 1 | 10, held: Record<number, number>, record: Partial<UserData>, answer: string]>([
  ['chengPao', 1, {}, { diamond: encodeNum(199) }, '钻石不足！'],
  ['chengPao', 1, {}, { diamond: encodeNum(5000), todyZhanbu: 0 }, '今日次数已用完'],
  ['chengPao', 10, {}, { diamond: encodeNum(5000), todyZhanbu: 5 }, '剩余次数不足10次'],
  ['choujiangquan', 10, { 1021: 9 }, {}, '抽奖券不足！'],
  ['shenqi', 10, { 1031: 9 }, { diamond: encodeNum(1499) }, '资源不足！'],
  ['pvp', 10, { 1023: 99 }, {}, '积分不足！'],
])('a refused draw costs nothing: %s × %s', (tab, times, held, record, answer) => {
  const { user } = begin(held, record);
  // The text of the whole user data reveals any change, not just a payment. In the shenqi row 9
  // tickets and 1,499 diamonds are refused together, so tickets don't lower the price in diamonds.
  const before = JSON.stringify(user);
  expect(draw(tab, times)).toBe(answer);
  expect(JSON.stringify(user)).toBe(before);
});

it('a draw is paid, granted and saved immediately, and taps during its animation are ignored', () => {
  const { enter, tap, find, frames, user, held, diamonds, storage } = begin({}, { diamond: encodeNum(2000) });
  enter();
  tap(find('ten'));
  tap(find('ten'));
  tap(find('one'));
  frames(1);
  // One frame after the taps the first draw of ten is already settled: 1,800 of the 2,000 diamonds
  // are gone and 40 daily draws are left. The other two taps changed nothing.
  expect([diamonds(), user.todyZhanbu, held(HEART)]).toEqual([200, 40, 1]);
  const drawnBag = JSON.stringify(user.bag);
  const after = startGame({ storage });
  after.seconds(1);
  const { diamond, todyZhanbu, bag } = after.PlayerInfo.userData;
  expect([decodeNum(diamond), todyZhanbu, JSON.stringify(bag)]).toEqual([200, 40, drawnBag]);
});

it('the next draw is possible after the player has taken the prizes', () => {
  const { enter, tapAt, game, tap, seconds, held } = begin({ 1021: 1 });
  enter('choujiangquan');
  tapAt('one');
  expect(held(1021)).toBe(0);
  tap(game.getGiftItem!.find('getBtn')!);
  seconds(2);
  // The window stays busy until the prizes are taken, and busy must be false again for another
  // draw.
  expect([game.getGiftItem, game.zhanbu?.busy]).toEqual([undefined, false]);
});

it('draws for relic crystals cost tickets before diamonds, and ten draws include 20 guaranteed crystals', () => {
  const { held, diamonds, user } = begin({ 1031: 11 }, { diamond: encodeNum(1500), xinwuBase: 50 });
  for (const left of [1, 0]) {
    // Eleven tickets pay for ten draws and then for a single one, while the 1,500 diamonds stay
    // untouched. With no ticket left, the next ten draws cost exactly those diamonds.
    const gains = draw('shenqi', left ? 10 : 1);
    if (left) expect(gains[3]).toMatchObject({ id: 1032, num: 20 });
    expect([held(1031), diamonds()]).toEqual([left, 1500]);
  }
  expect(costOf('shenqi', 10)).toEqual({ kind: 'diamond', num: 1500 });
  const crystals = held(1032);
  draw('shenqi', 10);
  expect(diamonds()).toBe(0);
  // The 29 crystals are the 20 guaranteed ones and at least nine more. Draws on this tab leave the
  // token lock at 50.
  expect([held(1032) >= crystals + 29, user.xinwuBase]).toEqual([true, 50]);
});

it('only missing fragments are drawn, and the player gets diamonds for the rest', () => {
  const all = Object.keys(matchSkills).map(Number);
  // The player owns every skill and all fragments except three of tech 9, which starts at 72 of
  // 75. The ten draws can therefore add no more than those three, as item 9009, and the rest is
  // paid in diamonds.
  const bdSuip = Object.fromEntries(
    Object.entries(matchTechs).map(([id, { fragments = 0 }]) => [
      id,
      encodeTagNum('sp', id === '9' ? fragments - 3 : fragments),
    ]),
  );
  const { user, held, diamonds } = begin({ 1023: 200 });
  Object.assign(user.pvpData, { skillHave: all, bdSuip });
  expect(draw('pvp', 10)).toEqual([
    { kind: 'item', id: 9009, num: 3 },
    { kind: 'diamond', num: 400 },
  ]);
  expect([decodeTagNum(user.pvpData.bdSuip[9]), diamonds(), held(1023)]).toEqual([75, 400, 100]);
  expect(draw('pvp', 10)).toBe('技能和科技已集齐，无法再抽取');
});

it('the video edition gives tickets once a day, and a fragment for each of ten videos', () => {
  const { enter, tapAt, game, tap, seconds, held, user, Main } = begin({}, {}, false);
  enter('pvp');
  expect([held(1021), (game.zhanbu!.find('tabs') as Tabs).chosen]).toEqual([5, 3]);
  expect((game.zhanbu!.find('ten') as Button).live).toBe(false);
  // One tap more than the daily limit. The eleventh may bring no prize window, so the button in it
  // is pressed only if the window is there, and the count stays at ten.
  for (let i = 0; i < 11; i++) {
    tapAt('one');
    if (game.getGiftItem) tap(game.getGiftItem.find('getBtn')!);
    seconds(3);
  }
  expect(user.pvpAdSuip).toBe(10);
  game.zhanbu!.close();
  seconds(1);
  Main.open('zhanbu');
  seconds(1);
  // The window opens on the tab where tickets are used.
  expect([held(1021), (game.zhanbu!.find('tabs') as Tabs).chosen]).toEqual([5, 1]);
});

it('tabs are locked until the player has unlocked their features', () => {
  const { enter, find, Global } = begin({}, { bestStage: 240 });
  Global.test = false;
  enter('shenqi');
  const tabs = find('tabs') as Tabs;
  // At stage 240 tabs 2 and 3 are still locked, so choosing them leaves tab 0 open, although the
  // window was asked for shenqi. Tab 1 is already unlocked.
  const chosen = [2, 3, 1].map((index) => {
    tabs.choose(index);
    return tabs.chosen;
  });
  expect(chosen).toEqual([0, 0, 1]);
});
