import type { ActivityCondition } from '../contracts/global.ts';
import table from './events.json';

/** One gift as the table writes it: a currency's name or a kind's number. */
export interface EventGift {
  giftId: string;
  giftLevel: number;
  giftCount: number;
}

export interface EventTier {
  need: number;
  gift: readonly EventGift[];
}

/** An event as it is written. Times are days, in the event's own time zone. */
export interface WrittenEvent {
  title: string;
  desc: string;
  startTime: string;
  endTime: string;
  version?: number;
  /** It comes back: so many days it runs, so many it rests, counted from the first one. */
  renew?: { first: string; days: number; gap: number };
  /** "pay": only where goods are sold. */
  edition?: string;
  /** Days of a row of payments. */
  dayNum?: number;
  giftList?: readonly EventTier[];
  condition?: readonly ActivityCondition[];
  /** Two meals a day: from when until when, and what each brings. */
  getTime1?: readonly string[];
  getTime2?: readonly string[];
  gift?: readonly EventGift[];
}

const { notice, ...events } = table;

export type EventName = keyof typeof events;

export const EVENTS: Readonly<Record<EventName, WrittenEvent>> = events;
/** What is new in the game, with a gift for reading it. */
export const NOTICE = notice;
