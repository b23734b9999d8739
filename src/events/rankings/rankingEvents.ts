import type { Ladder, Stand } from '../../core/ladder.ts';
import { now } from '../../core/now.ts';
import { isRecord } from '../../core/shape.ts';
import type { EventName } from '../../data/events.ts';
import { PlayerInfo } from '../../singletons.ts';
import { gainsOf } from '../gifts.ts';
import type { EventTraits } from '../kinds.ts';
import type { OpenEvent } from '../openEvents.ts';
import { dateText, monthDay } from '../room/dates.ts';
import { linesOf, type RunningEvent } from '../schedule.ts';
import { type RankingName, rankings } from './rankings.ts';

/** Events that reward a place among all players, on the days after the ranking itself. */

interface Period {
  start: number;
  /** From then on nothing counts any more, and rewards can be taken. */
  rewards: number;
  end: number;
}

interface RankingKind extends EventTraits {
  /** What the players have done with their amounts. */
  did?: string;
  unit?: string;
  /** Its rewards are given only with a connection. */
  online?: true;
  /** It is held among those who came at the same time, and only a service brings them together. */
  newcomers?: true;
  /** Claimed once, whatever the place. */
  taken(): boolean;
  mark(): void;
}

const user = () => PlayerInfo.userData;
const activity = () => user().activity;

/** Where a record says that the reward has been claimed. */
const markedIn = <K extends PropertyKey>(record: () => { [P in K]?: number }, key: K) => ({
  taken: () => Boolean(record()[key]),
  mark() {
    record()[key] = 1;
  },
});

const PAID = { pays: true, did: '充值', unit: '元', online: true } as const;
const SPENT = { did: '消耗' } as const;

const KINDS: Readonly<Record<RankingName, RankingKind>> = {
  topUP: { title: '充值榜', ...PAID, ...markedIn(() => activity().topUP, 1) },
  useUP: { title: '花钻榜', ...SPENT, ...markedIn(() => activity().useUP, 2) },
  newpTopUP: { title: '充值冲榜', newcomers: true, ...PAID, ...markedIn(activity, 'newpTopUPGeted') },
  newpUseUP: { title: '花钻冲榜', newcomers: true, ...SPENT, ...markedIn(activity, 'newpUseUPGeted') },
  rank: {
    title: '新服冲榜',
    newcomers: true,
    online: true,
    taken: () => Boolean(user().rankMathGiftGeted || user().rt),
    mark: () => Object.assign(user(), { rankMathGiftGeted: true, rt: 3 }),
  },
};

export const isRanking = (name: EventName): name is RankingName => name in KINDS;

const DAY = 24 * 3600 * 1000;

/** The last day of a ranking is for its rewards. */
export const rewardsFrom = ({ end }: { end: number }): number => end - DAY;

/** Rankings of paid and spent money among newcomers are held since then. */
const FIRST_NEWCOMERS = Date.UTC(2021, 9, 20, 16);
/** Newcomers have their own rankings first. */
const AMONG_NEWCOMERS = 8 * DAY;

/** That of the newcomers. A service sets it, and then has the events read anew: `Main.reloadActivity`. */
function newcomersPeriod(): Period | undefined {
  const { rankActivity } = user();
  if (!isRecord(rankActivity)) return undefined;
  const { startTime, giftTime, endTime } = rankActivity;
  const [start, rewards, end] = [startTime, giftTime, endTime].map((date) => new Date(date).getTime());
  return { start, rewards, end };
}

function periodOf(name: RankingName, { start, end }: RunningEvent): Period | undefined {
  const own = newcomersPeriod();
  if (!KINDS[name].newcomers) {
    return own && start - own.start < AMONG_NEWCOMERS ? undefined : { start, rewards: rewardsFrom({ end }), end };
  }
  if (!own || (name !== 'rank' && own.start < FIRST_NEWCOMERS)) return undefined;
  // A date that can't be read is neither before nor after another.
  return own.start < own.rewards && own.rewards < own.end ? own : undefined;
}

/** Up to here places have names, and rewards of their own. */
const NAMED = 5;
const EVERYBODY = 99999;

function titleOf(name: RankingName, need: number): string {
  if (need >= EVERYBODY) return '重在参与';
  const named = need <= NAMED;
  const place = named ? `排行第${need}名` : `排行前${need}名`;
  const { did } = KINDS[name];
  const [player, amount = 0] = rankings(name)?.best[need - 1] ?? [];
  if (!did || amount <= 0) return place;
  return [place, ...(named && player ? [player] : []), `${did}${amount}`].join('  ');
}

function placesLadder(name: RankingName, { giftList = [] }: RunningEvent, { rewards, end }: Period): Ladder {
  const { taken, mark, online } = KINDS[name];
  const stand = (at: number): Stand => {
    const present = now();
    if (present < rewards) return 'later';
    if (present >= end) return 'over';
    const place = rankings(name)?.place;
    if (!place) return 'unranked';
    const better = place <= (giftList[at - 1]?.need ?? 0);
    if (!better && place <= giftList[at].need) return taken() ? 'taken' : 'take';
    return better || taken() ? 'passed' : 'short';
  };
  return {
    get size() {
      const { last = EVERYBODY } = rankings(name) ?? {};
      // Places that nobody can have are no promise.
      return giftList.filter((_, at) => at === 0 || giftList[at - 1].need < last).length;
    },
    title: (at) => titleOf(name, giftList[at].need),
    gifts: (at) => gainsOf(giftList[at].gift),
    stand,
    mark,
    day: monthDay(rewards),
    online,
  };
}

/** What the player has reached himself. */
function ownText(name: RankingName): string {
  const { did, unit = '' } = KINDS[name];
  const { amount, place } = rankings(name) ?? { amount: 0 };
  if (!did) return place ? `我的排名\n${place}` : '';
  return amount > 0 ? `${did}${amount}${unit}\n${place ? `排名${place}` : '未上榜'}` : '';
}

const STAGES_HINT = '注：点击排行榜才会更新数据（间隔5分钟）';

export function rankingEvent(name: RankingName, written: RunningEvent): OpenEvent | undefined {
  const period = periodOf(name, written);
  if (!period) return undefined;
  const kind = KINDS[name];
  const closes = `${dateText(period.end)}关闭领奖`;
  return {
    name,
    title: written.title ?? kind.title,
    desc: name === 'rank' ? `冲击排行榜获大礼，${closes}\n${STAGES_HINT}` : `${linesOf(written.desc)}\n${closes}`,
    ...period,
    kind,
    written,
    ladder: placesLadder(name, written, period),
    own: () => ownText(name),
    isHeld: () => rankings(name) !== undefined,
  };
}
