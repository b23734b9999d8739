import { expect, it, onTestFinished } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { SkinKind } from '../../src/core/records.ts';
import { SKINS } from '../../src/data/skins.ts';
import type { Node } from '../../src/engine/node.ts';
import type { Sprite } from '../../src/engine/sprite.ts';
import { skinPrice, wearSkin } from '../../src/store/skinRules.ts';
import { startGame } from '../startGame.ts';

function begin({ diamonds = 10000, points = 300, payGame = false, now = new Date(2026, 5, 10, 12).getTime() } = {}) {
  const game = startGame({
    now,
    settings: { payGame },
    save: {
      userData: {
        stage: 50,
        bestStage: 50,
        diamond: encodeNum(diamonds),
        bag: { items: [{ id: 1023, num: encodeNum(points) }], boxs: [], equips: [], activity: [] },
      },
    },
  });
  game.seconds(2);
  return game;
}

const picturesIn = (node: Node): string[] => [
  ...('picture' in node ? [(node as Sprite).picture] : []),
  ...node.children.filter(({ active }) => active).flatMap(picturesIn),
];

const SALE = Date.UTC(2021, 11, 28);

it.each([
  ['bg', 1, false, undefined, 'diamond', 2588],
  ['road', 4, false, undefined, 'diamond', 3880],
  ['road', 4, true, undefined, 'item', 388],
  ['stone', 3, true, SALE, 'item', 64],
  ['stone', 3, false, SALE, 'diamond', 640],
  ['stone', 4, false, SALE, 'diamond', 1280],
] as const)('the price of skin %s %i depends on edition and sale', (kind, skin, payGame, now, currency, num) => {
  begin({ payGame, now });
  expect(skinPrice(kind, skin)).toMatchObject({ kind: currency, num });
});

it('a skin is paid and put on in one save, and is kept after a restart', () => {
  const game = begin({ diamonds: 2600 });
  const { storage, PlayerInfo } = game;
  expect(wearSkin('fk', 2)).toBe('bought');
  expect(wearSkin('fk', 1)).toBe('unaffordable');
  expect(wearSkin('fk', 2)).toBe('worn');
  game.frames(1);
  expect(PlayerInfo.userData.pf.fk).toEqual({ use: 2, have: [0, 2] });

  const again = startGame({ storage });
  again.seconds(2);
  expect(decodeNum(again.PlayerInfo.userData.diamond)).toBe(12);
  expect(again.PlayerInfo.userData.pf.fk).toEqual({ use: 2, have: [0, 2] });
  expect(picturesIn(again.stage.root)).toContain('floor/4');
});

it('replaces invalid skins of a damaged save', () => {
  const game = startGame({ save: { userData: { pf: { bg: { use: 9 }, fk: { use: 1 } } as never } } });
  game.seconds(2);
  expect(picturesIn(game.stage.root)).toEqual(expect.arrayContaining(['page/sky', 'floor/2']));
  expect(wearSkin('fk', 0)).toBe('changed');
  expect(wearSkin('bg', 1)).toBe('unaffordable');
});

it('charges points for skins that cost points', () => {
  const { PlayerInfo } = begin({ payGame: true });
  expect(wearSkin('bg', 4)).toBe('bought');
  expect(wearSkin('bg', 3)).toBe('unaffordable');
  expect(decodeNum(PlayerInfo.userData.bag.items[0].num)).toBe(42);
  expect(decodeNum(PlayerInfo.userData.diamond)).toBe(10000);
});

it('sells skins that are reserved for a VIP level only from that level on, if there are VIP levels', () => {
  const reserved = SKINS.stone[1] as { vip?: number };
  onTestFinished(() => {
    delete reserved.vip;
  });
  reserved.vip = 5;
  const { PlayerInfo, Main, game, tap, seconds, tips } = begin({ payGame: true });
  Main.open('skin', 'stone');
  seconds(1);
  for (const name of ['skin1', 'buyBtn']) tap(game.skin!.find(name)!);
  expect([tips.at(-1), decodeNum(PlayerInfo.userData.diamond)]).toEqual(['该皮肤限定VIP5', 10000]);
  PlayerInfo.userData.vip.lv = 5;
  expect(wearSkin('stone', 1)).toBe('bought');
  begin();
  expect(wearSkin('stone', 1)).toBe('bought');
});

it.each<[SkinKind, string]>([
  ['bg', 'page/sky-1'],
  ['fk', 'floor/2'],
  ['road', 'road/14'],
  ['stone', 'stone/2'],
])('shows a skin of kind %s in the preview, and on the battlefield only after it is bought', (kind, picture) => {
  const game = begin();
  const { Main, PlayerInfo, stage } = game;
  const { diamond } = PlayerInfo.userData;
  /** Visits the shop and returns the pictures in its preview, and those on the battlefield afterwards. */
  const visit = (...taps: string[]) => {
    Main.open('skin', kind);
    game.seconds(1);
    const shop = game.game.skin!;
    for (const name of taps) {
      game.tap(shop.find(name)!);
      game.seconds(1);
    }
    const preview = picturesIn(shop.find('preview')!);
    shop.close();
    game.seconds(1);
    return { preview, worn: ['bgSp', 'pages'].flatMap((name) => picturesIn(stage.root.find(name)!)) };
  };
  const { preview, worn } = visit('skin1');
  expect(preview).toContain(picture);
  expect(worn).not.toContain(picture);
  expect(PlayerInfo.userData).toMatchObject({ diamond, pf: { [kind]: { use: 0, have: [0] } } });

  expect(visit('skin1', 'buyBtn').worn).toContain(picture);
  expect(PlayerInfo.userData.pf[kind]).toEqual({ use: 1, have: [0, 1] });

  expect(visit('skin0', 'buyBtn').worn).not.toContain(picture);
  expect(PlayerInfo.userData.pf[kind]).toEqual({ use: 0, have: [0, 1] });
});
