import { checkActivityOn } from '../core/calendar.ts';
import { isOpen } from '../core/features.ts';
import { now } from '../core/now.ts';
import type { RewardList, RewardState } from '../core/rewardList.ts';
import { yuanHere } from '../core/yuan.ts';
import { EVENT_NAMES, type EventName } from '../data/events.ts';
import { runSafely } from '../engine/failures.ts';
import { Global } from '../singletons.ts';
import { gainsOf } from './gifts.ts';
import { EVENT_KINDS, type EventKind, type EventTraits } from './kinds.ts';
import { mealLadder } from './meals.ts';
import { isRanking, rankingEvent } from './rankings/rankingEvents.ts';
import { linesOf, type RunningEvent, type RunningEvents } from './schedule.ts';
import { toStore } from './toStore.ts';

/** An event with a page in the event centre: its texts, its period in ms, and its rewards. */
export interface OpenEvent {
  name: EventName;
  title: string;
  desc: string;
  start: number;
  end: number;
  kind?: EventTraits;
  config: RunningEvent;
  ladder: RewardList;
  /** Rankings only: time from which rewards can be claimed, in ms. */
  rewards?: number;
  /** Rankings only: returns the player's own amount and place as a text. */
  own?(): string;
  /** Rankings only: returns whether the ranking is available. */
  isAvailable?(): boolean;
}

function tierLadder(kind: EventKind, { giftList = [] }: RunningEvent, start: number, end: number): RewardList {
  const needs = giftList.map(({ need }) => (kind.priced ? yuanHere(need) : need));
  const stand = (at: number): RewardState => {
    const need = needs[at];
    const present = now();
    if (kind.marks()?.has(at, need)) return 'taken';
    if (present >= end) return 'over';
    if (kind.missed?.(need)) return 'missed';
    const reached = kind.value(need) >= need;
    if (reached) return present < start ? 'early' : 'take';
    return kind.leads ? 'go' : 'short';
  };
  return {
    size: giftList.length,
    title: (at) => kind.goal(needs[at]),
    gifts: (at) => gainsOf(giftList[at].gift),
    state: stand,
    progress: (at) => [kind.value(needs[at]), needs[at]],
    mark: (at) => kind.marks()?.add(at, needs[at]),
    go: () => toStore(kind.leads!),
  };
}

/** Events with a page, in the order of the event centre. Meals come first. */
const NAMES: readonly EventName[] = [
  'dayGift',
  ...EVENT_NAMES.filter((name) => name in EVENT_KINDS || isRanking(name)),
];
const OF_MATCHES: readonly EventName[] = ['pvpDrawNum', 'pvpWinNum', 'pvpPlayNum'];

function countedEvent(name: EventName, written: RunningEvent): OpenEvent | undefined {
  const kind = EVENT_KINDS[name];
  if (kind && !kind.marks()) return undefined;
  const { start, end } = kind?.period?.() ?? written;
  const ladder = kind ? tierLadder(kind, written, start, end) : mealLadder(written);
  const { title = kind?.title ?? '饭点礼包', desc } = written;
  return { name, title, desc: linesOf(desc), start, end, kind, config: written, ladder };
}

/** Returns the running events that have a page. `takesPart` tells whether the player can take part in an event. */
export const eventsOf = (running: RunningEvents): OpenEvent[] =>
  NAMES.flatMap((name) => {
    const written = running[name];
    let event: OpenEvent | undefined;
    runSafely(() => {
      if (written) event = isRanking(name) ? rankingEvent(name, written) : countedEvent(name, written);
    });
    return event ?? [];
  });

/** Returns whether the event is still running and open to this player. */
export function takesPart({ name, kind, config, end, isAvailable }: OpenEvent): boolean {
  if (now() >= end || (kind?.pays && Global.cantPay) || isAvailable?.() === false) return false;
  if (!isOpen('matches') && OF_MATCHES.includes(name)) return false;
  return checkActivityOn(config.condition);
}
