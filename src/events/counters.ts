import { dayText } from '../core/defaults.ts';
import { decodeNum, encodeNum, ONE, ZERO } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import type { CountedPayments } from '../core/records.ts';
import { isRecord } from '../core/shape.ts';
import type { EventName } from '../data/events.ts';
import { PlayerInfo } from '../singletons.ts';
import { eventTable, type RunningEvents } from './schedule.ts';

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

function lists(events: RunningEvents): void {
  const { activity, pvpData } = PlayerInfo.userData;
  for (const name of LISTS) {
    const version = events[name]?.version;
    if (isNew(version, activity[name][0])) activity[name] = [version!, encodeNum(DONE_TODAY[name]?.() ?? 0), []];
  }
  for (const [name, list] of MATCHES) {
    const version = events[name]?.version;
    if (isNew(version, pvpData.activity[list]?.[0])) pvpData.activity[list] = [version!, ZERO, []];
  }
}

/** Of these a save has records only where goods are sold. */
function restart(record: CountedPayments | undefined, version: Version): void {
  if (isRecord(record) && isNew(version, record.version)) Object.assign(record, { version, num: ZERO, geted: [] });
}

function payments({ onePay, pay, chou }: RunningEvents): void {
  const { vip, activity, chou: draws } = PlayerInfo.userData;
  const version = onePay?.version;
  if (isNew(version, activity.onePay[0])) activity.onePay = [Number(version), {}];
  restart(vip.activity, pay?.version);
  restart(draws, chou?.version);
}

/** Days with a payment, within a week of the player's own: it ends before another begins. */
function paidDays({ lianchong }: RunningEvents): void {
  const { userData } = PlayerInfo;
  const row = userData.lianchong;
  const present = now();
  if (!lianchong || !isRecord(row) || !isNew(lianchong.version, row.version)) return;
  if (present >= lianchong.end || present < Date.parse(String(row.end))) return;
  userData.lianchong = {
    version: Number(lianchong.version),
    lastPayDay: -1,
    start: dayText(present),
    end: dayText(present, lianchong.dayNum),
    num: ZERO,
    geted: [],
  };
}

const LARGE = 30;

/** Days with large payments. Today may be one already. */
function largeDays({ lianchong30 }: RunningEvents): void {
  const { userData } = PlayerInfo;
  if (!lianchong30) {
    delete userData.lianchong30;
    return;
  }
  const row = userData.lianchong30;
  if (isRecord(row) && !isNew(lianchong30.version, row.version)) return;
  const today = decodeNum(userData.vip.todayPay?.num ?? ZERO) >= LARGE;
  userData.lianchong30 = {
    version: Number(lianchong30.version),
    lastPayDay: today ? new Date(now()).getDay() : -1,
    num: today ? ONE : ZERO,
    geted: [],
  };
}

export function restartCounters(events: RunningEvents): void {
  lists(events);
  payments(events);
  paidDays(events);
  largeDays(events);
  const { userData } = PlayerInfo;
  const { version } = eventTable().notice;
  if (isNew(version, userData.notice.version)) userData.notice = { version, geted: false };
}
