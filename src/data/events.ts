import type { ActivityCondition } from '../contracts/global.ts';
import alive from './events.json';
import shipped from './eventsShipped.json';

/** One gift as the table writes it: a currency's name or a kind's number. */
export interface EventGift {
  giftId: string | number;
  giftCount: number | string;
  /** Stars, a grade, or the unit of gold; -1 is as much gold as the stage is worth. */
  giftLevel?: number | string;
}

export interface EventTier {
  need: number;
  gift: readonly EventGift[];
}

/** An event as it is written. */
export interface WrittenEvent {
  title?: string;
  desc: string;
  /** "2025/1/6+00:00:00", in the event's own time zone. */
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

/** What is new in the game, perhaps with a gift for reading it. */
export interface Notice {
  title?: string;
  version: string;
  /** Its date, or a word in its place. */
  lb1: string;
  main_text: string;
  gift?: readonly EventGift[];
}

export type EventName = Exclude<keyof typeof alive, 'notice'>;

export interface EventTable extends Partial<Record<EventName, WrittenEvent>> {
  notice?: Notice;
}

/** One that keeps events running, and one whose periods have passed. */
export const eventTables: Readonly<Record<'alive' | 'shipped', EventTable>> = { alive, shipped };
/** In the order of their icons. */
export const EVENT_NAMES = Object.keys(alive).filter((name) => name !== 'notice') as EventName[];
