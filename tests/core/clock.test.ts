/*
 * Checks what passing time does to a save: countdowns, gold for time away, new days, seasons and a
 * travelling pet. Most tests start a game from a prepared save, move the clock and compare the
 * records. The clock and the game's frames are separate: `begin` installs a movable time, and its
 * `later` shifts that time by any amount but runs one second of frames. Restarts are played by
 * giving the storage of one game to the next. Expected numbers depend on the exact count of ticks,
 * so the order of calls matters.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { newRecords, newSeason } from '../../src/core/defaults.ts';
import { decodeNum, encodeNum, encodeTagNum, ONE, ZERO } from '../../src/core/encoding.ts';
import { ranks } from '../../src/core/matchRanks.ts';
import { useNow } from '../../src/core/now.ts';
import type { PetRecord } from '../../src/core/records.ts';
import { openBoard } from '../../src/modes/bounty/bountyRules.ts';
import { beginTrials } from '../../src/modes/trials/tries.ts';
import { travel } from '../../src/pets/travel.ts';
import { Global, PlayerInfo } from '../../src/singletons.ts';
import { WINDOWS } from '../../src/windows.ts';
import { type StartOptions, startGame } from '../startGame.ts';
import { newWorld } from './world.ts';

const NOON = new Date(2026, 5, 10, 12).getTime();
const HOUR = 3_600_000;

type Fields = Record<string, unknown>;

// The spies sit on shared objects such as `WINDOWS` and `console`, and would otherwise keep
// counting in the next test.
afterEach(() => {
  vi.restoreAllMocks();
});

/** Starts a game that was left `away` seconds ago. `later` advances the time, and the game's clock ticks once. */
function begin(away: number, { now = NOON, save, ...options }: StartOptions = {}) {
  // A negative `away` puts the last date in the future, as if the clock had been set back.
  const timeData = { lastDate: now - 1000 * away };
  const world = startGame({ now, save: { ...save, timeData }, ...options });
  let present = now;
  useNow(() => present);
  // Half a second gets the game going and leaves it between two ticks, so that one more second
  // brings exactly one.
  world.seconds(0.5);
  const later = (seconds: number) => {
    present += 1000 * seconds;
    world.seconds(1);
  };
  return Object.assign(world, { later, userData: world.PlayerInfo.userData });
}

describe('time away', () => {
  const running = { doubleMoney: 100, helpFullTime: 50, doubleDamageTime: 90, onePaoFreeTime: 4000, addNum: 2 };

  it('reduces countdowns and refills building charges', () => {
    // The 90 seconds away leave 10 of 100, stop at 0 instead of going below, and add 6 charges to
    // the 2, one for every 15 seconds.
    const { userData, later } = begin(90, { save: { userData: { ...running, addNum: 2 } } });
    expect(userData).toMatchObject({ doubleMoney: 10, helpFullTime: 0, doubleDamageTime: 0, addNum: 8 });
    userData.addNum = 0;
    // A jump while the game is open also shortens countdowns (4000 - 90 - 300 = 3610), but refills
    // no charge.
    later(300);
    expect(userData).toMatchObject({ doubleMoney: 0, onePaoFreeTime: 3610, addNum: 0 });
  });

  it('is subtracted from countdowns only once, no matter when the page was closed', () => {
    const { storage, seconds, PlayerInfo } = startGame({ now: NOON, save: { userData: { doubleMoney: 100 } } });
    // Copies the storage after each of 16 seconds, as if the page had been killed at that moment.
    // The copy is needed because the game goes on writing to the same map.
    const killed = Array.from({ length: 16 }, (_, second) => {
      // Some changes are saved at once, others with the next counted time.
      if (second % 7 === 3) PlayerInfo.saveUserData('userData');
      seconds(1);
      return new Map(storage);
    });
    const left = killed.map((texts) => {
      const next = startGame({ storage: texts, now: NOON + 30_000 });
      next.seconds(0.5);
      return next.PlayerInfo.userData.doubleMoney;
    });
    // Half a minute has passed for every copy, however it is split. With 10 seconds already
    // counted, 90 are left, and the next start takes off the other 20.
    expect(new Set(left)).toEqual(new Set([70]));
  });

  it('earns gold from two minutes on, and adds up until the player can claim it', () => {
    const offer = vi.spyOn(WINDOWS.getOffLineMoney, 'make');
    // One second too short for an offer. The next line is long enough, but a player still in the
    // first game gets none.
    begin(119).seconds(2);
    begin(600, { save: { userData: { firstGame: true } } }).seconds(2);
    expect(offer).not.toHaveBeenCalled();
    const { bottom, seconds, later, storage, PlayerInfo } = begin(180);
    seconds(1);
    // `away` is in hours: 180 seconds are 0.05.
    expect([offer.mock.calls.length, PlayerInfo.timeData.away]).toEqual([1, 0.05]);
    bottom.btnEvent(undefined, 1);
    // Further absences of one and two hours are added to the unclaimed 0.05.
    later(HOUR / 1000);
    later(2 * (HOUR / 1000));
    expect(PlayerInfo.timeData.away).toBeCloseTo(3.05, 5);
    // Hours that the player hasn't claimed are kept for the next start.
    const again = startGame({ storage });
    again.seconds(2);
    expect(again.PlayerInfo.timeData.away).toBeCloseTo(3.05, 5);
  });

  it('is 0 if the clock was set back', () => {
    const { userData, later } = begin(-5000, { save: { userData: running } });
    // Neither the future date nor the step back counts, so the one ordinary second that follows
    // leaves 99 of 100.
    later(-HOUR);
    later(1);
    expect(userData).toMatchObject({ doubleMoney: 99, addNum: 2 });
  });
});

it('starting the game while the device has lost its date uses up no countdown and earns nothing', () => {
  const yk = { have: [1, 0], start: [NOON - HOUR, 0], todyGet: [0, 0] };
  const save = { userData: { bestStage: 300, stage: 300, doubleMoney: 3600, yk }, timeData: { lastDate: NOON } };
  const { storage, seconds, host } = startGame({ now: NOON, save });
  seconds(2);
  host.hide();
  // Starts in 1970 first and with a proper date afterwards, on the same storage. The second start
  // must not take the gap of decades for time away.
  for (const now of [Date.UTC(1970, 0, 5), NOON + HOUR]) {
    const game = startGame({ now, storage });
    game.seconds(3);
    // A precision of -2 accepts a difference below 50, enough for the seconds played but not for
    // the hour between the dates.
    expect(game.PlayerInfo.userData).toMatchObject({ yk, doubleMoney: expect.closeTo(3600, -2) });
    expect(game.PlayerInfo.timeData.away).toBe(0);
    game.host.hide();
  }
});

// Days of 23 and 25 hours occur when the clocks change. A last midnight one day ahead is
// tolerated, but two days ahead, or a value that is no number, begins a new day.
it.each([
  [23, true],
  [25, true],
  [0, false],
  [-24, false],
  [-48, true],
  ['soon', true],
])('midnight %s hours after the last one begins a new day: %s', (hours, begins) => {
  const midnight = new Date(2026, 5, 10).getTime();
  const lastLoginDayTime = typeof hours === 'number' ? midnight - hours * HOUR : (hours as never);
  const { userData } = begin(0, { save: { userData: { lastLoginDayTime, todySigned: true } } });
  // The sign-in mark is cleared by a new day, so it shows whether one has begun.
  expect(userData.todySigned).toBe(!begins);
});

describe('a new day', () => {
  const EVENING = new Date(2026, 5, 10, 23, 59, 58).getTime();
  // A day on which the limits are used up, so that a reset is visible in every field that the test
  // compares.
  const used = {
    bestStage: 60,
    stage: 60,
    slt: { freeTime: ZERO, adNum: 3, stage: ONE },
    mow: { freeTime: ZERO },
    mrhl: { d: 1, n: encodeNum(20), geted: [0], geted68: ZERO, geted128: ONE },
    rkmn: ONE,
    sdtgNum: 'a9',
    xiPaoTime: 0,
    adDiamondTime: 0,
    adDiamondMaxTime: 7,
    toadyQuestTimes: 4,
    todySigned: true,
    signDay: 7,
  };
  const save = {
    userData: used,
    insertAdData: { bannerCloseTime: 5 },
    questData: { killNum: [500, 1], xsData: { quest: ['5_68_0_k3x'] } } as never,
    shareData: { t50_1: { num: 1, done: 1 }, t50_2: { num: 2, done: 1 }, t50_3: { num: 3, done: 1 } },
  };

  // The allowance depends on edition and VIP level: the first free tries become 2 in the video
  // edition, 6 with VIP 8 and 5 with VIP 5. In the pay edition `adNum` keeps its 3.
  it.each([
    [false, 8, { slt: { freeTime: encodeNum(2), adNum: 0, stage: ONE }, xiPaoTime: 8, adJifenTime: 5 }],
    [true, 8, { slt: { freeTime: encodeNum(6), adNum: 3 }, xiPaoTime: 40, mow: { freeTime: encodeNum(4) } }],
    [true, 5, { slt: { freeTime: encodeNum(5) }, xiPaoTime: 8, mow: { freeTime: ONE } }],
  ])('resets daily limits and quests (pay edition: %s, VIP %i)', (payGame, lv, allowed) => {
    const vip = { lv, exp: ZERO, giftGeted: [] };
    const offer = vi.spyOn(WINDOWS.sign, 'make');
    const { PlayerInfo, userData, Main, game, later, tips } = begin(1, {
      now: EVENING,
      settings: { payGame },
      save: { ...save, userData: { ...used, vip } },
    });
    // The quest window is open across midnight, which is when the player is told about the new
    // quests.
    Main.open('questNode');
    // This tick is at 23:59:59 and must change nothing. The next one reaches midnight.
    later(1);
    expect(userData).toMatchObject(used);
    later(1);
    later(1);
    expect(userData).toMatchObject(allowed);
    expect(userData).toMatchObject({ rkmn: ZERO, adDiamondTime: 7, toadyQuestTimes: 0, mrhl: { d: 0, geted: [] } });
    expect(userData).toMatchObject({ todySigned: false, signDay: 0, signFirstRound: false });
    expect(userData.sdtgNum).toBeUndefined();
    const { questData, shareData, timeData, insertAdData } = PlayerInfo;
    // Counters go back to 0, but the quests already listed in `xsData` stay.
    expect(questData).toMatchObject({ killNum: [0, 0], xsData: { new: true, quest: ['5_68_0_k3x'] } });
    expect([shareData.t50_3, timeData.todyPlayTime]).toEqual([{ num: 0, done: 0 }, 2]);
    expect(insertAdData.bannerCloseTime).toBe(0);
    expect(tips).toEqual(['新的一天，任务已刷新！']);
    game.questNode?.close();
    // The window about a lost wave may open first.
    later(1);
    later(1);
    expect(offer).toHaveBeenCalledTimes(1);
  });

  it('shows the rewards of the last season before the sign-in', () => {
    // This season began 40 days ago and is over, with rewards up to level 5 still to be given.
    const zhanling = { ...newSeason(NOON - 40 * 24 * HOUR), lv: encodeNum(5) };
    const userData = { bestStage: 300, stage: 300, lastLoginDayTime: NOON - 24 * HOUR, zhanling };
    const { game, Main, seconds } = begin(0, { save: { userData } });
    seconds(4);
    // The sign-in isn't open yet but waits in the queue behind the gifts.
    expect([Boolean(game.getGiftItem), Boolean(game.sign), Main.isHavePop('sign')]).toEqual([true, false, true]);
  });

  it('leaves no damaged record, for three months', () => {
    // A warning on the console is taken as the sign of a damaged record.
    const warn = vi.spyOn(console, 'warn');
    const storage = new Map<string, string>();
    // The save is used on the first day only. Later days start from what the day before has left
    // in the storage.
    for (let day = 0; day < 90; day++) {
      const now = new Date(2026, 5, 10 + day, 12).getTime();
      const world = startGame({
        storage,
        now,
        save: day === 0 ? save : {},
      });
      world.seconds(3);
      expect(world.PlayerInfo.userData.lastLoginDayTime).toBe(new Date(2026, 5, 10 + day).getTime());
      expect(world.PlayerInfo.questData.onLine[0]).toBe(2);
    }
    expect(warn).not.toHaveBeenCalled();
  });
});

describe('daily limits', () => {
  // Two seconds before the end of June, so midnight begins a new month as well as a new day.
  const NIGHT = new Date(2026, 5, 30, 23, 59, 58).getTime();
  const { questData, shareData } = newRecords(NIGHT);
  // Takes the keys from new records, so a counter added there later is covered without a change
  // here.
  const each = <Value>(record: object, value: Value) =>
    Object.fromEntries(Object.keys(record).map((key) => [key, value]));

  /** Fields that exist once the player has used their feature, with the values of a first day. */
  const FIRST_USE = {
    userData: {
      signFirstRound: false,
      rkmn: ZERO,
      todyShared: false,
      todyChargeGift_ruzo7: 1,
      xy: { questGeted: {} },
      mrhl: { d: 0, n: ZERO, geted: [] },
      'pvpData.month': 5,
    },
    questData: { xsData: { new: true } },
  };
  // Values that differ from those of a first day. A key with dots is a path into nested records.
  const SPENT = {
    userData: {
      todyUfo: 0,
      sdtgNum: 'a9',
      zhuanpanCount: 9,
      'xy.questGeted': { 1: 1 },
      mrhl: { d: 1, n: encodeNum(20), geted: [0] },
      'activity.dayFirstPay': [6, [0]],
      'activity.dayOnLine': [encodeNum(999), [0]],
      'activity.fanbei': [0],
      dayGift: [1],
      xiPaoTime: 0,
      'pvpData.dwLv': encodeTagNum('dw', 9),
      'slt.freeTime': ZERO,
      'mow.freeTime': ZERO,
      'tiaozhan.times': 9,
      'zhanling.quest.kill': ONE,
      'zhanling.todyExp': ONE,
      'zhanling.todyLvUp': 9,
      todyZhanbu: 0,
      todyZhanbuTicket: 1,
      pvpAdSuip: 9,
      'pet.todyBread': true,
      toadyQuestTimes: 9,
      rkmn: ONE,
      todyShared: true,
      todyShareGiftGet: true,
      todySigned: true,
      signDay: 30,
      todyBuyExp30: 1,
      todyBuyExp118: 1,
      shenmiRefreshTime: 9,
      'yk.todyGet': [1, 1],
      jifenXG: { cl: 1 },
      dayXianGou: { 1: 1 },
      adDiamondTime: 0,
      tenPaoTime: 0,
      onePaoTime: 0,
    },
    questData: { ...each(questData, [999, 1]), 'xsData.new': false },
    shareData: each(shareData, { num: 99, done: 1 }),
    insertAdData: { bannerCloseTime: 9, insertShowTimes: 9 },
  };

  it.each([
    ['video', { payGame: false }, { adJifenTime: 0, adZssTime: 0, 'slt.adNum': 9 }],
    [
      'pay',
      { payGame: true, channel: 'gamexiao7' },
      { 'vip.todayPay': { num: ONE, geted: [0] }, todyChargeGift_ruzo7: 0 },
    ],
  ])('are the same after midnight as on the first day, in the %s edition', (_, settings, more) => {
    const save = { userData: { bestStage: 300, stage: 300 } };
    const { PlayerInfo, later } = begin(0, { now: NIGHT, settings, save });
    // Turns the table into places in the records: `slt.freeTime` under `userData` gives the key
    // `freeTime` and the record `PlayerInfo.userData.slt`. Looks the records up anew on each call,
    // since midnight may replace them with other objects.
    const fields = (table: object) =>
      Object.entries(table).flatMap(([name, values]) =>
        Object.entries(values as object).map(([path, value]) => {
          const [key, ...owners] = [name, ...path.split('.')].reverse();
          const record = owners.reduceRight((owner, part) => owner[part] as Fields, PlayerInfo as never as Fields);
          return { path, record, key, value };
        }),
      );
    const put = (table: object) => {
      // Clones the value, as `each` puts one and the same array under many keys and the game would
      // change them together.
      for (const { record, key, value } of fields(table)) record[key] = structuredClone(value);
    };
    const read = (table: object) => fields(table).map(({ path, record, key }) => [path, structuredClone(record[key])]);

    beginTrials();
    // Has to come before `SPENT`, whose path `xy.questGeted` needs the record `xy` to exist.
    put(FIRST_USE);
    const spent = { ...SPENT, userData: { ...SPENT.userData, ...more } };
    // Read before the spent values go in, and cloned by `read`, so later changes can't reach the
    // expected values.
    const firstDay = read(spent);
    put(spent);
    // Passes midnight in a single tick.
    later(2);
    expect(read(spent)).toEqual(firstDay);
  });
});

it('brings a save that is dated 40 days ahead back to the present', () => {
  const AWAY = 40 * 24 * HOUR;
  const settings = { payGame: true };
  const save = { userData: { bestStage: 300, stage: 300 } };
  // Plays 40 days in the future, longer than a season of 30 days, so both the day and the season
  // lie ahead of the present.
  const ahead = startGame({ now: NOON + AWAY, settings, save });
  ahead.seconds(2);
  openBoard();
  const { userData: wrong, questData } = ahead.PlayerInfo;
  Object.assign(wrong, { todySigned: true, doubleMoney: 3600, rankMoneyTime: NOON + AWAY });
  Object.assign(wrong.pet, { id: 0, youliTime: 60, yt: NOON + AWAY });
  Object.assign(wrong.zhanling, { jinJie: 1, lv: encodeNum(20) });
  Object.assign(wrong.pvpData, { guide: 0, dwLv: encodeTagNum('dw', 66) });
  questData.xsData!.yuedu = ['a9', 'b9', 'a40', 'a1'];
  // The changes above are made directly in the records, so they are saved by hand for the next
  // start.
  for (const key of ['userData', 'questData'] as const) ahead.PlayerInfo.saveUserData(key);
  ahead.seconds(1);
  ahead.host.hide();

  const { seconds, PlayerInfo } = startGame({ storage: ahead.storage, now: NOON, settings });
  seconds(2);
  openBoard();
  const { userData } = PlayerInfo;
  const today = new Date(2026, 5, 10).getTime();
  // Day and season start again today, while the level and `jinJie` are kept. The countdown has
  // lost just 2 seconds, not 40 days.
  expect(userData).toMatchObject({
    lastLoginDayTime: today,
    todySigned: false,
    doubleMoney: 3598,
    zhanling: { index: 1, jinJie: 1, lv: encodeNum(20), start: new Date(today).toISOString() },
  });
  // Times from the future are moved back, at most to the moment that the two seconds of play have
  // reached.
  for (const time of [userData.rankMoneyTime!, userData.pet.yt!]) expect(time).toBeLessThanOrEqual(NOON + 2000);
  expect([ranks.season(), ranks.stars()]).toEqual(['S6赛季', 66]);
  // The end is in seconds, unlike the other times, and lies 30 days after today's midnight.
  expect(PlayerInfo.questData.xsData).toMatchObject({
    yuedu: ['a9', 'b9', 'a40', 'a1'],
    endTime: (today + 30 * 24 * HOUR) / 1000,
  });
});

it('reads the events again when their day has changed', () => {
  // Two seconds before 16:00 UTC, which is midnight at UTC+8. The day of the events changes then,
  // whatever the local time zone.
  const { Main, later } = begin(0, { now: Date.UTC(2026, 5, 10, 15, 59, 58) });
  Main.reloadActivity = vi.fn();
  later(1);
  expect(Main.reloadActivity).not.toHaveBeenCalled();
  // The first of these ticks reaches the new day, and the others must not read the events again.
  for (let i = 0; i < 3; i++) later(1);
  expect(Main.reloadActivity).toHaveBeenCalledTimes(1);
});

describe('a travelling pet', () => {
  beforeEach(() => void newWorld(NOON));

  // A full minute costs 5 food, except the first. From 60 to 239 seconds two minutes are
  // completed, so 50 becomes 40. With 12 food the pet pays twice and stops at 180 with 2 left. Two
  // hours cost 119 × 5 = 595 of 1000. If `yt` is given, the time is taken from it: a start 100
  // seconds ago plus 1 gives 101, not 5001.
  it.each<[string, Partial<PetRecord>, food: number, seconds: number, travelled: number, left: number]>([
    ['pays for each full minute', { youliTime: 60 }, 50, 179, 239, 40],
    ['stops when it has no food left', { youliTime: 60 }, 12, 180, 180, 2],
    ['returns after two hours', { youliTime: 60 }, 1000, 3 * 3600, 7200, 405],
    ['pays nothing while the game is closed if it has just left', { youliTime: 40 }, 50, 600, 640, 50],
    ['gains nothing if the clock is set forward and back', { youliTime: 5000, yt: NOON - 100_000 }, 50, 1, 101, 50],
    ['starts again if its start lies in the future', { youliTime: 50, yt: NOON + 100_000 }, 50, 1, 1, 50],
    ['gains nothing if it is not travelling', {}, 50, 600, Number.NaN, 50],
  ])('%s', (_, record, food, seconds, travelled, left) => {
    const { pet } = PlayerInfo.userData;
    Object.assign(pet, record, { exp: encodeNum(food) });
    travel(seconds);
    // A pet that isn't travelling has no time, shown as NaN, which `toEqual` treats as equal to
    // itself.
    expect([pet.youliTime ?? Number.NaN, decodeNum(pet.exp)]).toEqual([travelled, left]);
  });

  it('counts its time twice with the light set, and returns after an hour', () => {
    const { pet } = PlayerInfo.userData;
    for (const slot of ['xl', 'head', 'shou'] as const) pet.equip[slot] = { id: 4001, n: 1, tz: 9 };
    // The set was put on directly in the record, so the skills are worked out again before the
    // journey.
    Global.refreshEquipSkill();
    Object.assign(pet, { youliTime: 60, youliTime_double: 10, exp: encodeNum(1000) });
    // The trip ends at 3600 although 7200 seconds are offered. It gains 3540 seconds, and the
    // doubled time grows by as many, from 10 to 3550.
    travel(7200);
    expect(pet).toMatchObject({ youliTime: 3600, youliTime_double: 3550 });
  });
});
