import { expect, it } from 'vitest';
import { decodeNum, decodeTagNum, encodeNum } from '../../src/core/encoding.ts';
import { grant } from '../../src/core/gains.ts';
import { drawFragments } from '../../src/core/matchFragments.ts';
import type { BagEntry, UserData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { useItem } from '../../src/shell/items/itemUses.ts';
import type { Button } from '../../src/ui/button.ts';
import type { Popup } from '../../src/ui/popup.ts';
import type { Stepper } from '../../src/ui/stepper.ts';
import { startGame } from '../startGame.ts';

type Held = Record<number, number>;

/** Starts a game in which the player has these items. Chests have ids from 2000 on. */
function begin(held: Held = {}, record: Partial<UserData> = {}, payGame = false) {
  const entries = Object.entries(held).map(([id, num]) => ({ id: Number(id), num: encodeNum(num) }));
  const bag = {
    items: entries.filter(({ id }) => id < 2000),
    boxs: entries.filter(({ id }) => id > 2000),
    activity: [],
    equips: [{ id: 4201, num: encodeNum(2), lv: 'a3' }],
  };
  const userData = { bestStage: 60, stage: 60, bag, ...record };
  const world = startGame({ save: { userData }, settings: { payGame } });
  world.seconds(2);
  const { Main, PlayerInfo, seconds, tap } = world;
  const find = (name: string) => Main.node.find('windows')!.find(name)!;
  return Object.assign(world, {
    find,
    userData: PlayerInfo.userData,
    diamonds: () => decodeNum(PlayerInfo.userData.diamond),
    tapAt(name: string) {
      tap(find(name));
      seconds(1);
    },
    /** Opens the details of an item from the bag. */
    look(id: number) {
      Main.open('bagNode');
      seconds(0.5);
      Main.open('itemDetailsNode', id);
      seconds(0.5);
    },
    more(times: number) {
      for (let i = 0; i < times; i++) (find('count') as Stepper).more();
    },
  });
}

it('fragments of skills and technologies have a description', () => {
  const { Main, seconds, find, game } = begin();
  const texts = [8005, 9001].map((id) => {
    Main.open('itemDetailsNode', id);
    seconds(1);
    const shown = ['name', 'desc'].map((name) => (find(name) as Label).text);
    game.itemDetailsNode!.close();
    seconds(1);
    return shown;
  });
  expect(texts[0]).toEqual(['陷害', '给对方增加1个BOSS，非库存，冷却时间40秒']);
  expect(texts[1][1]).toMatch(/[0-9]+.*，每级叠[加乘]$/);
});

it('the bag lists items by tab, and points only in the pay edition', () => {
  for (const [payGame, sizes] of [
    [false, [4, 2, 1]],
    [true, [5, 3, 1]],
  ] as const) {
    const { Main, find, game, seconds } = begin({ 1002: 3, 1999: 1, 2001: 1 }, { suiPian: encodeNum(7) }, payGame);
    Main.open('bagNode');
    seconds(0.5);
    const { tabs } = game.bagNode as Popup;
    const shown = sizes.map((_, tab) => {
      tabs!.choose(tab);
      return (find('list') as unknown as { items: unknown[] }).items.length;
    });
    tabs!.choose(0);
    expect(shown).toEqual(sizes);
  }
});

it.each([
  {
    id: 1013,
    held: 3,
    user: { doubleMoney: 86_400 },
    more: 1,
    left: 1,
    gained: ({ userData }) => userData.doubleMoney! / 3600 > 71.9,
  },
  { id: 1019, held: 2, left: 1, gained: ({ PlayerInfo }) => PlayerInfo.boxData.haveBoxType1.some(({ lv }) => lv > 30) },
  { id: 1020, held: 1, left: 0, gained: ({ PlayerInfo }) => PlayerInfo.boxData.haveBoxType2.some(({ lv }) => lv > 30) },
  { id: 1030, held: 200, left: 0, gained: ({ held }) => held(1007) > 100 && held(1032) > 10 && held(1015) < 9 },
  { id: 1035, held: 120, left: 21, gained: ({ held }) => held(1028) === 1 },
  {
    id: 1040,
    held: 30,
    left: 0,
    gained: ({ userData }) =>
      userData.bag.equips.reduce((sum, book) => sum + decodeNum((book as BagEntry).num), 0) === 32,
  },
  { id: 2002, held: 9, more: 20, left: 0, gained: ({ held }) => held(1016) >= 9 },
  {
    id: 1025,
    held: 5,
    left: 0,
    gained: ({ userData: { pvpData } }) =>
      [pvpData.skillSuip, pvpData.bdSuip].flatMap(Object.values).reduce((sum, num) => sum + decodeTagNum(num), 0) ===
      65,
  },
] as {
  id: number;
  held: number;
  user?: Partial<UserData>;
  more?: number;
  left: number;
  gained(world: ReturnType<typeof begin>): boolean;
}[])('using item $id grants what its description says', ({ id, held, user, more = 0, left, gained }) => {
  const world = begin({ [id]: held }, user);
  world.look(id);
  world.more(more);
  world.tapAt('use');
  expect([world.held(id), gained(world), world.game.itemDetailsNode]).toEqual([left, true, undefined]);
});

it('99 hearts become a token, if the player still has them', () => {
  const { look, tapAt, held, game, Global, seconds } = begin({ 1015: 198 });
  for (const lost of [0, 1]) {
    look(1015);
    tapAt('use');
    tapAt('confirm');
    expect(game.tokenChoice).toBeDefined();
    tapAt('demon');
    if (lost) Global.useBagItemById('items', 1015, lost);
    tapAt('confirm');
    if (!lost) tapAt('getBtn');
    seconds(2);
  }
  expect([held(1015), held(1020), game.tokenChoice]).toEqual([98, 1, undefined]);
});

it.each([
  [1019, 1, ['兑换成功']],
  [1025, 8000, ['碎片已经全部集齐！', '多余的碎片兑换成']],
  [1025, 3, ['技能和科技已集齐，兑换成150钻石']],
] as const)('using item %i shows what it has become, with %i pieces', (id, count, texts) => {
  const { game, seconds } = begin({ [id]: 9000 });
  if (count === 3) grant(drawFragments(9000));
  useItem(id, count);
  seconds(1);
  const textOf = (node: Node): string => (node instanceof Label ? node.text : node.children.map(textOf).join('\n'));
  for (const text of texts) expect(textOf(game.getGiftItem!)).toContain(text);
});

it('reading books adds the same online time for any number of books', () => {
  const { userData } = begin({ 1040: 9 });
  const before = userData.achievement.onLine;
  useItem(1040, 9);
  expect(userData.achievement.onLine - before).toBe(10);
});

it('a pass card is kept until a season can use it', () => {
  const { look, tapAt, held, find, userData } = begin({ 1017: 2 });
  look(1017);
  expect((find('use') as Button).text).toBe('第191关解锁');
  tapAt('use');
  // Using it without the window fails as well.
  useItem(1017, 1);
  expect([held(1017), userData.zhanling.jinJie]).toEqual([2, 0]);
  userData.bestStage = 190;
  useItem(1017, 1);
  expect([held(1017), userData.zhanling.jinJie]).toEqual([1, 1]);
  // The second card has to wait for the next season.
  useItem(1017, 1);
  expect(held(1017)).toBe(1);
});

it('items can only be used from the bag', () => {
  const { Main, find, seconds } = begin({ 1030: 5 });
  Main.open('itemDetailsNode', 1030);
  seconds(0.5);
  expect(find('use').live).toBe(false);
});

it('purchases are limited by money and by the day, and both are checked again when the player pays', () => {
  const { Main, find, held, diamonds, more, seconds, tap, tapAt, userData, Global, game } = begin(
    {},
    { bestStage: 150, diamond: encodeNum(420), dayXianGou: { 1011: 5 } },
  );
  const sell = () => {
    Main.open('buyItem', 1011);
    seconds(0.5);
  };
  sell();
  more(9);
  Global.diamondChange(-200);
  tapAt('use');
  expect([held(1011), diamonds(), game.buyItem !== undefined]).toEqual([0, 220, true]);
  (find('count') as Stepper).less();
  const button = find('use');
  tap(button);
  tap(button);
  expect([held(1011), diamonds(), userData.dayXianGou[1011]]).toEqual([4, 20, 9]);
  seconds(1);

  Global.diamondChange(500);
  sell();
  more(3);
  tapAt('use');
  expect([held(1011), diamonds(), userData.dayXianGou[1011]]).toEqual([5, 470, 10]);
  sell();
  expect(game.buyItem).toBeUndefined();
});

it.each([
  [1002, 15_000, 150],
  [1006, 15_000, 5],
  [1039, 15_000, 99],
] as const)('item %i can be bought with a balance of %i, at most %i times', (id, balance, count) => {
  const { Main, held, more, seconds, tapAt } = begin(
    { 1023: balance },
    { bestStage: 999, diamond: encodeNum(balance) },
  );
  Main.open('buyItem', id);
  seconds(0.5);
  more(200);
  tapAt('use');
  expect(held(id)).toBe(count);
});

it('items with a price in points are paid in points', () => {
  const { Main, held, diamonds, more, seconds, tapAt, userData } = begin(
    { 1023: 12 },
    { bestStage: 999, diamond: encodeNum(50) },
  );
  Main.open('buyItem', 1039);
  seconds(0.5);
  more(5);
  tapAt('use');
  expect([held(1039), held(1023), diamonds(), userData.costjf]).toEqual([2, 2, 50, 10]);
});

it('the hint about missing items leads to the store', () => {
  const { Main, bottom, seconds, tapAt } = begin();
  let left = false;
  Main.open('itemNotEnough', '道具不足', 'welfare', () => {
    left = true;
  });
  seconds(0.5);
  tapAt('goBtn');
  expect([left, bottom.nowPage, Main.covered]).toEqual([true, PAGE.store, false]);
});
