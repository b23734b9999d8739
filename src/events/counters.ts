import { dayText } from '../core/defaults.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { periodState } from '../core/period.ts';
import type { ActivityProgress, CountedPayments, EventRecord } from '../core/records.ts';
import { isRecord } from '../core/shape.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';
import { rewardsFrom } from './rankings/rankingEvents.ts';
import { eventTable, type RunningEvent, type RunningEvents } from './schedule.ts';

/* Counters of events. Each record has the version of its event, and a new version begins with a new record. */

type Version = number | string | undefined;

/** Compares versions as texts: old saves have both numbers and texts. */
const isNew = (version: Version, known: unknown): boolean => version !== undefined && String(version) !== String(known);

/** Events whose record is a list: version, count, claimed tiers. */
const LISTS = [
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
const MATCHES = [
  ['pvpWinNum', 'win'],
  ['pvpPlayNum', 'playNum'],
] as const;

/** Counts with which a new period begins: what the player has done today counts too. */
const DONE_TODAY: Partial<Record<EventName, () => number>> = {
  sign: () => Number(PlayerInfo.userData.todySigned),
  changPao: () => PlayerInfo.questData.changPao?.[0] ?? 0,
};

/** Returns the list itself, or a new one if its version has changed or it is damaged. */
function renewedList(record: ActivityProgress, version: number | undefined, begin = 0): ActivityProgress {
  if (version === undefined) return record;
  const isCurrent = Array.isArray(record) && !isNew(version, record[0]) && Array.isArray(record[2]);
  return isCurrent ? record : [version, encodeNum(begin), []];
}

function lists(events: RunningEvents): void {
  const { activity, pvpData } = PlayerInfo.userData;
  for (const name of LISTS) {
    activity[name] = renewedList(activity[name], events[name]?.version, DONE_TODAY[name]?.());
  }
  for (const [name, list] of MATCHES) {
    pvpData.activity[list] = renewedList(pvpData.activity[list], events[name]?.version);
  }
}

/** Returns the record of a ranking. From the day of the rewards on it keeps the amount that counts for the place. */
function renewedRanking<R extends EventRecord['topUP' | 'useUP']>(
  record: R,
  event: RunningEvent | undefined,
  fresh: (version: number) => R,
  reached: (record: R) => number,
): R {
  if (event?.version === undefined) return record;
  const isCurrent = Array.isArray(record) && !isNew(event.version, record[0]);
  const present = isCurrent ? record : fresh(event.version);
  if (now() >= rewardsFrom(event)) present[3] ??= reached(present);
  else present.splice(3);
  return present;
}

function rankings({ topUP, useUP }: RunningEvents): void {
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

function payments({ onePay, pay, chou }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const { vip, activity } = userData;
  const isCurrent = isRecord(activity.onePay[1]) && !isNew(onePay?.version, activity.onePay[0]);
  if (!isCurrent) activity.onePay = [Number(onePay?.version ?? 0), {}];
  // Only the edition that sells goods has these records.
  vip.activity = renewedPayments(vip.activity, pay?.version);
  userData.chou = renewedPayments(userData.chou, chou?.version);
}

function renewedPayments(
  record: CountedPayments | undefined,
  version: number | undefined,
): CountedPayments | undefined {
  if (!isRecord(record) || version === undefined || !isNew(version, record.version)) return record;
  return { version, num: ZERO, geted: [] };
}

/** Renews the count of days with a payment. Each player has a week of their own for it, once in each event. */
function paidDays({ lianchong }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const row = userData.lianchong;
  if (!lianchong || !isRecord(row)) return;
  const { end, dayNum = 7 } = lianchong;
  const version = Number(lianchong.version);
  const week = { version, start: dayText(now()), end: dayText(now(), dayNum) };
  const state = periodState({ start: Date.parse(row.start), end: Date.parse(row.end) });
  if (state === 'misdated') Object.assign(row, week);
  if (state !== 'over' || !isNew(version, row.version) || now() >= end) return;
  userData.lianchong = { ...week, lastPayDay: -1, num: ZERO, geted: [] };
}

/** Daily total in yuan that makes a payment large. */
const LARGE = 30;

/** Renews the count of days with large payments. Today may already be one. */
function largeDays({ lianchong30 }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const { lianchong30: row } = userData;
  if (!lianchong30 || (isRecord(row) && !isNew(lianchong30.version, row.version))) return;
  const today = decodeNum(userData.vip.todayPay?.num ?? ZERO) >= LARGE;
  userData.lianchong30 = {
    version: Number(lianchong30.version),
    lastPayDay: today ? new Date(now()).getDay() : -1,
    num: today ? ONE : ZERO,
    geted: [],
  };
}

/** Begins new records for all events whose version has changed. */
export function restartCounters(events: RunningEvents): void {
  lists(events);
  rankings(events);
  payments(events);
  paidDays(events);
  largeDays(events);
  const { userData } = PlayerInfo;
  const version = eventTable().notice?.version;
  if (version && isNew(version, userData.notice.version)) userData.notice = { version, geted: false };
}
