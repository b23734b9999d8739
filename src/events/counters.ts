import { daysLater } from '../core/clock/days.ts';
import { dayText } from '../core/defaults.ts';
import { renewed, replace } from '../core/earlier.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import type { ActivityProgress, CountedPayments, EventRecord } from '../core/records.ts';
import { isRecord } from '../core/shape.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';
import { rewardsFrom } from './rankings/rankingEvents.ts';
import { eventTable, type RunningEvent, type RunningEvents } from './schedule.ts';

/** Each record knows the period that it counts for. A new period begins with a new record. */

type Version = number | string | undefined;

/** Old saves keep some of them as texts. */
const isNew = (version: Version, known: unknown): boolean => version !== undefined && String(version) !== String(known);

/** Events that keep a list: version, count, claimed tiers. */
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

/** What was done today counts already. */
const DONE_TODAY: Partial<Record<EventName, () => number>> = {
  sign: () => Number(PlayerInfo.userData.todySigned),
  changPao: () => PlayerInfo.questData.changPao?.[0] ?? 0,
};

/** Goes on with a list, or begins a new one; a damaged one can't be gone on with. */
function goneOn(name: string, record: ActivityProgress, version: number | undefined, begin = 0): ActivityProgress {
  if (version === undefined) return record;
  const belongs = (it: ActivityProgress) => Array.isArray(it) && !isNew(version, it[0]) && Array.isArray(it[2]);
  return belongs(record) ? record : replace(name, record, belongs, () => [version, encodeNum(begin), []]);
}

function lists(events: RunningEvents): void {
  const { activity, pvpData } = PlayerInfo.userData;
  for (const name of LISTS) {
    activity[name] = goneOn(name, activity[name], events[name]?.version, DONE_TODAY[name]?.());
  }
  for (const [name, list] of MATCHES) {
    pvpData.activity[list] = goneOn(name, pvpData.activity[list], events[name]?.version);
  }
}

/** What comes after a ranking doesn't count, while its rewards wait for a day. */
function rankingRecord<R extends EventRecord['topUP' | 'useUP']>(
  name: string,
  record: R,
  event: RunningEvent | undefined,
  fresh: (version: number) => R,
  reached: (record: R) => number,
): R {
  if (event?.version === undefined) return record;
  const { version } = event;
  const belongs = (it: R) => Array.isArray(it) && !isNew(version, it[0]);
  const present = belongs(record) ? record : replace(name, record, belongs, () => fresh(version));
  if (now() >= rewardsFrom(event)) present[3] ??= reached(present);
  else present.splice(3);
  return present;
}

function rankings({ topUP, useUP }: RunningEvents): void {
  const { activity } = PlayerInfo.userData;
  activity.topUP = rankingRecord<EventRecord['topUP']>(
    'topUP',
    activity.topUP,
    topUP,
    (version) => [version, 0, 0],
    ([, , paid = 0]) => paid,
  );
  activity.useUP = rankingRecord<EventRecord['useUP']>(
    'useUP',
    activity.useUP,
    useUP,
    (version) => [version, ZERO, 0],
    ([, spent]) => decodeNum(spent),
  );
}

function payments({ onePay, pay, chou }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const { vip, activity } = userData;
  const version = onePay?.version;
  const isWhole = (it: EventRecord['onePay']) => isRecord(it[1]);
  const belongs = (it: EventRecord['onePay']) => isWhole(it) && !isNew(version, it[0]);
  if (!belongs(activity.onePay)) {
    activity.onePay = replace('onePay', activity.onePay, belongs, () => [Number(version ?? 0), {}]);
  }
  // Of these a save has records only where goods are sold.
  vip.activity = restarted('pay', vip.activity, pay?.version);
  userData.chou = restarted('chou', userData.chou, chou?.version);
}

function restarted(
  name: string,
  record: CountedPayments | undefined,
  version: number | undefined,
): CountedPayments | undefined {
  if (!isRecord(record) || version === undefined || !isNew(version, record.version)) return record;
  return replace(
    name,
    record,
    (it) => !isNew(version, it.version),
    () => ({ version, num: ZERO, geted: [] }),
  );
}

/** Days with a payment, within a week of the player's own: it ends before another begins. */
function paidDays({ lianchong }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const row = userData.lianchong;
  if (!lianchong || !isRecord(row)) return;
  const { version, start: began, end, dayNum = 7 } = lianchong;
  const week = (start: number) => ({ start: dayText(start), end: dayText(start, dayNum) });
  userData.lianchong = renewed(row, {
    name: 'lianchong',
    // One that is still to come counts no payments.
    waits: 0,
    dates: (it) => ({ start: Date.parse(it.start), end: Date.parse(it.end) }),
    moved: (it, { start }) => ({ ...it, ...week(start) }),
    fresh: () =>
      // A clock that was ahead may have given the last one the version of the present event.
      (isNew(version, row.version) || daysLater(Date.parse(row.start), 1) <= began) && now() < end
        ? { version: Number(version), lastPayDay: -1, ...week(now()), num: ZERO, geted: [] }
        : undefined,
  });
}

const LARGE = 30;

/** Days with large payments. Today may be one already. */
function largeDays({ lianchong30 }: RunningEvents): void {
  const { userData } = PlayerInfo;
  if (!lianchong30) return;
  const { version } = lianchong30;
  const belongs = (it: typeof userData.lianchong30) => isRecord(it) && !isNew(version, it.version);
  if (belongs(userData.lianchong30)) return;
  const today = decodeNum(userData.vip.todayPay?.num ?? ZERO) >= LARGE;
  userData.lianchong30 = replace('lianchong30', userData.lianchong30, belongs, () => ({
    version: Number(version),
    lastPayDay: today ? new Date(now()).getDay() : -1,
    num: today ? ONE : ZERO,
    geted: [],
  }));
}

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
