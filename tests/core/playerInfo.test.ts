import { expect, test } from 'vitest';
import { fromBase64, toBase64 } from '../../src/core/encoding.ts';
import { memoryStore, storedTexts } from './memoryStore.ts';

test('records come back as they were saved', () => {
  const { info, storage } = memoryStore();
  info.userData.userName = '守殿';
  info.pvpRecord = { rounds: 3 };
  info.saveUserData('userData');
  info.saveUserData('pvpRecord', false);
  info.saveUserData('version', false);

  expect(JSON.parse(fromBase64(storage.get('userData')!))).toEqual(info.userData);
  expect(storage.get('pvpRecord')).toBe('{"rounds":3}');
  expect(storage.get('version')).toBe('2');
  const next = memoryStore(storage).info;
  expect(next.loadUserData('userData', true)).toEqual(info.userData);
  expect(next.loadUserData('pvpRecord')).toEqual({ rounds: 3 });
  expect(next.loadUserData('boxData', true)).toBeUndefined();
});

test('a tick writes each changed record once, at its end, the account first', () => {
  const { info, storage, written, tick } = memoryStore();
  tick(() => {
    info.saveUserData('boxData');
    info.userData.addNum = 7;
    info.saveUserData('userData');
    info.userData.addNum = 6;
    info.saveUserData('userData');
    expect(written).toEqual([]);
  });
  expect(written).toEqual(['userData', 'boxData']);
  expect(JSON.parse(fromBase64(storage.get('userData')!)).addNum).toBe(6);
  tick(() => info.saveUserData('gameSet'));
  expect(written).toEqual(['userData', 'boxData', 'gameSet']);
});

test('a page that leaves within a tick has everything written', () => {
  const { info, written, tick, leave } = memoryStore();
  tick(() => {
    info.saveUserData('boxData');
    leave();
    expect(written).toEqual(['boxData']);
  });
  expect(written).toEqual(['boxData']);
});

test('a refused write is logged once and goes out with the next one', () => {
  const { info, storage, logs, hasRoom } = memoryStore();
  info.saveUserData('boxData');
  const before = storage.get('boxData');
  hasRoom(false);
  info.userData.openId = 987654;
  info.boxData.haveBoxType1.push({ lv: 5 });
  info.saveUserData('boxData');
  info.saveUserData('userData');
  info.saveUserData('userData');
  expect(storage.get('boxData')).toBe(before);
  expect(logs).toHaveLength(2);
  expect(logs.join()).not.toContain('987654');

  hasRoom(true);
  info.saveUserData('gameSet');
  expect(memoryStore(storage).info.loadUserData('boxData', true)).toEqual(info.boxData);
  expect(storage.has('userData')).toBe(true);
});

test('a damaged text is kept beside its record, the first one for good', () => {
  const damaged = toBase64('{"openId":987654,');
  const { info, storage, logs } = memoryStore([['userData', damaged]]);
  expect(info.loadUserData('userData', true)).toBeNull();
  info.saveUserData('userData');
  expect(storage.get('userData.damaged')).toBe(damaged);
  expect(logs.join()).not.toContain('987654');

  storage.set('userData', 'worse');
  expect(info.loadUserData('userData', true)).toBeNull();
  expect(storage.get('userData.damaged')).toBe(damaged);
});

test('a damaged text that finds no room yet is kept later, though its record was written anew', () => {
  const { info, storage, hasRoom } = memoryStore([['boxData', '%%%']]);
  hasRoom(false);
  expect(info.loadUserData('boxData', true)).toBeNull();
  hasRoom(true);
  info.saveUserData('boxData');
  expect(storage.get('boxData.damaged')).toBe('%%%');
});

test('big numbers come in finite, and zero without a unit', () => {
  const money = [
    { value: 0, unit: 3 },
    { value: null, unit: 2 },
    { value: 2000, unit: 1 },
  ];
  const { info } = memoryStore(storedTexts({ userData: { money } }));
  expect(info.loadUserData('userData', true)?.money).toEqual([
    { value: 0, unit: 0 },
    { value: 0, unit: 0 },
    { value: 2, unit: 2 },
  ]);
});
