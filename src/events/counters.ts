import { dayText } from '../core/defaults.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { periodState } from '../core/period.ts';
import type { ActivityProgress, CountedPayments, EventRecord } from '../core/records.ts';
import { isRecord } from '../core/shape.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';
import { lastDayOf } from './rankings/rankingEvents.ts';
import { eventTable, type RunningEvent, type RunningEvents } from './schedule.ts';

/* Counters of events. Each record has the version of its event, and a new version begins with a new record. */

type Version = number | string | undefined;

/** Compares versions as texts: old saves have both numbers and texts. */
const hasNewVersion = (version: Version, recordVersion: unknown): boolean =>
  version !== undefined && String(version) !== String(recordVersion);

/** Events whose record is a list: version, count, claimed tiers. */
const LIST_EVENTS = [
  'costDiamond',
  'sign',
  'changPao',
  'huiShou',
  'killMonster',
  'ufo',
  'fenglu',
  'pvpDrawNum',
  'composeStar',
] as const satisfies EventName[];
const MATCH_LISTS = [
  ['pvpWinNum', 'win'],
  ['pvpPlayNum', 'playNum'],
] as const;

/** Counts with which a new period begins: what the player has done today counts too. */
const INITIAL_COUNTS: Partial<Record<EventName, () => number>> = {
  sign: () => Number(PlayerInfo.userData.todySigned),
  changPao: () => PlayerInfo.questData.changPao?.[0] ?? 0,
};

/** Returns the list itself, or a new one if its version has changed or it is damaged. */
function renewedList(record: ActivityProgress, version: number | undefined, initialCount = 0): ActivityProgress {
  if (version === undefined) return record;
  const isCurrent = Array.isArray(record) && !hasNewVersion(version, record[0]) && Array.isArray(record[2]);
  return isCurrent ? record : [version, encodeNum(initialCount), []];
}

function renewLists(events: RunningEvents): void {
  const { activity, pvpData } = PlayerInfo.userData;
  for (const name of LIST_EVENTS) {
    activity[name] = renewedList(activity[name], events[name]?.version, INITIAL_COUNTS[name]?.());
  }
  for (const [name, list] of MATCH_LISTS) {
    pvpData.activity[list] = renewedList(pvpData.activity[list], events[name]?.version);
  }
}

/**
 * Returns the record of a ranking for the current period. On its last day, when players claim their rewards, nothing
 * counts any more: the record keeps the amount that decides the player's place.
 */
function renewedRanking<R extends EventRecord['topUP' | 'useUP']>(
  record: R,
  event: RunningEvent | undefined,
  createRecord: (version: number) => R,
  countedAmount: (record: R) => number,
): R {
  if (event?.version === undefined) return record;
  const isCurrent = Array.isArray(record) && !hasNewVersion(event.version, record[0]);
  const current = isCurrent ? record : createRecord(event.version);
  if (now() >= lastDayOf(event)) current[3] ??= countedAmount(current);
  else current.splice(3);
  return current;
}

function renewRankings({ topUP, useUP }: RunningEvents): void {
  const { activity } = PlayerInfo.userData;
  activity.topUP = renewedRanking<EventRecord['topUP']>(
    activity.topUP,
    topUP,
    (version) => [version, 0, 0],
    ([, , paid = 0]) => paid,
  );
  activity.useUP = renewedRanking<EventRecord['useUP']>(
    activity.useUP,
    useUP,
    (version) => [version, ZERO, 0],
    ([, spent]) => decodeNum(spent),
  );
}

function renewPayments({ onePay, pay, chou }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const { vip, activity } = userData;
  const isCurrent = isRecord(activity.onePay[1]) && !hasNewVersion(onePay?.version, activity.onePay[0]);
  if (!isCurrent) activity.onePay = [Number(onePay?.version ?? 0), {}];
  // Only the pay edition has these records.
  vip.activity = renewedPayments(vip.activity, pay?.version);
  userData.chou = renewedPayments(userData.chou, chou?.version);
}

function renewedPayments(
  record: CountedPayments | undefined,
  version: number | undefined,
): CountedPayments | undefined {
  if (!isRecord(record) || version === undefined || !hasNewVersion(version, record.version)) return record;
  return { version, num: ZERO, geted: [] };
}

/** Renews the count of days with a payment. They count within a personal week, which a player gets once per event. */
function renewPaidDays({ lianchong }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const record = userData.lianchong;
  if (!lianchong || !isRecord(record)) return;
  const { end, dayNum = 7 } = lianchong;
  const version = Number(lianchong.version);
  const week = { version, start: dayText(now()), end: dayText(now(), dayNum) };
  const state = periodState({ start: Date.parse(record.start), end: Date.parse(record.end) });
  if (state === 'misdated') Object.assign(record, week);
  if (state !== 'over' || !hasNewVersion(version, record.version) || now() >= end) return;
  userData.lianchong = { ...week, lastPayDay: -1, num: ZERO, geted: [] };
}

/** Total of a day from which it counts as a day with a large payment, in yuan. */
const LARGE_PAYMENT = 30;

/** Renews the count of days with large payments. Includes today if the player has already paid enough. */
function renewLargePaymentDays({ lianchong30 }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const { lianchong30: record } = userData;
  if (!lianchong30 || (isRecord(record) && !hasNewVersion(lianchong30.version, record.version))) return;
  const countsToday = decodeNum(userData.vip.todayPay?.num ?? ZERO) >= LARGE_PAYMENT;
  userData.lianchong30 = {
    version: Number(lianchong30.version),
    lastPayDay: countsToday ? new Date(now()).getDay() : -1,
    num: countsToday ? ONE : ZERO,
    geted: [],
  };
}

/** Begins new records for all events whose version has changed. */
export function restartCounters(events: RunningEvents): void {
  renewLists(events);
  renewRankings(events);
  renewPayments(events);
  renewPaidDays(events);
  renewLargePaymentDays(events);
  const { userData } = PlayerInfo;
  const version = eventTable().notice?.version;
  if (version && hasNewVersion(version, userData.notice.version)) userData.notice = { version, geted: false };
}
