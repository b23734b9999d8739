/*
 * Checks when events run and what happens to the progress of a player as periods change. The first
 * group looks at the calendar alone; the others start a game with a saved record and look at what
 * the start, the passing of midnight or a payment makes of it. Several tests hide the game and
 * start it again on the same storage, which shows what survives a restart, even with a wrong clock
 * in between.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { decodeNum, encodeNum, ZERO } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import { countPayment } from '../../src/core/purchases.ts';
import type { UserData } from '../../src/core/records.ts';
import { eventTables } from '../../src/data/events.ts';
import { onFailure } from '../../src/engine/failures.ts';
import { pageEvents } from '../../src/events/currentEvents.ts';
import { canTakePart } from '../../src/events/pageEvents.ts';
import { runningEvents } from '../../src/events/schedule.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
// Spies and failure handlers outlive a test. The handler set here throws, so an unexpected failure
// is not swallowed.
afterEach(() => {
  vi.restoreAllMocks();
  onFailure((error) => {
    throw error;
  });
});

/** Returns noon of a day in 2025, in UTC+8. */
const noon = (month: number, day: number): number => Date.UTC(2025, month - 1, day, 4);

const save = (userData: object) => ({ userData: { bestStage: 300, stage: 300, ...userData } });

function play(userData: object, now: number, payGame = false) {
  const world = startGame({ save: save(userData), now, settings: { payGame } });
  world.seconds(2);
  return Object.assign(world, { userData: world.PlayerInfo.userData });
}

describe('the event calendar', () => {
  it.each([
    [6, 'sign'],
    [20, 'sign ufo killMonster composeStar costDiamond pvpPlayNum'],
  ])('contains on January %d: %s', (day, expected) => {
    // Other events may run on the same day, so the list only has to contain the expected names.
    expect(Object.keys(runningEvents(noon(1, day), false))).toEqual(expect.arrayContaining(expected.split(' ')));
  });

  it('gives each period its own version, and lets it last from midnight to midnight in UTC+8', () => {
    // 16:00 UTC on January 19 is midnight of January 20 in UTC+8, which gives the version
    // 20250120. The start belongs to the period, the end does not.
    const midnight = Date.UTC(2025, 0, 19, 16);
    expect(runningEvents(midnight - 1, false).sign).toBeUndefined();
    const { start, end, version } = runningEvents(midnight, false).sign!;
    expect([start, end, version]).toEqual([midnight, midnight + 7 * DAY, 20250120]);
    expect(runningEvents(end - 1, false).sign?.version).toBe(version);
    expect(runningEvents(end, false).sign).toBeUndefined();
  });

  it('has payment events only in the pay edition', () => {
    const names = (pay: boolean) => Object.keys(runningEvents(noon(1, 27), pay));
    expect([names(false).includes('pay'), names(true).includes('pay')]).toEqual([false, true]);
  });

  it('skips events with invalid data and keeps all others', () => {
    const { repeating } = eventTables;
    const { sign, ufo, killMonster, composeStar } = repeating;
    const [tier] = killMonster!.giftList!;
    // Each event is spoilt in its own way: a start time in the wrong format, an empty condition, a
    // missing description, and a gap in the list of goals.
    const spoilt = {
      ...repeating,
      sign: { ...sign, renew: undefined, startTime: '2025-01-01' },
      ufo: { ...ufo, condition: [null] },
      composeStar: { ...composeStar, desc: undefined },
      killMonster: { ...killMonster, giftList: [tier, null, tier] },
    };
    vi.spyOn(eventTables, 'repeating', 'get').mockReturnValue(spoilt as unknown as typeof repeating);
    const heard: unknown[] = [];
    onFailure((error) => void heard.push(error));
    play({}, noon(1, 20));
    const events = pageEvents.filter(canTakePart);
    expect(events.map(({ name }) => name).sort()).toEqual(['costDiamond', 'dayGift', 'killMonster', 'pvpPlayNum']);
    // The gap does not remove the event, but of its two valid goals only one remains.
    expect(events.find(({ name }) => name === 'killMonster')!.rewards.size).toBe(1);
    // The three events that are left out are reported; the shortened list is not.
    expect(heard).toHaveLength(3);
  });
});

describe('event counters', () => {
  const claimed = [0, 1];

  it('start again in a new period, include what was done today, and continue after a restart', () => {
    const activity = { sign: [300, encodeNum(6), claimed], costDiamond: [20250115, encodeNum(70), claimed] };
    const first = play({ activity, todySigned: true, notice: { version: 101, geted: true } }, noon(1, 20));
    const { sign, costDiamond } = first.userData.activity;
    // The saved sign-ins belong to another version, so the 6 and the claims are dropped. The
    // sign-in of today counts for the new period, which makes 1. The other record has the version
    // of the running period and stays as it is.
    expect([sign, costDiamond]).toEqual([[20250120, encodeNum(1), []], activity.costDiamond]);
    expect(first.userData.notice.geted).toBe(true);
    first.Global.addQuestNum('sign');
    // Hiding the game saves it; the second start reads the same storage.
    first.host.hide();
    const second = startGame({ storage: first.storage, now: noon(1, 21) });
    second.seconds(2);
    expect(decodeNum(second.PlayerInfo.userData.activity.sign[1])).toBe(2);
  });

  it('are reset when a new period begins at midnight, while the game is running', () => {
    // 23:59:30 on January 19 in UTC+8, half a minute before a new period.
    const before = Date.UTC(2025, 0, 19, 15, 59, 30);
    const { userData, seconds } = play({ activity: { sign: [20250106, encodeNum(6), claimed] } }, before);
    // The old period is over by now, but its record stays until the next one begins.
    expect(userData.activity.sign[0]).toBe(20250106);
    seconds(200);
    expect(userData.activity.sign).toEqual([20250120, ZERO, []]);
  });

  it('count payments of a new period from zero, but a large payment of today as its first day', () => {
    const vip = {
      todayPay: { num: encodeNum(45), geted: [] },
      activity: { version: 1, num: encodeNum(9), geted: [0] },
    };
    const { userData } = play({ vip }, noon(1, 29), true);
    // The 45 yuan of today are not added here, while the other record counts today as its first
    // day.
    expect(userData.vip.activity).toEqual({ version: 20250126, num: ZERO, geted: [] });
    expect(userData.lianchong30).toMatchObject({
      version: 20250129,
      lastPayDay: new Date(noon(1, 29)).getDay(),
      num: encodeNum(1),
    });
  });
});

describe('individual periods of a player', () => {
  const now = noon(6, 10);
  const runs = (record: unknown) => record as { start: number; end: number; free?: number };

  it.each([1, 40, 100, 2000])('for wishes and stones are not in the past when renewed after %d days', (days) => {
    // The old period ended the given number of days ago, from just over to several cycles back.
    const ended = { start: 0, end: now - days * DAY };
    const { userData } = play({ xy: ended, actZS: ended }, now, true);
    for (const [record, lasts, rests] of [
      [runs(userData.xy), 30, 60],
      [runs(userData.actZS), 3, 2],
    ] as const) {
      expect(record.end).toBeGreaterThan(now);
      expect(record.end - record.start).toBe(lasts * DAY);
      // The new period may begin in the future, but not further away than one full pause: 60 days
      // for the first record, 2 for the second.
      expect(record.start).toBeLessThanOrEqual(now + rests * DAY);
    }
  });

  it('for days with a payment last a week, and begin once in each event', () => {
    const date = (month: number, day: number) => new Date(2025, month - 1, day, 12);
    // The event runs from February 5 to March 4.
    const week = { version: 20250205, lastPayDay: -1, start: date(2, 10), end: date(2, 17), num: ZERO, geted: [] };
    const { PlayerInfo, seconds } = play({ lianchong: week }, date(2, 10).getTime(), true);
    const payOn = (month: number, day: number) => {
      useNow(() => date(month, day).getTime());
      seconds(1);
      countPayment(6);
      // The record is read again after each payment, because a new week may have replaced it.
      const { start, num } = PlayerInfo.userData.lianchong!;
      return `since ${new Date(start).getDate()}: ${decodeNum(num)}`;
    };
    // The week ends on February 17, so the payments of that day and of March 4 no longer count,
    // and no second week begins in the same event. March 5 belongs to the next event and starts
    // again with 1.
    expect([payOn(2, 10), payOn(2, 16), payOn(2, 17), payOn(3, 4), payOn(3, 5)]).toEqual([
      'since 10: 1',
      'since 10: 2',
      'since 10: 2',
      'since 10: 2',
      'since 5: 1',
    ]);
  });

  it('that a wrong clock has dated are moved to today with their progress; a pause stays as it is', () => {
    // The start is 59 days away, within the usual pause of 60 days, so this record must not be
    // taken for a wrongly dated one.
    const rest = { start: now + 59 * DAY, end: now + 89 * DAY };
    expect(play({ xy: rest }, now, true).userData.xy).toMatchObject(rest);
    // Runs the game with a clock that is 1500 days ahead, so that the new records get dates far in
    // the future.
    const wrong = play({}, now + 1500 * DAY, true);
    const reached = { xy: { signGeted: [1] }, actZS: { lcGeted: [2] }, zhanling: { index: 1, lv: encodeNum(7) } };
    for (const key of ['xy', 'actZS', 'zhanling'] as const) Object.assign(wrong.userData[key]!, reached[key]);
    wrong.seconds(1);
    wrong.host.hide();
    const { PlayerInfo, seconds } = startGame({ storage: wrong.storage, now, settings: { payGame: true } });
    seconds(2);
    expect(PlayerInfo.userData).toMatchObject(reached);
    for (const key of ['xy', 'actZS', 'zhanling'] as const) {
      const { start, end } = PlayerInfo.userData[key] as { start: number | string; end: number | string };
      // The periods must contain today. Some dates are numbers and others texts, and the Date
      // constructor reads both.
      expect([new Date(start).getTime() <= now, new Date(end).getTime() > now]).toEqual([true, true]);
    }
  });

  it('keep what was reached when a device without a date has started the game', () => {
    const first = play({}, now, true);
    const { userData } = first;
    userData.activity.costDiamond[1] = encodeNum(2500);
    Object.assign(userData.xy!, { signGeted: [1] });
    Object.assign(userData.zhanling, { jinJie: 1 });
    // Copies the records, because the game goes on changing the live ones.
    const reached = structuredClone([userData.activity.costDiamond, userData.xy, userData.lianchong]);
    first.seconds(1);
    first.host.hide();
    const settings = { payGame: true };
    // At time 0 the device believes it is 1970. This run also saves, so it could overwrite the
    // progress.
    const wrong = startGame({ storage: first.storage, now: 0, settings });
    wrong.seconds(2);
    wrong.host.hide();
    const second = startGame({ storage: first.storage, now: now + 60_000, settings });
    second.seconds(2);
    const after = second.PlayerInfo.userData;
    expect([after.activity.costDiamond, after.xy, after.lianchong]).toEqual(reached);
    expect(after.zhanling.jinJie).toBe(1);
  });

  it('include seasons of the battle pass, which start when the last one is over', () => {
    const season = (end: number) => ({ index: 4, jinJie: 1, lv: encodeNum(30), end: new Date(end).toISOString() });
    const zhanling = (end: number) => play({ zhanling: season(end) }, now).userData.zhanling as UserData['zhanling'];
    // A season that ended one second ago gives way to the next: the index goes from 4 to 5, and
    // the level and the upgrade start over.
    expect(zhanling(now - 1000)).toMatchObject({ index: 5, season: 6, jinJie: 0, lv: encodeNum(1) });
    // A season with a day left keeps its progress.
    expect(zhanling(now + DAY)).toMatchObject({ index: 4, jinJie: 1, lv: encodeNum(30) });
  });
});
