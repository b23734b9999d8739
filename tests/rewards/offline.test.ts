import { expect, it } from 'vitest';
import { chargeOffline, claimOffline } from '../../src/rewards/offlineRules.ts';
import { startGame } from '../startGame.ts';

const NOW = new Date(2026, 5, 10, 9).getTime();
const HOUR = 3_600_000;
/** Gold for one hour away in the first stage. */
const PAY = 5 * 280;

/** Starts the game after some hours away. Only the pay edition has VIP levels. */
function comeBack(hours: number, { storage = new Map<string, string>(), now = NOW, vip = -1 } = {}) {
  const userData = { vip: { lv: vip } };
  const save = storage.size > 0 ? {} : { userData, timeData: { lastDate: now - hours * HOUR } };
  const world = startGame({ save: save as object, storage, now, settings: { payGame: vip >= 0 } });
  world.seconds(2.5);
  const press = (name: string, seconds = 1) => {
    world.tap(world.stage.root.find(name)!);
    world.seconds(seconds);
  };
  const hoursPaid = () => Math.round(world.PlayerInfo.userData.money.value / PAY);
  return Object.assign(world, { press, hoursPaid });
}

it('pays the time away once, including the time that passes while the popup is open', () => {
  const { game, press, hoursPaid, PlayerInfo, seconds } = comeBack(3);
  expect(game.getOffLineMoney!.find('perNumLb')).toMatchObject({ text: '1400每小时' });
  PlayerInfo.timeData.lastDate! -= HOUR;
  seconds(2);
  press('getBtn', 0);
  press('getBtn', 3);
  expect([hoursPaid(), game.getOffLineMoney]).toEqual([4, undefined]);
});

it('opens the next popup only when the gold has reached its counter', () => {
  const { Main, game, press, seconds } = comeBack(3);
  Main.regPopFunc('getGiftItem', [[{ kind: 'diamond', num: 5 }], {}]);
  press('getBtn', 0.5);
  expect([game.inFlight('gold'), game.getGiftItem]).toEqual([expect.anything(), undefined]);
  seconds(1);
  expect([game.inFlight('gold'), game.getGiftItem]).toEqual([undefined, expect.anything()]);
});

it('keeps unclaimed time for the next start, up to one day', () => {
  const { storage } = comeBack(20);
  expect(comeBack(0, { storage, now: NOW + 10_000 }).game.getOffLineMoney).toBeDefined();
  const { press, hoursPaid } = comeBack(0, { storage, now: NOW + 10 * HOUR });
  press('getBtn', 3);
  expect(hoursPaid()).toBe(24);
});

it('pays three times as much from VIP level 5 on, even if the player leaves before taking it', () => {
  const low = comeBack(2, { vip: 4 });
  low.press('vipBtn');
  expect(low.tips.at(-1)).toBe('VIP等级5以上才可领取');
  expect(low.PlayerInfo.timeData.away).toBeCloseTo(2, 2);
  const { press, storage } = comeBack(2, { vip: 5 });
  press('vipBtn');
  const { hoursPaid, game } = comeBack(0, { storage, now: NOW + 10_000, vip: 5 });
  expect([hoursPaid(), game.getOffLineMoney]).toEqual([6, undefined]);
});

it.each([
  [1 / 30, 3, 8, 9],
  [30, 3, 8, 408],
  [30, 2, 8, 8],
  [30, 3, 606, 1006],
  [30, 3, 607, 999],
])('after %d hours away at VIP level %i, %i building charges become %i, once', (away, vip, addNum, charges) => {
  const { PlayerInfo } = startGame({ settings: { payGame: true } });
  Object.assign(PlayerInfo.timeData, { away });
  Object.assign(PlayerInfo.userData, { addNum, vip: { lv: vip } });
  expect(chargeOffline().full).toBe(charges === 999);
  expect(chargeOffline()).toEqual({ charges: 0, full: false });
  expect(PlayerInfo.userData.addNum).toBe(charges);
});

it('grants the charges of each hour once, and starts again when the time away has been paid', () => {
  const { PlayerInfo } = startGame({ settings: { payGame: true } });
  PlayerInfo.userData.vip.lv = 3;
  const charged = (away: number) => {
    PlayerInfo.timeData.away = away;
    return chargeOffline().charges;
  };
  expect([charged(2), charged(3)]).toEqual([100, 50]);
  claimOffline(1);
  expect(charged(1)).toBe(50);
});
