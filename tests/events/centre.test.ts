/*
 * Checks events from their reward rules up to the windows that show them. The first group builds
 * events from plain data, writes progress into the record of a started game, and compares the text
 * of each row with what can really be claimed. The second group opens the event list and its pages
 * in a simulated game, taps, lets seconds pass, and looks at windows, texts and balances. The
 * rules take neither player nor clock as arguments, so a game must be started before they are
 * used.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { getStoreMoneyBaseNum } from '../../src/core/economy.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { useNow } from '../../src/core/now.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { UserData } from '../../src/core/records.ts';
import { claimReward } from '../../src/core/rewardList.ts';
import type { EventName } from '../../src/data/events.ts';
import { PAGE } from '../../src/data/pages.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { EventIcon } from '../../src/events/centre/eventIcon.ts';
import { arrangeEventList, eventListLayout } from '../../src/events/centre/eventListLayout.ts';
import { pageEventsOf } from '../../src/events/pageEvents.ts';
import { TIME_FORMAT } from '../../src/ui/countdown.ts';
import { ItemCell } from '../../src/ui/itemCell.ts';
import { rewardRowOf } from '../../src/ui/rewardListRow.ts';
import { RewardRow } from '../../src/ui/rewardRow.ts';
import { startGame } from '../startGame.ts';

const DAY = 24 * 3600 * 1000;
const NOON = new Date(2027, 0, 1, 12).getTime();

/**
 * Walks the tree depth first: a match comes before the matches inside it, and the given node
 * itself is not tested. Tests that pick the first row or certain cells by position depend on this
 * order.
 */
const allOf = <T extends Node>(node: Node, kind: new (...args: never[]) => T): T[] =>
  node.children.flatMap((child) => [...(child instanceof kind ? [child] : []), ...allOf(child, kind)]);

const play = (userData: object = {}, now = NOON, payGame = false) => {
  const world = startGame({
    save: { userData: { stage: 128, bestStage: 128, ...userData } },
    now,
    settings: { payGame, cantPay: !payGame },
  });
  world.seconds(2);
  return world;
};

describe('the rewards of an event', () => {
  // Every goal grants the same gift, so the cases differ in progress, claims and period alone.
  const gift = [{ giftId: 'diamond', giftCount: 10 }];
  const rewardsOf = (name: EventName, needs: readonly number[], [start, end]: readonly number[]) =>
    pageEventsOf({ [name]: { desc: '', start, end, giftList: needs.map((need) => ({ need, gift })) } })[0].rewards;

  const RUNS = [NOON - DAY, NOON + DAY];
  const EARLY = [NOON + DAY, NOON + 2 * DAY];
  // The end of a period is exclusive: this event is already over at NOON.
  const OVER = [NOON - DAY, NOON];
  const paid = (num: number, geted: number[] = []) => ({ num: encodeNum(num), geted });

  let userData: UserData;
  // Claims change the player's record, so each case needs a new game.
  beforeEach(() => {
    userData = play({}, NOON, true).PlayerInfo.userData;
  });

  // Most records hold a version, the progress and the indices of claimed goals. Time is counted in
  // full minutes: 599 seconds reach the goal of 9 minutes but not that of 10. A saved stage of 128
  // is shown as 129, which decides between the goals 129 and 130. The first payment of a day must
  // match a goal exactly, so 45 yuan meet neither 6 nor 68, while a payment of one yuan still
  // leaves the way to the store open. For single payments, 1 marks a claimable goal and 2 a
  // claimed one.
  it.each<[EventName, string, number[], number[], (user: UserData) => void, string]>([
    [
      'costDiamond',
      'runs',
      RUNS,
      [1000, 2000, 5000],
      ({ activity }) => Object.assign(activity, { costDiamond: [1, encodeNum(2000), [0]] }),
      '累计消耗1000 已领取, 累计消耗2000 领取, 累计消耗5000 未达到',
    ],
    [
      'killMonster',
      'is over',
      OVER,
      [5, 10, 20],
      ({ activity }) => Object.assign(activity, { killMonster: [1, encodeNum(10), [0]] }),
      '累计击杀5 已领取, 累计击杀10 已过期, 累计击杀20 已过期',
    ],
    [
      'ufo',
      'has not begun',
      EARLY,
      [5, 10],
      ({ activity }) => Object.assign(activity, { ufo: [1, encodeNum(5), []] }),
      '累计捕获5次 时间未到, 累计捕获10次 未达到',
    ],
    [
      'pay',
      'has not begun',
      EARLY,
      [6, 30],
      ({ vip }) => Object.assign(vip.activity!, paid(6)),
      '累计充值6元 时间未到, 累计充值30元 前往',
    ],
    [
      'dayOnLine',
      'a second before ten minutes',
      RUNS,
      [9, 10],
      ({ activity }) => Object.assign(activity, { dayOnLine: [encodeNum(599), []] }),
      '今日在线9分钟 领取, 今日在线10分钟 未达到',
    ],
    [
      'xinshou',
      'counts shown stages',
      RUNS,
      [100, 129, 130],
      ({ xinshou }) => Object.assign(xinshou!, { geted: [0] }),
      '闯关达到100关 已领取, 闯关达到129关 领取, 闯关达到130关 未达到',
    ],
    [
      'dayFirstPay',
      'paid',
      RUNS,
      [6, 45, 68],
      ({ activity }) => Object.assign(activity, { dayFirstPay: [45, []] }),
      '今日首充6 不符合, 今日首充45 领取, 今日首充68 不符合',
    ],
    [
      'dayFirstPay',
      'claimed',
      RUNS,
      [6, 45],
      ({ activity }) => Object.assign(activity, { dayFirstPay: [45, [1]] }),
      '今日首充6 不符合, 今日首充45 已领取',
    ],
    [
      'dayFirstPay',
      'with one yuan',
      RUNS,
      [6, 45],
      ({ activity }) => Object.assign(activity, { dayFirstPay: [1, []] }),
      '今日首充6 前往, 今日首充45 前往',
    ],
    [
      'onePay',
      'runs',
      RUNS,
      [6, 45, 68],
      ({ activity }) => Object.assign(activity, { onePay: [1, { 6: 1, 45: 2 }] }),
      '单笔充值6元 领取, 单笔充值45元 已领取, 单笔充值68元 前往',
    ],
  ])('%s %s', (name, _, period, needs, prepare, expected) => {
    prepare(userData);
    const rewards = rewardsOf(name, needs, name === 'xinshou' ? RUNS : period);
    const rows = needs.map((_need, index) => rewardRowOf(rewards, index));
    expect(rows.map(({ title, text }) => `${title} ${text}`).join(', ')).toBe(expected);
    const before = JSON.stringify(userData.activity);
    const takeable = rows.map(({ state }) => state === 'claimable');
    // Tries every goal once, whatever its row says. The first round must succeed for exactly the
    // rows shown as claimable, and the second for none.
    const twice = () => needs.map((_need, index) => claimReward(rewards, index).length > 0);
    expect([twice(), twice()]).toEqual([takeable, takeable.map(() => false)]);
    // A refused claim must leave no trace in the counters.
    if (!takeable.includes(true)) expect(JSON.stringify(userData.activity)).toBe(before);
  });

  // Both ends of a meal time belong to it: 13:30:00 still counts, 13:30:01 does not. The expected
  // answer is the reason given after the claims, so "already claimed" implies that the first claim
  // succeeded.
  it.each([
    ['11:59:59', '时间不符合条件'],
    ['12:00:00', '该时间段已经领过'],
    ['13:30:00', '该时间段已经领过'],
    ['13:30:01', '时间不符合条件'],
    ['17:30:00', '该时间段已经领过'],
  ])('at %s the meal gift can be claimed at most once', (clock, answer) => {
    const [start, end] = RUNS;
    const times = { getTime1: ['12:00:00', '13:30:00'], getTime2: ['17:30:00', '19:00:00'] };
    const { rewards } = pageEventsOf({ dayGift: { desc: '', start, end, gift, ...times } })[0];
    useNow(() => new Date(`2027/1/1 ${clock}`).getTime());
    expect(claimReward(rewards, 0)).toHaveLength(answer === '该时间段已经领过' ? 1 : 0);
    expect(claimReward(rewards, 0)).toEqual([]);
    expect(rewards.reason?.(0)).toBe(answer);
  });
});

describe('the event centre', () => {
  it.each([
    [2, 2],
    [25, 25],
    [32, 30],
  ])('shows %d icons, %d of them without scrolling', (count, seen) => {
    const { stage } = play();
    const icons = Array.from({ length: count }, (_, index) => new EventIcon('sign', String(index)));
    const { node, parts } = eventListLayout();
    arrangeEventList(parts, icons);
    stage.root.add(node);
    const { listNode } = parts;
    // The icons share one parent, so the first one's parent converts the position of each. An icon
    // counts as seen if its position lies inside the list, even if its edge is cut off.
    const isSeen = ({ x, y }: Node) => listNode.contains(listNode.fromWorld(icons[0].parent!.toWorld({ x, y })));
    expect(icons.filter(isSeen)).toHaveLength(seen);
    // Scrolled to the end, the list must show the last icon, or some events could not be reached.
    listNode.offset = listNode.maxOffset;
    expect(isSeen(icons.at(-1)!)).toBe(true);
  });

  it('formats the remaining time', () => {
    const { rough } = TIME_FORMAT;
    // Two units at most are shown, and hours that are zero are left out. 725 seconds are 12 * 60 +
    // 5, and seconds have two digits.
    expect([2 * 86400 + 5 * 3600 + 60, 2 * 86400 + 59, 3600, 725, 59, 9].map(rough)).toEqual([
      '2天5小时',
      '2天',
      '1小时',
      '12分钟05秒',
      '59秒',
      '09秒',
    ]);
  });

  // The version 20261230 belongs to the period that contains NOON. With another version, the 1500
  // diamonds would be dropped as progress of an old period.
  const REACHED = { activity: { costDiamond: [20261230, encodeNum(1500), []], dayOnLine: [encodeNum(700), []] } };

  // Opens the list first and the page on top of it, as a player would. The row is looked up once,
  // but icons and diamonds are functions, because they must be read again after time has passed.
  function open(name: EventName, now = NOON, payGame = false) {
    const world = play(REACHED, now, payGame);
    const { Main, PlayerInfo, game, seconds } = world;
    Main.open('activity');
    seconds(1);
    Main.open('activityPage', name);
    seconds(1);
    const [row] = allOf(game.activityPage!, RewardRow);
    const icons = () => (game.activity ? allOf(game.activity, EventIcon).map((icon) => icon.name) : undefined);
    return { ...world, Main, PlayerInfo, game, row, icons, diamonds: () => decodeNum(PlayerInfo.userData.diamond) };
  }

  it('closes on a tap outside the window, but not on a tap between the icons', () => {
    const { Main, game, seconds, stage } = play();
    Main.open('activity');
    seconds(1);
    const tapAt = (y: number) => {
      stage.touches.start(0, 0, y);
      stage.touches.end(0);
      seconds(1);
      return game.activity !== undefined;
    };
    // The order matters: the tap between the icons has to come first, since the second one closes
    // the window.
    expect([tapAt(-180), tapAt(-300)]).toEqual([true, false]);
  });

  it('grants a reward only once, even if its button is tapped twice', () => {
    const { row, tap, seconds, diamonds } = open('costDiamond');
    const before = diamonds();
    tap(row.button);
    // No time passes between the taps, so the claim itself has to refuse the second one.
    tap(row.button);
    seconds(1);
    expect([diamonds() - before, row.button.active]).toEqual([68, false]);
  });

  it('shows the details of an item when its cell is tapped', () => {
    const { game, row, tap, seconds } = open('costDiamond');
    // The second cell is skipped. Diamonds have no details to show, so their tap must open
    // nothing.
    const [diamonds, , tickets] = allOf(row, ItemCell);
    tap(diamonds);
    seconds(1);
    expect(game.itemDetailsNode).toBeUndefined();
    tap(tickets);
    seconds(1);
    expect(game.itemDetailsNode?.active).toBe(true);
  });

  it('leads to the store if a goal needs payments', () => {
    const { Main, game, row, tap, seconds } = open('pay', NOON, true);
    tap(row.button);
    seconds(2);
    expect([Main.nowIndex, game.activityPage, game.activity]).toEqual([PAGE.store, undefined, undefined]);
  });

  it('tells when the store unlocks, and stays open until then', () => {
    const { Main, PlayerInfo, game, row, tap, seconds } = open('pay', NOON, true);
    const { button } = row;
    // Saved stages are one behind the shown ones: 39 is shown as stage 40, still one short of
    // stage 41, and 40 is shown as 41.
    PlayerInfo.userData.stage = PlayerInfo.userData.bestStage = 39;
    seconds(1);
    expect(button.text).toBe('第41关解锁');
    tap(button);
    seconds(2);
    // While the store is locked, the tap must neither change the page nor close the window.
    expect([Main.nowIndex, game.activityPage?.active]).toEqual([PAGE.battle, true]);
    PlayerInfo.userData.stage = PlayerInfo.userData.bestStage = 40;
    seconds(1);
    expect(button.text).toBe('前往');
  });

  it('updates the gold amounts when the stage changes', () => {
    const { PlayerInfo, row, seconds } = open('dayGift');
    const amounts = () => allOf(row, Label).map(({ text }) => text);
    // Computes the expected text anew at each call, because the base amount depends on the stage.
    const gold = () => `x${NumMath.numToString(NumMath.multi(getStoreMoneyBaseNum(), 10))}`;
    const before = gold();
    expect(amounts()).toContain(before);
    PlayerInfo.userData.stage += 20;
    seconds(1);
    // Makes sure that the amount differs at the new stage; otherwise the next check would also
    // pass with an old text.
    expect(gold()).not.toBe(before);
    expect(amounts()).toContain(gold());
  });

  it('runs the fixed periods of 2022 if recurring events are turned off', () => {
    const now = new Date(2022, 10, 5, 12).getTime();
    const { game, Main, seconds, PlayerInfo } = startGame({
      save: { userData: { stage: 300, bestStage: 300 } },
      now,
      settings: { events: false, payGame: true, cantPay: false },
    });
    seconds(1);
    Main.open('activity');
    seconds(1);
    const shown = allOf(game.activity!, EventIcon).map((icon) => icon.name);
    expect(shown).toEqual(expect.arrayContaining(['costDiamond', 'dayPay', 'onePay', 'pay', 'pvpWinNum', 'dayOnLine']));
    expect(PlayerInfo.userData.xy).toBeUndefined();
  });

  it('keeps the page of an event open after its end, but grants no more rewards', () => {
    // Midnight at the start of January 6 in UTC+8, seven days after the version date of the saved
    // progress.
    const end = Date.UTC(2027, 0, 5, 16);
    const { game, row, icons, tap, seconds, diamonds } = open('costDiamond', end - 60_000);
    const before = diamonds();
    expect(icons()).toContain('costDiamond');
    useNow(() => end);
    // The tap follows the jump of the clock at once, before the page has had a second to update,
    // so a button that still looks usable must grant nothing.
    tap(row.button);
    seconds(2);
    expect([diamonds(), row.button.active, game.activityPage?.active]).toEqual([before, false, true]);
    expect(icons()).not.toContain('costDiamond');
  });

  it('closes the page of a daily event when the event ends', () => {
    // This event ends at midnight in local time, unlike the one above. Its page and the list both
    // close.
    const end = new Date(2027, 0, 3).getTime();
    const { game, icons, seconds } = open('dayOnLine', end - 60_000);
    expect(icons()).toContain('dayOnLine');
    useNow(() => end);
    seconds(2);
    expect([game.activityPage, game.activity]).toEqual([undefined, undefined]);
  });
});
