/*
 * Checks the rules and the window of the bounty board. A helper starts a game at noon whose save
 * holds the given board record, and the imported rule functions, which take no game as an
 * argument, then act on that game, so it has to be started first. A bounty is stored as text:
 * stars, prize index, end time (0 while it is open) and tag, joined by underscores. Each monthly
 * goal is a letter and a count, and claiming it turns the a into a b. The tests prepare this
 * record, call the rules or tap buttons, and compare the record afterwards.
 */
import { describe, expect, it } from 'vitest';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { BountyRecord } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import {
  accept,
  bounties,
  claim,
  claimGoal,
  countWaiting,
  goalGains,
  hasBountyRedDot,
  openBoard,
  redraw,
  stateOf,
  useLetter,
} from '../../src/modes/bounty/bountyRules.ts';
import { PRIZE_DRAWS, PRIZES, STAR_ODDS } from '../../src/modes/bounty/bountyTables.ts';
import { startGame } from '../startGame.ts';

const HOUR = 3600;
const DAY = 24 * HOUR;
/**
 * Months count from 0, so 5 is June. The date is in local time, which makes MIDNIGHT, twelve hours
 * earlier, the start of the same local day.
 */
const NOON = new Date(2026, 5, 10, 12).getTime() / 1000;
const MIDNIGHT = NOON - 12 * HOUR;

/**
 * Without xsData the save has no board record at all, and the game has to create one. With letters
 * set to 0 both letter items are left out of the bag instead of being stored with an amount of
 * zero.
 */
function begin(xsData?: unknown, { diamonds = 1000, letters = 2 } = {}) {
  const items = [1037, 1038].map((id) => ({ id, num: encodeNum(letters) }));
  const game = startGame({
    now: 1000 * (NOON - 1),
    save: {
      userData: {
        stage: 50,
        bestStage: 50,
        diamond: encodeNum(diamonds),
        bag: { items: letters ? items : [], boxs: [], equips: [], activity: [] },
        // The player has already played today.
        lastLoginDayTime: 1000 * MIDNIGHT,
      },
      questData: (xsData === undefined ? {} : { xsData }) as never,
    },
  });
  // The game starts one second before noon, so the clock now stands at NOON and the end times of
  // accepted bounties can be compared exactly.
  game.seconds(1);
  return { game, board: () => game.PlayerInfo.questData.xsData as BountyRecord };
}

/**
 * A month that still runs for five days, so the goals aren't reset in tests that don't replace the
 * end time.
 */
const month = { endTime: NOON + 5 * DAY, yuedu: ['a0', 'a0', 'a0', 'a0'] };

describe('the board', () => {
  it('starts with seven open bounties and a month that ends at midnight', () => {
    const { board } = begin();
    expect(hasBountyRedDot()).toBe(true);
    openBoard();
    expect(board()).toEqual({
      endTime: MIDNIGHT + 30 * DAY,
      yuedu: ['a0', 'a0', 'a0', 'a0'],
      quest: expect.arrayContaining([expect.stringMatching(/^[1-7]_\d+_0_[a-z0-9]{3}$/)]),
    });
    // The arrayContaining check above is met by a single matching entry, so this count is what
    // proves that there are seven.
    expect(countWaiting()).toBe(7);
    const drawn = board().quest;
    openBoard();
    expect(board().quest).toEqual(drawn);
  });

  it('redraws open bounties and fills them up to seven on a new day, but keeps accepted ones', () => {
    const accepted = [`7_83_${NOON + 9}_aaa`, `1_40_${NOON - 9}_bbb`];
    const quest = ['4_56_0_ccc', accepted[0], '2_45_0_ddd', accepted[1]];
    // The new flag makes the board redraw on opening, after which it is removed. The end time has
    // passed by one second, so the goals start again too, even the claimed b52.
    const { board } = begin({ ...month, endTime: NOON - 1, yuedu: ['b52', 'a3', 'a0', 'a1'], quest, new: true });
    openBoard();
    expect(board().quest).toHaveLength(9);
    // Seven open bounties and two accepted ones make nine. Five new ones go in front of the two
    // open ones left from yesterday. Those keep their tags and places while their stars and prizes
    // may change, and an accepted bounty stays untouched even if it has already ended.
    expect(board().quest.slice(5)).toEqual([
      expect.stringMatching(/_0_ccc$/),
      accepted[0],
      expect.stringMatching(/_0_ddd$/),
      accepted[1],
    ]);
    expect(board()).toMatchObject({ endTime: MIDNIGHT + 30 * DAY, yuedu: month.yuedu });
    expect(board().new).toBeUndefined();
  });

  it.each([
    ['a list', ['5_68_0_k3x'], 7],
    [
      'bad entries',
      { quest: ['8_40_0_abc', '5_68_0_k3x', 7, null, '3_91_0_abc', '1_40_x_abc'], yuedu: ['b7', 'x'] },
      1,
    ],
    ['fields of another kind', { quest: 'none', yuedu: 3, endTime: {} }, 0],
  ])('opens with damaged data in the save: %s', (_, saved, whole) => {
    const { board } = begin(saved);
    openBoard();
    // A list in place of the record counts as no record, so seven bounties are drawn. In a proper
    // record the unreadable entries are dropped and not replaced: of the six in the second row
    // just 5_68_0_k3x is left.
    expect(bounties()).toHaveLength(whole);
    expect(board().yuedu.slice(1)).toEqual(['a0', 'a0', 'a0']);
    expect(board().endTime).toBe(MIDNIGHT + 30 * DAY);
  });

  it('can draw every current reward, with odds that add up to 100 %', () => {
    const places = Object.values(PRIZE_DRAWS).flatMap(({ from, odds }) => odds.map((_, index) => from + index));
    // Each prize index from 40 on must be covered exactly once and in order, so a gap or an
    // overlap between the ranges of two star counts fails here.
    expect(places).toEqual(PRIZES.map((_, index) => index).slice(40));
    for (const { odds } of Object.values(PRIZE_DRAWS)) expect(odds.reduce((sum, it) => sum + it)).toBe(100);
    expect([PRIZES[18], PRIZES[36], PRIZES[61], PRIZES[90]]).toMatchObject([
      { id: 4104, lv: 'a1' },
      { id: 4101, lv: 'a4' },
      { id: 4101, lv: 'a0' },
      { id: 4104, lv: 'a3' },
    ]);
  });
});

it('stars and rewards are drawn with the odds of the tables', () => {
  const { board } = begin({ ...month, quest: [], new: true });
  const draws = 200_000;
  board().quest = Array.from({ length: draws }, (_, index) => `1_40_0_${index}`);
  openBoard();
  const times = PRIZES.map(() => 0);
  for (const { prize } of bounties()) times[prize]++;
  // Both odds are percentages, hence the division by 10,000: a star count with 20 % and a prize
  // with 10 % would give a share of 0.02, or 4,000 of the 200,000 draws. The flattened order
  // matches the prize indexes from 40 on.
  const expected = STAR_ODDS.flatMap((star, index) =>
    PRIZE_DRAWS[index + 1].odds.map((odds) => (star * odds) / 10_000),
  );
  for (const [index, share] of expected.entries()) {
    // Allow five standard deviations.
    expect(Math.abs(times[40 + index] - draws * share)).toBeLessThan(5 * Math.sqrt(draws * share));
  }
});

describe('a bounty', () => {
  it('can be claimed once after its duration, and counts towards the monthly goal', () => {
    const { game, board } = begin({ ...month, yuedu: ['a0', 'a0', 'a0', 'b7'], quest: ['7_83_0_aaa', '1_40_0_bbb'] });
    const [long, short] = bounties();
    expect([accept(long), accept(long), claim(long)]).toEqual([1, 0, []]);
    expect(board().quest).toEqual([`7_83_${NOON + 2 * DAY}_aaa`, '1_40_0_bbb']);
    expect([accept(), accept()]).toEqual([1, 0]);
    expect(bounties().map(stateOf)).toEqual(['running', 'running']);
    // Moves both end times to noon. The pattern needs at least three digits between underscores,
    // so it skips the two-digit prize index.
    board().quest = board().quest.map((text) => text.replace(/_\d{3,}_/, `_${NOON}_`));
    game.seconds(1);
    // The variable long was read before the bounty was accepted and its end time rewritten, yet
    // the claim finds the current entry.
    expect(claim(long)).toEqual([{ kind: 'item', id: 1015, num: 1 }]);
    expect(claim(long)).toEqual([]);
    expect(board().yuedu).toEqual(['a0', 'a0', 'a0', 'b8']);
    expect(bounties()).toMatchObject([{ tag: short.tag }]);
  });

  it('can be claimed together with others, which combines equal rewards but not different crystals', () => {
    const ended = ['6_79_1_a', '7_87_1_b', '6_76_1_c', '7_85_1_d', '1_43_1_e', '2_48_1_f'];
    const { board } = begin({ ...month, quest: [...ended, '5_65_0_g'] });
    expect(claim()).toEqual([
      { kind: 'item', id: 4101, num: 1, lv: 'a2' },
      { kind: 'item', id: 4101, num: 1, lv: 'a3' },
      { kind: 'item', id: 1034, num: 9 },
      { kind: 'diamond', num: 30 },
    ]);
    // Bounties with six and seven stars count towards the third and fourth goal, those with one or
    // two stars towards none. The open bounty stays on the board.
    expect(board()).toMatchObject({ quest: ['5_65_0_g'], yuedu: ['a0', 'a0', 'a2', 'a2'] });
  });
});

it('a redraw replaces only open bounties, and only for the full price', () => {
  const quest = ['1_40_0_a', `7_83_${NOON + 9}_b`, '1_41_0_c', '1_42_0_d'];
  const { game, board } = begin({ ...month, quest }, { diamonds: 50 });
  const diamonds = () => decodeNum(game.PlayerInfo.userData.diamond);
  expect(redraw()).toBeUndefined();
  expect(diamonds()).toBe(20);
  // A redraw moves the accepted bounty b behind the open ones and doesn't fill the board up to
  // seven.
  expect(bounties().map(({ tag }) => tag)).toEqual(['a', 'c', 'd', 'b']);
  expect(board().quest[3]).toBe(quest[1]);
  const drawn = board().quest;
  expect(redraw()).toBe('钻石不足！');
  expect([board().quest, diamonds()]).toEqual([drawn, 20]);
  accept();
  // With 20 diamonds left the price is still out of reach, so this answer shows that the rules
  // look for open bounties before they look at the diamonds.
  expect(redraw()).toBe('暂无待接受的悬赏令');
});

it('a letter adds a bounty, up to a total of twenty', () => {
  const quest = Array.from({ length: 18 }, (_, index) => `1_40_0_${index}`);
  const { game } = begin({ ...month, quest });
  expect([useLetter('junior'), useLetter('senior'), useLetter('senior')]).toEqual([
    undefined,
    undefined,
    '悬赏令至多存在20个',
  ]);
  // New bounties go to the front: the senior letter brought the four stars, the junior one before
  // it the two. The refused third letter isn't used up, so one of each kind is left.
  expect(bounties().map(({ stars }) => stars)).toEqual([4, 2, ...quest.map(() => 1)]);
  expect(game.PlayerInfo.userData.bag.items).toMatchObject([{ num: encodeNum(1) }, { num: encodeNum(1) }]);
  begin({ ...month, quest: [] }, { letters: 0 });
  expect(useLetter('junior')).toBe('道具不足');
});

it('a monthly goal can be claimed once, and its crystals change every month', () => {
  // Rounds the time one day ahead down to a multiple of four and adds 2. The month is therefore
  // still running, and its end time leaves a remainder of 2 when divided by four, whatever the
  // time zone.
  const endTime = 4 * Math.floor((NOON + DAY) / 4) + 2;
  const { board } = begin({ endTime, yuedu: ['a50', 'a29', 'b15', 'a5'], quest: [] });
  expect([0, 1, 2, 3].map((goal) => goalGains(goal)[1])).toMatchObject([
    { id: 4103, num: 1, lv: 'a4' },
    { id: 4104, num: 1 },
    { id: 4101, num: 2 },
    { id: 4102, num: 2 },
  ]);
  // Goal 0 pays once with its count of 50, goal 1 falls short with 29, goal 2 is already marked as
  // claimed, and goal 3 pays with a count of 5.
  expect([0, 0, 1, 2, 3].map((goal) => claimGoal(goal).length)).toEqual([3, 0, 0, 0, 3]);
  expect(board().yuedu).toEqual(['b50', 'a29', 'b15', 'b5']);
});

it('the buttons of the board work, and the board closes at midnight', () => {
  const quest = [`4_57_${NOON + 30}_a`, '6_74_0_b'];
  const { game, board } = begin({ ...month, endTime: NOON + 12, yuedu: ['a49', 'a0', 'a0', 'a0'], quest });
  game.Main.open('xuanshang');
  game.seconds(1);
  const room = game.game.xuanshang as Node;
  const tap = (name: string) => {
    game.tap(room.find(name)!);
    game.seconds(1);
  };
  tap('acceptAll');
  expect(board().quest[1]).toMatch(/^6_74_\d{10}_b$/);
  tap('claimAll');
  expect(bounties()).toHaveLength(2);
  game.seconds(30);
  tap('claimAll');
  expect(bounties()).toHaveLength(1);
  // The month ended twelve seconds after noon, but the claim still counts towards the old goal,
  // from 49 to 50. The reset comes with the next tap on a tab.
  expect(board().yuedu[0]).toBe('a50');
  expect(game.PlayerInfo.userData.bag.items).toContainEqual({ id: 1023, num: encodeNum(1) });
  game.game.getGiftItem!.close();
  game.seconds(1);
  // The month has ended in the meantime, so the goals are reset while the window is open.
  tap('tab1');
  expect(board().yuedu[0]).toBe('a0');
  expect(board().endTime).toBeGreaterThan(NOON + 30 * DAY);
  game.Main.newDay();
  game.seconds(1);
  expect(game.game.xuanshang).toBeUndefined();
});
