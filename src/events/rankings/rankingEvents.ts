import { now } from '../../core/now.ts';
import type { RewardList, RewardState } from '../../core/rewardList.ts';
import { isRecord } from '../../core/shape.ts';
import type { EventName } from '../../data/events.ts';
import { PlayerInfo } from '../../singletons.ts';
import { gainsOf } from '../gifts.ts';
import type { EventTraits } from '../kinds.ts';
import type { PageEvent } from '../pageEvents.ts';
import { type RunningEvent, unescapeLines } from '../schedule.ts';
import { dateText, monthDay } from '../shared/dates.ts';
import { type RankingName, rankings } from './rankings.ts';

/* Events that reward the player's place in a ranking. The rewards can be claimed on the last day of the event. */

interface RankingPeriod {
  start: number;
  /** From this time on nothing counts any more, and rewards can be claimed. */
  claimableFrom: number;
  end: number;
}

interface RankingKind extends EventTraits {
  /** Verb in front of the amount, such as 充值 (paid). The ranking by stages has no amounts. */
  verb?: string;
  unit?: string;
  /** Rewards can only be claimed while the game is connected. */
  needsConnection?: true;
  /** Ranks only players who started at the same time. This needs a ranking service. */
  newPlayersOnly?: true;
  /** Returns whether the reward has been claimed. Each player gets one reward, whatever their place. */
  isClaimed(): boolean;
  mark(): void;
}

const user = () => PlayerInfo.userData;
const activity = () => user().activity;

/** For rankings whose claim is stored in a field of a record. */
const claimIn = <K extends PropertyKey>(record: () => { [P in K]?: number }, key: K) => ({
  isClaimed: () => Boolean(record()[key]),
  mark() {
    record()[key] = 1;
  },
});

const PAYMENTS = { needsPayments: true, verb: '充值', unit: '元', needsConnection: true } as const;
const DIAMONDS = { verb: '消耗' } as const;

const KINDS: Readonly<Record<RankingName, RankingKind>> = {
  topUP: { title: '充值榜', ...PAYMENTS, ...claimIn(() => activity().topUP, 1) },
  useUP: { title: '花钻榜', ...DIAMONDS, ...claimIn(() => activity().useUP, 2) },
  newpTopUP: { title: '充值冲榜', newPlayersOnly: true, ...PAYMENTS, ...claimIn(activity, 'newpTopUPGeted') },
  newpUseUP: { title: '花钻冲榜', newPlayersOnly: true, ...DIAMONDS, ...claimIn(activity, 'newpUseUPGeted') },
  rank: {
    title: '新服冲榜',
    newPlayersOnly: true,
    needsConnection: true,
    isClaimed: () => Boolean(user().rankMathGiftGeted || user().rt),
    mark: () => Object.assign(user(), { rankMathGiftGeted: true, rt: 3 }),
  },
};

export const isRanking = (name: EventName): name is RankingName => name in KINDS;

const DAY = 24 * 3600 * 1000;

/** Returns the start of the ranking's last day, which is reserved for claiming rewards. */
export const lastDayOf = ({ end }: { end: number }): number => end - DAY;

/** Accounts that started earlier have no new players' rankings by payments and by diamonds. */
const FIRST_NEW_PLAYER_RANKING = Date.UTC(2021, 9, 20, 16);
/** New players don't see general rankings that start within this time after their own rankings, in ms. */
const NEW_PLAYER_TIME = 8 * DAY;

/**
 * Returns the period of the new players' rankings. A service writes it to the save and then calls
 * `Main.reloadActivity`.
 */
function newPlayerPeriod(): RankingPeriod | undefined {
  const { rankActivity } = user();
  if (!isRecord(rankActivity)) return undefined;
  const { startTime, giftTime, endTime } = rankActivity;
  const [start, claimableFrom, end] = [startTime, giftTime, endTime].map((date) => new Date(date).getTime());
  return { start, claimableFrom, end };
}

/** Returns undefined if the ranking isn't meant for this player. */
function periodOf(name: RankingName, event: RunningEvent): RankingPeriod | undefined {
  const newPlayers = newPlayerPeriod();
  if (!KINDS[name].newPlayersOnly) {
    const isNewPlayer = newPlayers && event.start - newPlayers.start < NEW_PLAYER_TIME;
    return isNewPlayer ? undefined : { start: event.start, claimableFrom: lastDayOf(event), end: event.end };
  }
  if (!newPlayers || (name !== 'rank' && newPlayers.start < FIRST_NEW_PLAYER_RANKING)) return undefined;
  const { start, claimableFrom, end } = newPlayers;
  // An invalid date is NaN, which makes the comparisons fail.
  return start < claimableFrom && claimableFrom < end ? newPlayers : undefined;
}

/** Up to this place, each place has its own reward, which shows the name of the player who holds it. */
const LAST_NAMED_PLACE = 5;
/** From this value on, a tier rewards every player who is ranked. */
const ALL_RANKED = 99999;

function titleOf(name: RankingName, need: number): string {
  if (need >= ALL_RANKED) return '重在参与';
  const isNamed = need <= LAST_NAMED_PLACE;
  const place = isNamed ? `排行第${need}名` : `排行前${need}名`;
  const { verb } = KINDS[name];
  const [player, amount = 0] = rankings(name)?.best[need - 1] ?? [];
  if (!verb || amount <= 0) return place;
  return [place, ...(isNamed && player ? [player] : []), `${verb}${amount}`].join('  ');
}

function placeRewards(name: RankingName, { giftList = [] }: RunningEvent, period: RankingPeriod): RewardList {
  const { isClaimed, mark, needsConnection } = KINDS[name];
  const state = (index: number): RewardState => {
    if (now() < period.claimableFrom) return 'scheduled';
    if (now() >= period.end) return 'expired';
    const place = rankings(name)?.place;
    if (!place) return 'unranked';
    const hasBetterReward = place <= (giftList[index - 1]?.need ?? 0);
    if (!hasBetterReward && place <= giftList[index].need) return isClaimed() ? 'claimed' : 'claimable';
    return hasBetterReward || isClaimed() ? 'superseded' : 'unreached';
  };
  return {
    get size() {
      const { last = ALL_RANKED } = rankings(name) ?? {};
      // Hide tiers for places that don't exist in this ranking.
      return giftList.filter((_, index) => index === 0 || giftList[index - 1].need < last).length;
    },
    title: (index) => titleOf(name, giftList[index].need),
    gifts: (index) => gainsOf(giftList[index].gift),
    state,
    markClaimed: mark,
    claimDay: monthDay(period.claimableFrom),
    online: needsConnection,
  };
}

/** Returns the player's own amount and place as a text. */
function ownRankText(name: RankingName): string {
  const { verb, unit = '' } = KINDS[name];
  const { amount, place } = rankings(name) ?? { amount: 0 };
  if (!verb) return place ? `我的排名\n${place}` : '';
  if (amount <= 0) return '';
  return `${verb}${amount}${unit}\n${place ? `排名${place}` : '未上榜'}`;
}

const STAGES_HINT = '注：点击排行榜才会更新数据（间隔5分钟）';

/** Creates the event of a ranking. Returns undefined if the ranking isn't meant for this player. */
export function rankingEvent(name: RankingName, config: RunningEvent): PageEvent | undefined {
  const period = periodOf(name, config);
  if (!period) return undefined;
  const kind = KINDS[name];
  const closingText = `${dateText(period.end)}关闭领奖`;
  return {
    name,
    title: config.title ?? kind.title,
    desc:
      name === 'rank'
        ? `冲击排行榜获大礼，${closingText}\n${STAGES_HINT}`
        : `${unescapeLines(config.desc)}\n${closingText}`,
    ...period,
    kind,
    config,
    rewards: placeRewards(name, config, period),
    ownRank: () => ownRankText(name),
    isAvailable: () => rankings(name) !== undefined,
  };
}
