import { beforeEach, expect, it } from 'vitest';
import { useRandom } from '../../src/core/chance.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

let world: ReturnType<typeof newWorld>;
beforeEach(() => {
  world = newWorld();
});

it('pet equipment can be found, worn and recycled', () => {
  // Random numbers for the kind, the rarity, its sign, whether there is a set, and the set.
  const chances = [0.7, 0.399, 0.6, 0.05, 0.99];
  useRandom(() => chances.shift()!);
  const bracelet = Global.createEquip();
  expect(bracelet).toEqual({ id: 4003, n: -0.4, tz: 9 });
  expect(Global.getBagItemById('equips', 4003)).toEqual([bracelet]);
  expect(Global.getBagItemById('equips', 4001)).toEqual([]);

  const { equip } = PlayerInfo.userData.pet;
  Object.assign(equip, { shou: bracelet, xl: { id: 4001, n: '0.50', tz: 9 }, head: { id: 4002, n: '0.35', tz: 9 } });
  Global.refreshEquipBuff();
  Global.refreshEquipSkill();
  expect(Global.euipBuff).toEqual({
    petInterval: 1.19,
    petCritRate: 0.25,
    petCritical: 10,
    petBossDamage: 0,
    petBingDamage: 0.8,
  });
  expect([Global.tzSkill, Global.youliMaxTime]).toEqual([9, 60]);
  equip.head = undefined;
  Global.refreshEquipSkill();
  expect([Global.tzSkill, Global.youliMaxTime]).toEqual([0, 120]);

  Global.getEquipHuiShouMoney([bracelet, { id: 4001, n: '0.50' }]);
  expect(PlayerInfo.userData.money.value).toBeCloseTo(50 * 0.9 * 280);
  expect(world.tips).toEqual(['回收获得金币12600']);
  expect(Global.deleteEquip({ ...bracelet })).toBe(false);
  expect(Global.deleteEquip(bracelet)).toBe(true);
  expect(PlayerInfo.userData.bag.equips).toEqual([]);
});

it('the miner set is sometimes drawn again', () => {
  const find = (...chances: number[]) => {
    useRandom(() => chances.shift()!);
    return Global.createEquip().tz;
  };
  expect([find(0, 0.5, 0.1), find(0, 0.5, 0.09, 0.7, 0.39, 0.2), find(0, 0.5, 0.09, 0.7, 0.4)]).toEqual([
    undefined,
    2,
    7,
  ]);
});

it.each([
  ['3_3_5_5', { type: 2, lv1: 3, lv2: 5, buff1: 5, buff2: 0, buff3: 0 }],
  ['2_2_2_7', { type: 3, lv1: 2, lv2: 0, buff1: 1.5, buff2: 0.05, buff3: 0 }],
  ['9_1_4_6', { type: 1, lv1: 1, lv2: 0, buff1: 0, buff2: 0, buff3: 0 }],
  ['0_0_0_0', { type: 4, lv1: 0, lv2: 0, buff1: 0.5, buff2: 0.01, buff3: 0.01 }],
  ['n_4_n_4', { type: 2, lv1: 4, lv2: 0, buff1: 2.5, buff2: 0, buff3: 0 }],
  ['n_n_n_n', { type: 1, lv1: 0, lv2: 0, buff1: 0, buff2: 0, buff3: 0 }],
  [{} as never, { type: 1, lv1: 0, lv2: 0, buff1: 0, buff2: 0, buff3: 0 }],
  [undefined, { type: 1, lv1: 0, lv2: 0, buff1: 0, buff2: 0, buff3: 0 }],
])('set bonus of %s', (slots, set) => expect(Global.getEquipTzBuff(Global.equipStrToList(slots))).toEqual(set));

it('crystals are described and orbs are parsed', () => {
  expect(Global.equipStrToList('3_n_0_n')).toEqual([
    { id: 4101, lv: 3 },
    { id: 4103, lv: 0 },
  ]);
  expect(Global.getEquipDesc(4102, 0)).toEqual({
    name: '专注晶体1',
    type: '专注',
    desc: '暴击伤害+50%',
    buff2: '+50%',
    buff3: '+1%',
    buff4: '+1%',
  });
  expect(['3_2', '12_1', '3', '', undefined].map(Global.getPaoFQByStr)).toEqual([
    { id: 3, lv: 2 },
    null,
    null,
    null,
    null,
  ]);
});
