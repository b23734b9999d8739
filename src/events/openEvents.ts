import { checkActivityOn } from '../core/calendar.ts';
import { isOpen } from '../core/features.ts';
import type { Ladder, Stand } from '../core/ladder.ts';
import { now } from '../core/now.ts';
import { yuanHere } from '../core/yuan.ts';
import { EVENT_NAMES, type EventName } from '../data/events.ts';
import { guarded } from '../engine/failures.ts';
import { Global } from '../singletons.ts';
import { gainsOf } from './gifts.ts';
import { EVENT_KINDS, type EventKind, type EventTraits } from './kinds.ts';
import { mealLadder } from './meals.ts';
import { isRanking, rankingEvent } from './rankings/rankingEvents.ts';
import { linesOf, type RunningEvent, type RunningEvents } from './schedule.ts';
import { toStore } from './toStore.ts';

/** An event with a page: what it is called, how long it runs, and what there is to gain. */
export interface OpenEvent {
  name: EventName;
  title: string;
  desc: string;
  start: number;
  end: number;
  kind?: EventTraits;
  written: RunningEvent;
  ladder: Ladder;
  /** In rankings: when the days for the rewards begin, what the player has reached, and whether anybody ranks. */
  rewards?: number;
  own?(): string;
  isHeld?(): boolean;
}

function tierLadder(kind: EventKind, { giftList = [] }: RunningEvent, start: number, end: number): Ladder {
  const needs = giftList.map(({ need }) => (kind.priced ? yuanHere(need) : need));
  const stand = (at: number): Stand => {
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
    stand,
    progress: (at) => [kind.value(needs[at]), needs[at]],
    mark: (at) => kind.marks()?.add(at, needs[at]),
    go: () => toStore(kind.leads!),
  };
}

/** In the order of the centre, meals first. */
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
  return { name, title, desc: linesOf(desc), start, end, kind, written, ladder };
}

/** The running events that have a page. Whether a player takes part in one, `takesPart` tells. */
export const eventsOf = (running: RunningEvents): OpenEvent[] =>
  NAMES.flatMap((name) => {
    const written = running[name];
    let event: OpenEvent | undefined;
    guarded(() => {
      if (written) event = isRanking(name) ? rankingEvent(name, written) : countedEvent(name, written);
    });
    return event ?? [];
  });

export function takesPart({ name, kind, written, end, isHeld }: OpenEvent): boolean {
  if (now() >= end || (kind?.pays && Global.cantPay) || isHeld?.() === false) return false;
  if (!isOpen('matches') && OF_MATCHES.includes(name)) return false;
  return checkActivityOn(written.condition);
}
