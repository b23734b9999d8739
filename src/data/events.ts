import type { ActivityCondition } from '../contracts/global.ts';
import repeating from './events.json';
import original from './eventsOriginal.json';

/** A gift in the format of the event files. `giftId` is the name of a currency or the id of an item or cannon. */
export interface EventGift {
  giftId: string | number;
  giftCount: number | string;
  /** Stars of a cannon, grade of an item, or unit of gold. -1 means that the gold grows with the stage. */
  giftLevel?: number | string;
}

export interface EventTier {
  need: number;
  gift: readonly EventGift[];
}

/** An event in the format of the event files. */
export interface WrittenEvent {
  title?: string;
  desc: string;
  /** Such as "2025/1/6+00:00:00", in the time zone of the event. */
  startTime: string;
  endTime: string;
  version?: number;
  /** Repeats the event: it runs for `days` and pauses for `gap` days, counted from the date `first`. */
  renew?: { first: string; days: number; gap: number };
  /** "pay" limits the event to the pay edition. */
  edition?: string;
  /** Length of the player's own period, for events that count days with payments. */
  dayNum?: number;
  giftList?: readonly EventTier[];
  condition?: readonly ActivityCondition[];
  /** Two times a day at which a gift can be claimed, each with its start and end, and the gifts. */
  getTime1?: readonly string[];
  getTime2?: readonly string[];
  gift?: readonly EventGift[];
}

/** News about the game, with an optional gift for reading it. */
export interface Notice {
  title?: string;
  version: string;
  /** Date of the news, or a word in its place. */
  lb1: string;
  main_text: string;
  gift?: readonly EventGift[];
}

export type EventName = Exclude<keyof typeof repeating, 'notice'>;

interface EventTable extends Partial<Record<EventName, WrittenEvent>> {
  notice?: Notice;
}

/** `repeating`: events that come back again and again. `original`: the first periods of the events, which are over. */
export const eventTables: Readonly<Record<'repeating' | 'original', EventTable>> = { repeating, original };
/** Sorted like their icons. */
export const EVENT_NAMES = Object.keys(repeating).filter((name) => name !== 'notice') as EventName[];
