/*
 * Checks the daily limits by VIP level and edition, and the return of first-purchase bonuses.
 * Without `payGame` the last limit is 180 even at level 9.
 */
import { expect, test } from 'vitest';
import { newRecords } from '../../src/core/defaults.ts';
import { reopenFirstPay } from '../../src/core/purchases.ts';
import { limitsOf } from '../../src/core/vipLimits.ts';

const pay = { payGame: true };

test.each([
  [{ payGame: false }, 9, [5, 8, 50, 180]],
  [pay, 0, [5, 8, 50, 60]],
  [pay, 3, [5, 8, 50, 45]],
  [pay, 6, [10, 8, 70, 30]],
  [pay, 10, [40, 40, 200, 30]],
])('daily limits with %o at VIP level %i', (edition, lv, limits) => {
  const { userData } = newRecords(0);
  const user = { vip: { ...userData.vip, lv }, bestStage: 499 };
  expect(Object.values(limitsOf(user, edition))).toEqual(limits);
});

test('first-purchase bonuses return when none of the high prices has one left', () => {
  // A bonus left at 348 doesn't prevent the return, but one at 648 does. The function changes the
  // given record: 6 goes from 0 to 1.
  const used = { 6: 0, 45: 0, 68: 0, 198: 0, 328: 0, 348: 1, 648: 0 };
  const open = { ...used, 648: 1 };
  expect([reopenFirstPay(used), reopenFirstPay(open)]).toEqual([true, false]);
  expect([used[6], open[6]]).toEqual([1, 0]);
});
