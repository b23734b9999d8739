import { expect, it } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { PetEquip, PetRecord } from '../../src/core/records.ts';
import { petAttr } from '../../src/data/pets.ts';
import { equipGear, filterGear, gearTexts, recycleGear, sortedGear } from '../../src/pets/gearRules.ts';
import { interval } from '../../src/pets/petRules.ts';
import { startGame } from '../startGame.ts';

function begin(equips: PetEquip[], equip: PetRecord['equip'] = {}) {
  const game = startGame({
    save: {
      userData: {
        stage: 200,
        bestStage: 200,
        bag: { items: [], boxs: [], equips, activity: [] },
        pet: { id: 0, lv: encodeNum(30), exp: encodeNum(0), equip, havePets: [0] } as unknown as PetRecord,
      },
    },
  });
  game.seconds(2);
  const { pet, bag } = game.PlayerInfo.userData;
  return { game, pet, bag: bag.equips as PetEquip[] };
}

it.each<[PetEquip, string, string, string]>([
  [{ id: 4001, n: '0.29' }, '稀有度：29', '暴击率+14%，暴伤+580%', '#22CAFF'],
  [{ id: 4002, n: 0.35 }, '稀有度：35', '攻击间隔降低1.19秒', '#22CAFF'],
  [{ id: 4003, n: 0.61 }, '稀有度：61', '攻击boss时伤害+122%', '#CC8CFF'],
  [{ id: 4003, n: -0.86 }, '稀有度：86', '攻击小怪时伤害+172%', '#F68B03'],
])('texts of the piece %o', (piece, rarity, effect, colour) => {
  expect(gearTexts(piece)).toMatchObject({ rarity, effect, colour, set: '' });
});

it('a helmet shortens the attack interval by the displayed time', () => {
  const head = { id: 4002, n: 0.35 };
  begin([], { head });
  expect(gearTexts(head).effect).toBe(`攻击间隔降低${(petAttr.interval - interval()).toFixed(2)}秒`);
});

it('a new piece replaces the old one even if the bag is full; three pieces of a set activate its skill', () => {
  const piece = (id: number, tz: number, n = 0.5): PetEquip => ({ id, n, tz });
  const spare = Array.from({ length: 29 }, () => ({ id: 4002, n: 0.1 }));
  const { game, pet, bag } = begin([...spare, piece(4001, 9, 0.7)], {
    xl: piece(4001, 2),
    head: piece(4002, 9),
    shou: piece(4003, 9),
  });
  expect(game.Global.tzSkill).toBe(0);
  equipGear('xl', sortedGear('xl')[0]);
  expect([game.Global.tzSkill, game.Global.euipBuff.petCritical, pet.equip.xl!.n]).toEqual([9, 14, 0.7]);
  expect([bag.length, sortedGear('xl')]).toEqual([30, [piece(4001, 2)]]);
  // A piece that isn't in the bag can't be equipped.
  equipGear('head', piece(4002, 9, 1));
  expect([bag.length, pet.equip.head!.n]).toEqual([30, 0.5]);
  equipGear('head', sortedGear('head')[0]);
  expect(game.Global.tzSkill).toBe(0);
});

it('pieces are listed rarest first, and only the selected ones are recycled', () => {
  const bag: PetEquip[] = [
    { id: 4003, n: 0.6 },
    { id: 4003, n: -0.6, tz: 3 },
    { id: 4003, n: -0.9 },
    { id: 4001, n: 0.3 },
  ];
  const { game } = begin(bag);
  expect(sortedGear('shou').map(({ n, tz }) => [n, tz])).toEqual([
    [-0.9, undefined],
    [-0.6, 3],
    [0.6, undefined],
  ]);
  const blue = { slots: ['shou', 'head'], qualities: [0], sets: false } as const;
  const pieces = filterGear(blue);
  expect(pieces).toEqual([bag[0]]);
  expect(filterGear({ ...blue, qualities: [0, 2], sets: true })).toHaveLength(3);

  const { userData } = game.PlayerInfo;
  game.Global.moneyChange(userData.money);
  recycleGear([...pieces, ...pieces]);
  expect(NumMath.numToString(userData.money)).toBe(
    NumMath.numToString(NumMath.multi(game.Global.getStoreMoneyBaseNum(), 30)),
  );
  expect(userData.bag.equips).toHaveLength(3);
});

it('pieces can be equipped and recycled in the window', () => {
  const { game, pet } = begin([
    { id: 4002, n: 0.4 },
    { id: 4002, n: 0.9 },
    { id: 4002, n: 0.8, tz: 1 },
  ]);
  game.Main.open('petGear', 'head');
  game.seconds(1);
  const window = game.game.petGear!;
  const cell = (index: number) => window.find('list')!.find('content')!.children[index];
  game.tap(window.find('wearBtn')!);
  expect(pet.equip.head).toBeUndefined();
  game.tap(cell(0));
  game.tap(window.find('wearBtn')!);
  expect(pet.equip.head!.n).toBe(0.9);
  // Nothing is selected any more, so nothing is recycled.
  game.tap(window.find('recycleBtn')!);
  expect(sortedGear('head')).toHaveLength(2);
  game.tap(window.find('recycleAllBtn')!);
  game.seconds(1);
  game.tap(game.game.petRecycle!.find('okBtn')!);
  game.seconds(1);
  expect(sortedGear('head').map(({ n }) => n)).toEqual([0.8]);
});

it('damaged equipment in the save is repaired or removed', () => {
  const damaged = { id: 4002, n: 'x', tz: 77 };
  const { game, pet, bag } = begin(
    [null as never, damaged, { id: 4002, n: 0.5, tz: 3 }, { id: 4101, num: 'Mg==' } as never],
    {
      xl: { id: 4999, n: 1 },
      head: { ...damaged, tz: 9 },
    },
  );
  expect(bag).toEqual([
    { id: 4002, n: 0 },
    { id: 4002, n: 0.5, tz: 3 },
    { id: 4101, num: 'Mg==' },
  ]);
  expect([pet.equip, game.Global.euipBuff.petInterval]).toEqual([{ head: { id: 4002, n: 0, tz: 9 } }, 0]);

  const { userData } = game.PlayerInfo;
  game.Global.moneyChange(userData.money);
  bag.push(damaged);
  recycleGear(sortedGear('head'));
  expect([bag.length, userData.money.value > 0]).toEqual([1, true]);
});
