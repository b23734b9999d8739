import { dayText } from '../core/defaults.ts';
import { decodeNum } from '../core/encoding.ts';
import { shownBestStage } from '../core/features.ts';
import { now } from '../core/now.ts';
import type { ActivityProgress, EventRecord } from '../core/records.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';

/** Claimed rewards of an event. Some records identify them by index, others by the amount that they need. */
interface ClaimedRewards {
  has(index: number, need: number): boolean;
  add(index: number, need: number): void;
}

/** Properties that all kinds of events can have, including rankings. */
export interface EventTraits {
  /** Title to use if the event table has none. */
  title: string;
  /** The event needs payments, so it is hidden where nothing can be bought. */
  needsPayments?: true;
  /** The event starts over every day. */
  daily?: true;
  /** The page closes when the event ends. Other pages stay open to show the missed rewards. */
  closesAtEnd?: true;
}

/** What distinguishes an event with reward tiers from the others: its texts, and how it counts the progress. */
export interface EventKind extends EventTraits {
  /** Returns the text of the goal, such as "sign in 3 times". */
  goal(need: number): string;
  /** Returns the progress towards the goal. */
  value(need: number): number;
  /** Returns undefined if the save has no record of this event, which hides it. */
  claimed(): ClaimedRewards | undefined;
  /** The goals are store prices, which differ between channels. Goals of other events are sums of payments. */
  usesStorePrices?: true;
  /** Store page where the player can reach the goals. */
  storeTab?: 'market' | 'welfare';
  /** Returns whether the reward can't be earned any more today. */
  missed?(need: number): boolean;
  /** Returns the player's own period, for events that don't run at the same time for all players. */
  period?(): { start: number; end: number };
}

/** Duration of the event for new players, in days. */
const NEW_PLAYER_DAYS = 14;

const claimedIn = (list: unknown): ClaimedRewards | undefined =>
  Array.isArray(list) ? { has: (index) => list.includes(index), add: (index) => void list.push(index) } : undefined;

/** For events whose record is a list: version, count, claimed tiers. */
const listEvent = (record: () => ActivityProgress, title: string, goal: EventKind['goal']): EventKind => ({
  title,
  goal,
  value: () => decodeNum(record()[1]),
  claimed: () => claimedIn(record()[2]),
});

/** For events whose record is an object, which only exists in some saves. */
const objectEvent = (
  record: () => { num: string; geted: number[] } | undefined,
  title: string,
  goal: EventKind['goal'],
  traits: Partial<EventKind>,
): EventKind => ({
  title,
  goal,
  value: () => decodeNum(record()?.num),
  claimed: () => claimedIn(record()?.geted),
  ...traits,
});

const activity = (): EventRecord => PlayerInfo.userData.activity;
const timesGoal =
  (action: string): EventKind['goal'] =>
  (need) =>
    `累计${action}${need}次`;

/** All events with reward tiers. Meals and rankings have their own rules. */
export const EVENT_KINDS: Readonly<Partial<Record<EventName, EventKind>>> = {
  xinshou: {
    title: '激情闯关',
    closesAtEnd: true,
    goal: (need) => `闯关达到${need}关`,
    value: () => shownBestStage(),
    claimed: () => claimedIn(PlayerInfo.userData.xinshou?.geted),
    period() {
      // The saved start can lie in the future if the device clock was wrong.
      const joined = Math.min(now(), Date.parse(PlayerInfo.userData.xinshou!.start));
      return { start: Date.parse(dayText(joined)), end: Date.parse(dayText(joined, NEW_PLAYER_DAYS)) };
    },
  },
  lianchong: objectEvent(
    () => PlayerInfo.userData.lianchong,
    '连充狂欢',
    (need) => `累计连充${need}天`,
    {
      needsPayments: true,
      period() {
        const { start, end } = PlayerInfo.userData.lianchong!;
        return { start: Date.parse(start), end: Date.parse(end) };
      },
    },
  ),
  lianchong30: objectEvent(
    () => PlayerInfo.userData.lianchong30,
    '连充狂欢',
    (need) => `累计连充${need}天`,
    { needsPayments: true },
  ),
  dayPay: objectEvent(
    () => PlayerInfo.userData.vip.todayPay,
    '每日特惠',
    (need) => `今日充值${need}元`,
    { needsPayments: true, storeTab: 'market', daily: true, closesAtEnd: true },
  ),
  pay: objectEvent(
    () => PlayerInfo.userData.vip.activity,
    '充值有礼',
    (need) => `累计充值${need}元`,
    { needsPayments: true, storeTab: 'market' },
  ),
  dayFirstPay: {
    title: '加倍奉还',
    needsPayments: true,
    usesStorePrices: true,
    storeTab: 'market',
    daily: true,
    closesAtEnd: true,
    goal: (need) => `今日首充${need}`,
    value: (need) => (activity().dayFirstPay[0] === need ? need : 0),
    claimed: () => claimedIn(activity().dayFirstPay[1]),
    // After a first payment of 1 yuan, the next payment can still count as the first one.
    missed(need) {
      const [first, claimed] = activity().dayFirstPay;
      return claimed.length > 0 || (first > 1 && first !== need);
    },
  },
  onePay: {
    title: '单充礼包',
    needsPayments: true,
    usesStorePrices: true,
    storeTab: 'market',
    goal: (need) => `单笔充值${need}元`,
    value: (need) => (activity().onePay[1][need] ? need : 0),
    claimed: () => ({
      has: (_, need) => activity().onePay[1][need] === 2,
      add(_, need) {
        activity().onePay[1][need] = 2;
      },
    }),
  },
  costDiamond: listEvent(
    () => activity().costDiamond,
    '紫色回馈',
    (need) => `累计消耗${need}`,
  ),
  sign: listEvent(() => activity().sign, '签到有奖', timesGoal('签到')),
  changPao: listEvent(() => activity().changPao, '重铸时光', timesGoal('重铸')),
  huiShou: listEvent(() => activity().huiShou, '激情回收', timesGoal('回收')),
  killMonster: listEvent(
    () => activity().killMonster,
    '战功赫赫',
    (need) => `累计击杀${need}`,
  ),
  ufo: listEvent(() => activity().ufo, '疯狂飞碟', timesGoal('捕获')),
  pvpDrawNum: listEvent(() => activity().pvpDrawNum, '碎片大狂欢', timesGoal('抽取')),
  pvpWinNum: listEvent(
    () => PlayerInfo.userData.pvpData.activity.win,
    '大赢家',
    (need) => `获胜${need}次`,
  ),
  pvpPlayNum: listEvent(
    () => PlayerInfo.userData.pvpData.activity.playNum,
    '巅峰对战',
    (need) => `完成${need}局`,
  ),
  fenglu: listEvent(() => activity().fenglu, '俸禄至上', timesGoal('领取')),
  dayOnLine: {
    title: '在线狂欢',
    daily: true,
    closesAtEnd: true,
    goal: (need) => `今日在线${need}分钟`,
    value: () => Math.floor(decodeNum(activity().dayOnLine[0]) / 60),
    claimed: () => claimedIn(activity().dayOnLine[1]),
  },
  chou: objectEvent(
    () => PlayerInfo.userData.chou,
    '炮台大狂欢',
    (need) => `累积抽取${need}次`,
    { storeTab: 'welfare', closesAtEnd: true },
  ),
  composeStar: listEvent(
    () => activity().composeStar,
    '合成有礼',
    (need) => `合出${need}个星级炮`,
  ),
};
