import { channelPrice } from '../core/channelPrice.ts';
import { checkActivityOn } from '../core/eventConditions.ts';
import { isOpen } from '../core/features.ts';
import { now } from '../core/now.ts';
import type { RewardList, RewardState } from '../core/rewardList.ts';
import { EVENT_NAMES, type EventName } from '../data/events.ts';
import { runSafely } from '../engine/failures.ts';
import { Global } from '../singletons.ts';
import { gainsOf } from './gifts.ts';
import { goToStore } from './goToStore.ts';
import { EVENT_KINDS, type EventKind, type EventTraits } from './kinds.ts';
import { mealRewards } from './meals.ts';
import { isRanking, rankingEvent } from './rankings/rankingEvents.ts';
import { type RunningEvent, type RunningEvents, unescapeLines } from './schedule.ts';

/** An event with a page in the event centre: its texts, its period in ms, and its rewards. */
export interface PageEvent {
  name: EventName;
  title: string;
  desc: string;
  start: number;
  end: number;
  kind?: EventTraits;
  config: RunningEvent;
  rewards: RewardList;
  /** Rankings only: time from which rewards can be claimed, in ms. */
  claimableFrom?: number;
  /** Rankings only: returns the player's own amount and place as a text. */
  ownRank?(): string;
  /** Rankings only: returns whether the ranking is available. */
  isAvailable?(): boolean;
}

function tierRewards(kind: EventKind, { giftList = [] }: RunningEvent, start: number, end: number): RewardList {
  const needs = giftList.map(({ need }) => (kind.usesStorePrices ? channelPrice(need) : need));
  const state = (index: number): RewardState => {
    const need = needs[index];
    if (kind.claimed()?.has(index, need)) return 'claimed';
    if (now() >= end) return 'expired';
    if (kind.missed?.(need)) return 'ineligible';
    if (kind.value(need) >= need) return now() < start ? 'tooEarly' : 'claimable';
    return kind.storeTab ? 'reachable' : 'unreached';
  };
  return {
    size: giftList.length,
    title: (index) => kind.goal(needs[index]),
    gifts: (index) => gainsOf(giftList[index].gift),
    state,
    progress: (index) => [kind.value(needs[index]), needs[index]],
    markClaimed: (index) => kind.claimed()?.add(index, needs[index]),
    openGoal: () => goToStore(kind.storeTab!),
  };
}

/** Events with a page, in the order of the event centre. Meals come first. */
const PAGE_ORDER: readonly EventName[] = [
  'dayGift',
  ...EVENT_NAMES.filter((name) => name in EVENT_KINDS || isRanking(name)),
];
const MATCH_EVENTS: readonly EventName[] = ['pvpDrawNum', 'pvpWinNum', 'pvpPlayNum'];

/** Creates any event except a ranking. Returns undefined if the player's save has no record of it. */
function standardEvent(name: EventName, config: RunningEvent): PageEvent | undefined {
  const kind = EVENT_KINDS[name];
  if (kind && !kind.claimed()) return undefined;
  const { start, end } = kind?.period?.() ?? config;
  const rewards = kind ? tierRewards(kind, config, start, end) : mealRewards(config);
  const { title = kind?.title ?? '饭点礼包', desc } = config;
  return { name, title, desc: unescapeLines(desc), start, end, kind, config, rewards };
}

/**
 * Returns the running events that have a page, including those in which this player can't take part, see
 * `canTakePart`. Events with invalid data are reported and left out.
 */
export const pageEventsOf = (running: RunningEvents): PageEvent[] =>
  PAGE_ORDER.flatMap((name) => {
    const config = running[name];
    let event: PageEvent | undefined;
    runSafely(() => {
      if (config) event = isRanking(name) ? rankingEvent(name, config) : standardEvent(name, config);
    });
    return event ?? [];
  });

/** Returns whether the event is still running and open to this player. */
export function canTakePart({ name, kind, config, end, isAvailable }: PageEvent): boolean {
  if (now() >= end || (kind?.needsPayments && Global.cantPay) || isAvailable?.() === false) return false;
  if (!isOpen('matches') && MATCH_EVENTS.includes(name)) return false;
  return checkActivityOn(config.condition);
}
