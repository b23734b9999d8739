import { now } from '../../core/now.ts';
import type { RewardList, RewardState } from '../../core/rewardList.ts';
import { isRecord } from '../../core/shape.ts';
import type { EventName } from '../../data/events.ts';
import { PlayerInfo } from '../../singletons.ts';
import { gainsOf } from '../gifts.ts';
import type { EventTraits } from '../kinds.ts';
import type { OpenEvent } from '../openEvents.ts';
import { dateText, monthDay } from '../room/dates.ts';
import { linesOf, type RunningEvent } from '../schedule.ts';
import { type RankingName, rankings } from './rankings.ts';

/** Events that reward the player's place among all players. The rewards can be claimed once the ranking has ended. */

interface Period {
  start: number;
  /** From this time on nothing counts any more, and rewards can be claimed. */
  rewards: number;
  end: number;
}

interface RankingKind extends EventTraits {
  /** Verb for the amount in the texts, such as 充值 (paid). */
  did?: string;
  unit?: string;
  /** Rewards can only be claimed while the game is connected. */
  online?: true;
  /** Ranks only players who started at the same time. This needs a ranking service. */
  newcomers?: true;
  /** Returns whether the reward has been claimed. Each player gets one reward, whatever their place. */
  taken(): boolean;
  mark(): void;
}

const user = () => PlayerInfo.userData;
const activity = () => user().activity;

/** Stores the claim in a field of the given record. */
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

/** Returns the start of the ranking's last day, which is reserved for claiming rewards. */
export const rewardsFrom = ({ end }: { end: number }): number => end - DAY;

/** Start date of the first new players' rankings by payments and by diamonds. Older accounts don't have them. */
const FIRST_NEWCOMERS = Date.UTC(2021, 9, 20, 16);
/** New players don't see general rankings that start within this time after their own rankings, in ms. */
const AMONG_NEWCOMERS = 8 * DAY;

/**
 * Returns the period of the new players' rankings. A service writes it to the save and then calls
 * `Main.reloadActivity`.
 */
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
  // An invalid date is NaN, so both comparisons fail.
  return own.start < own.rewards && own.rewards < own.end ? own : undefined;
}

/** Up to this place, every place has its own reward and shows the player's name. */
const NAMED = 5;
/** From this value on, a tier rewards every player who is ranked. */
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

function placesLadder(name: RankingName, { giftList = [] }: RunningEvent, { rewards, end }: Period): RewardList {
  const { taken, mark, online } = KINDS[name];
  const stand = (at: number): RewardState => {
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
      // Hide tiers for places that don't exist in this ranking.
      return giftList.filter((_, at) => at === 0 || giftList[at - 1].need < last).length;
    },
    title: (at) => titleOf(name, giftList[at].need),
    gifts: (at) => gainsOf(giftList[at].gift),
    state: stand,
    mark,
    day: monthDay(rewards),
    online,
  };
}

/** Returns the player's own amount and place as a text. */
function ownText(name: RankingName): string {
  const { did, unit = '' } = KINDS[name];
  const { amount, place } = rankings(name) ?? { amount: 0 };
  if (!did) return place ? `我的排名\n${place}` : '';
  return amount > 0 ? `${did}${amount}${unit}\n${place ? `排名${place}` : '未上榜'}` : '';
}

const STAGES_HINT = '注：点击排行榜才会更新数据（间隔5分钟）';

/** Creates the event of a ranking. Returns undefined if the ranking has no period for this player. */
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
    config: written,
    ladder: placesLadder(name, written, period),
    own: () => ownText(name),
    isAvailable: () => rankings(name) !== undefined,
  };
}
