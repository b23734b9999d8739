import { expect, test } from 'vitest';
import { encodeNum } from '../../src/core/encoding.ts';
import { getAttrById, getAttrListByType, getPaoLvDamage, getResearchLvById } from '../../src/shell/tables.ts';
import { memoryStore } from '../core/memoryStore.ts';

test('cannons are found by id and by type', () => {
  expect(getAttrById(121)?.name).toBe('青龙');
  expect(getAttrById(119)).toBeUndefined();
  expect(getAttrListByType(2).map(({ id }) => Number(id))).toEqual(Array.from({ length: 12 }, (_, i) => 201 + i));
});

test.each([
  [48, 0],
  [49, 100],
  [98, 100],
  [99, 300],
  [149, 400],
  [199, 600],
  [999, 3000],
])('strengthen level %i adds %i %% damage', (level, percent) => {
  expect(getPaoLvDamage(level)).toBe(percent);
});

test('research levels come from the list of the kind, with -1 for an unknown kind', () => {
  const { researchData } = memoryStore().info;
  researchData.research2 = [{ id: 203, lv: encodeNum(7) }];
  researchData.research3 = [{ id: 114 }];
  expect([getResearchLvById(2, 3), getResearchLvById(1, 14), getResearchLvById(2, 14)]).toEqual([7, 0, -1]);
});
