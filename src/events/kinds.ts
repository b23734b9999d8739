import { dayText } from '../core/defaults.ts';
import { decodeNum } from '../core/encoding.ts';
import { shownStage } from '../core/features.ts';
import { now } from '../core/now.ts';
import type { ActivityProgress, EventRecord } from '../core/records.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';

/** Claimed rewards of an event. Some records identify them by index, others by the amount that they need. */
export interface Marks {
  has(at: number, need: number): boolean;
  add(at: number, need: number): void;
}

/** Properties that all kinds of events can have, including rankings. */
export interface EventTraits {
  /** Title to use if the event table has none. */
  title: string;
  /** The event needs payments, so it is hidden where nothing can be bought. */
  pays?: true;
  /** The event starts over every day. */
  daily?: true;
  /** The page closes when the event ends. Other pages stay open to show the missed rewards. */
  closes?: true;
}

/** How an event with reward tiers counts the player's progress. Everything else works the same for all of them. */
export interface EventKind extends EventTraits {
  goal(need: number): string;
  /** Returns the progress towards the goal. */
  value(need: number): number;
  /** Returns undefined if the player's save has no record of this event. The event is hidden then. */
  marks(): Marks | undefined;
  /** The goals are single store prices, which differ between channels, and not sums of payments. */
  priced?: true;
  /** Store page where the player can reach the goals. */
  leads?: 'market' | 'welfare';
  /** Returns whether the reward can't be earned any more today. */
  missed?(need: number): boolean;
  /** Returns the player's own period, for events that don't run at the same time for all players. */
  period?(): { start: number; end: number };
}

/** Duration of the event for new players, in days. */
const NEWCOMERS = 14;

const inList = (list: unknown): Marks | undefined =>
  Array.isArray(list) ? { has: (at) => list.includes(at), add: (at) => void list.push(at) } : undefined;

/** For events whose record is a list: version, count, claimed tiers. */
const counted = (record: () => ActivityProgress, title: string, goal: EventKind['goal']): EventKind => ({
  title,
  goal,
  value: () => decodeNum(record()[1]),
  marks: () => inList(record()[2]),
});

/** For events whose record is an object. Some saves don't have it. */
const summed = (
  record: () => { num: string; geted: number[] } | undefined,
  title: string,
  goal: EventKind['goal'],
  more: Partial<EventKind>,
): EventKind => ({ title, goal, value: () => decodeNum(record()?.num), marks: () => inList(record()?.geted), ...more });

const activity = (): EventRecord => PlayerInfo.userData.activity;
const times =
  (what: string): EventKind['goal'] =>
  (need) =>
    `累计${what}${need}次`;

/** All events with reward tiers. Meals and rankings have their own rules. */
export const EVENT_KINDS: Readonly<Partial<Record<EventName, EventKind>>> = {
  xinshou: {
    title: '激情闯关',
    closes: true,
    goal: (need) => `闯关达到${need}关`,
    value: () => shownStage(),
    marks: () => inList(PlayerInfo.userData.xinshou?.geted),
    period() {
      // The saved start can lie in the future if the device clock was wrong.
      const came = Math.min(now(), Date.parse(PlayerInfo.userData.xinshou!.start));
      return { start: Date.parse(dayText(came)), end: Date.parse(dayText(came, NEWCOMERS)) };
    },
  },
  lianchong: summed(
    () => PlayerInfo.userData.lianchong,
    '连充狂欢',
    (need) => `累计连充${need}天`,
    {
      pays: true,
      period() {
        const { start, end } = PlayerInfo.userData.lianchong!;
        return { start: Date.parse(start), end: Date.parse(end) };
      },
    },
  ),
  lianchong30: summed(
    () => PlayerInfo.userData.lianchong30,
    '连充狂欢',
    (need) => `累计连充${need}天`,
    { pays: true },
  ),
  dayPay: summed(
    () => PlayerInfo.userData.vip.todayPay,
    '每日特惠',
    (need) => `今日充值${need}元`,
    { pays: true, leads: 'market', daily: true, closes: true },
  ),
  pay: summed(
    () => PlayerInfo.userData.vip.activity,
    '充值有礼',
    (need) => `累计充值${need}元`,
    { pays: true, leads: 'market' },
  ),
  dayFirstPay: {
    title: '加倍奉还',
    pays: true,
    priced: true,
    leads: 'market',
    daily: true,
    closes: true,
    goal: (need) => `今日首充${need}`,
    value: (need) => (activity().dayFirstPay[0] === need ? need : 0),
    marks: () => inList(activity().dayFirstPay[1]),
    // After a first payment of 1 yuan, the next payment can still count as the first one.
    missed(need) {
      const [first, claimed] = activity().dayFirstPay;
      return claimed.length > 0 || (first > 1 && first !== need);
    },
  },
  onePay: {
    title: '单充礼包',
    pays: true,
    priced: true,
    leads: 'market',
    goal: (need) => `单笔充值${need}元`,
    value: (need) => (activity().onePay[1][need] ? need : 0),
    marks: () => ({
      has: (_, need) => activity().onePay[1][need] === 2,
      add(_, need) {
        activity().onePay[1][need] = 2;
      },
    }),
  },
  costDiamond: counted(
    () => activity().costDiamond,
    '紫色回馈',
    (need) => `累计消耗${need}`,
  ),
  sign: counted(() => activity().sign, '签到有奖', times('签到')),
  changPao: counted(() => activity().changPao, '重铸时光', times('重铸')),
  huiShou: counted(() => activity().huiShou, '激情回收', times('回收')),
  killMonster: counted(
    () => activity().killMonster,
    '战功赫赫',
    (need) => `累计击杀${need}`,
  ),
  ufo: counted(() => activity().ufo, '疯狂飞碟', times('捕获')),
  pvpDrawNum: counted(() => activity().pvpDrawNum, '碎片大狂欢', times('抽取')),
  pvpWinNum: counted(
    () => PlayerInfo.userData.pvpData.activity.win,
    '大赢家',
    (need) => `获胜${need}次`,
  ),
  pvpPlayNum: counted(
    () => PlayerInfo.userData.pvpData.activity.playNum,
    '巅峰对战',
    (need) => `完成${need}局`,
  ),
  fenglu: counted(() => activity().fenglu, '俸禄至上', times('领取')),
  dayOnLine: {
    title: '在线狂欢',
    daily: true,
    closes: true,
    goal: (need) => `今日在线${need}分钟`,
    value: () => Math.floor(decodeNum(activity().dayOnLine[0]) / 60),
    marks: () => inList(activity().dayOnLine[1]),
  },
  chou: summed(
    () => PlayerInfo.userData.chou,
    '炮台大狂欢',
    (need) => `累积抽取${need}次`,
    { leads: 'welfare', closes: true },
  ),
  composeStar: counted(
    () => activity().composeStar,
    '合成有礼',
    (need) => `合出${need}个星级炮`,
  ),
};
