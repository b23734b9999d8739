import { expect, it } from 'vitest';
import { encodeNum, ZERO } from '../../src/core/encoding.ts';
import { todayPayNumChange } from '../../src/core/purchases.ts';
import type { UserData } from '../../src/core/records.ts';
import { hasLuxuryRedDot } from '../../src/events/luxury/luxuryRules.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
const NOON = new Date(2026, 5, 10, 12).getTime();
const FRESH: NonNullable<UserData['mrhl']> = { d: 0, n: ZERO, geted: [], geted68: ZERO, geted128: ZERO };

function begin(mrhl: Partial<UserData['mrhl']> = {}) {
  const save = { userData: { stage: 129, bestStage: 129, mrhl: { ...FRESH, ...mrhl } } };
  const world = startGame({ save, now: NOON, settings: { payGame: true, cantPay: false } });
  const { Main, PlayerInfo, game, seconds, tap } = world;
  seconds(1);
  const { userData } = PlayerInfo;
  Main.open('mrhlNode');
  seconds(1);
  return Object.assign(world, {
    userData,
    /**
     * Days are counted from 0; 20 and 21 are the gifts for large payments. Returns whether the tap only showed the
     * item's details.
     */
    tapCell(index: number): boolean {
      const window = game.mrhlNode!;
      tap(window.find('itemsNode')!.children[index] ?? window.find(`item${index}`)!);
      seconds(1);
      const told = game.itemDetailsNode !== undefined;
      game.itemDetailsNode?.close();
      seconds(1);
      return told;
    },
  });
}

it.each([
  { payments: [6], days: 0, large: [0, 0] },
  { payments: [6, 6, 12], days: 1, large: [0, 0] },
  { payments: [30, 38], days: 1, large: [1, 0] },
  { payments: [128, 648], days: 1, large: [1, 1] },
])('payments of $payments on one day unlock $days days and $large large gifts, once', ({ payments, days, large }) => {
  const { tapCell, userData, held } = begin({ n: encodeNum(1), geted: [0] });
  for (const yuan of payments) todayPayNumChange(yuan);
  expect(hasLuxuryRedDot()).toBe(days > 0);
  const told = [1, 1, 2, 20, 20, 21, 21].map(tapCell);
  expect(told).toEqual([!days, true, true, !large[0], true, !large[1], true]);
  expect(userData.mrhl!.geted).toEqual(days ? [0, 1] : [0]);
  expect([1010, 1032, 1015, 1028].map((id) => held(id))).toEqual([100 * days, 0, 2 * large[0], 2 * large[1]]);
  expect(hasLuxuryRedDot()).toBe(false);
});

it('a quick second tap on a claimed gift does not open its details', () => {
  const { game, held, seconds, tap } = begin({ n: encodeNum(2), geted: [0] });
  const cell = game.mrhlNode!.find('itemsNode')!.children[1];
  tap(cell);
  seconds(0.2);
  tap(cell);
  seconds(0.1);
  expect([held(1010), game.itemDetailsNode]).toEqual([100, undefined]);
});

it('after the last claim it pauses, then starts again with the gifts that were paid for during the pause', () => {
  const geted = Array.from({ length: 19 }, (_, day) => day);
  const { tapCell, userData, host, storage, seconds } = begin({ n: encodeNum(20), geted, geted128: encodeNum(1) });
  tapCell(19);
  expect(userData.mrhl!.d).toBe(0);
  tapCell(21);
  expect(userData.mrhl!.d).toBe(2);
  todayPayNumChange(68);
  seconds(1);
  host.hide();
  const after = (days: number) => {
    const { PlayerInfo, ...later } = startGame({ storage, now: NOON + days * DAY, settings: { payGame: true } });
    later.seconds(1);
    later.host.hide();
    return PlayerInfo.userData.mrhl;
  };
  expect(after(1)).toMatchObject({ d: 1, n: encodeNum(20) });
  expect(after(2)).toEqual({ ...FRESH, geted68: encodeNum(1) });
});
