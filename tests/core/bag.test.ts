/*
 * Checks how items are added to the bag, counted and removed, on a new world for each test.
 */
import { beforeEach, expect, it } from 'vitest';
import { itemCount } from '../../src/core/bag.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import { itemConfig } from '../../src/data/items.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

// `void` keeps the hook from returning a value, since Vitest would call a returned function as
// cleanup.
beforeEach(() => void newWorld());

it('each range of items is stored in its own list', () => {
  const { bag } = PlayerInfo.userData;
  Global.addBagItemById('items', 1002);
  // The number decides the list, not the first argument: 2001 is expected in `boxs`.
  Global.addBagItemById('items', 2001, 2);
  Global.addBagItemById('equips', 4102, 3, 'a5');
  // Equipment merges if number and tag are equal, so `a5` holds 3 + 2 = 5.
  Global.addBagItemById('equips', 4102, 2, 'a5');
  Global.addBagItemById('equips', 4102, 1, 'a6');
  Global.addBagItemById('items', 1010);
  expect(bag.items).toEqual([{ id: 1002, num: encodeNum(1) }]);
  expect(bag.boxs).toEqual([{ id: 2001, num: encodeNum(2) }]);
  expect(bag.equips).toHaveLength(2);
  expect([itemCount(4102, 'a5'), itemCount(4102, 'a6'), itemCount(4102, 'a7'), itemCount(1010)]).toEqual([5, 1, 0, 1]);
});

it('removing items counts spent points and deletes empty entries', () => {
  // The number is stored as text here, and must still be found.
  PlayerInfo.userData.bag.items.push({ id: '1023' as unknown as number, num: encodeNum(13) });
  // Returns 1 while some are left, and -1 if more are wanted than the 3 held.
  expect(Global.useBagItemById('items', 1023, 10)).toBe(1);
  expect(itemCount(1023)).toBe(3);
  expect(Global.useBagItemById('items', 1023, 5)).toBe(-1);
  expect(Global.useBagItemById('items', 1023)).toBe(0);
  expect(PlayerInfo.userData.costjf).toBe(15);
  expect(PlayerInfo.userData.bag.items).toEqual([]);
});

it('every item has a name and a description', () => {
  expect(Object.values(itemConfig)).toHaveLength(53);
  expect(Object.values(itemConfig).every(({ name, desc }) => name && desc)).toBe(true);
});
