import { PlayerInfo } from '../singletons.ts';
import { increment } from './counters.ts';
import { decodeNum } from './encoding.ts';
import { now } from './now.ts';
import { whileRunning } from './period.ts';
import type { PaidDays } from './records.ts';
import { isRecord } from './shape.ts';

function countDay(record: PaidDays): void {
  const today = new Date(now()).getDay();
  if (record.lastPayDay === today) return;
  record.lastPayDay = today;
  increment(record, 'num');
}

const LUXURY_DAYS = 20;

/** Returns the money paid today, in yuan. */
export const paidToday = (): number => decodeNum(PlayerInfo.userData.vip.todayPay?.num);

/** Counts a payment for the events that depend on the total of a day. */
export function todayPayNumChange(yuan: number): void {
  const { userData } = PlayerInfo;
  const { todayPay } = userData.vip;
  if (!todayPay) return;
  PlayerInfo.saveUserData('userData');
  const before = decodeNum(todayPay.num);
  const paid = increment(todayPay, 'num', yuan);
  const passes = (goal: number): boolean => before < goal && paid >= goal;

  const daily = userData.lianchong30;
  if (daily && paid >= 30) countDay(daily);

  const luxury = userData.mrhl;
  if (!luxury) return;
  if (passes(12) && luxury.d === 0 && decodeNum(luxury.n) < LUXURY_DAYS) increment(luxury, 'n');
  if (passes(68)) increment(luxury, 'geted68');
  if (passes(128)) increment(luxury, 'geted128');
}

/** Counts a payment for the VIP events, the single-payment event and the payment ranking. */
export function vipActivityNumChange(yuan: number): void {
  const { vip, activity } = PlayerInfo.userData;
  if (vip.activity) increment(vip.activity, 'num', yuan);
  activity.onePay[1][yuan] ??= 1;
  activity.topUP[2] = (activity.topUP[2] ?? 0) + yuan;
  PlayerInfo.saveUserData('userData');
}

/** Counts cannon draws for the draw event. */
export function todayChouChange(draws: number): void {
  const event = PlayerInfo.userData.chou;
  if (!event) return;
  increment(event, 'num', draws);
  PlayerInfo.saveUserData('userData');
}

/** Restores the first-purchase bonus of all prices once none of the high prices has it left. Returns true if it did. */
export function reopenFirstPay(firstPay: Record<string, number>): boolean {
  const open = [648, 198, 68, 45].some((price) => firstPay[price]) || (firstPay[328] && firstPay[348]);
  if (open) return false;
  for (const price of Object.keys(firstPay)) firstPay[price] = 1;
  return true;
}

/** Counts today as a day with a payment, during the player's own week. */
function countPaidDay(): void {
  const week = PlayerInfo.userData.lianchong;
  if (isRecord(week) && now() >= Date.parse(week.start) && now() < Date.parse(week.end)) countDay(week);
}

/** Prices of gift packs. They don't count for the gift of the day's first payment. */
const PACK_PRICES = [30, 98, 128, 138, 148];

function countFirstOfDay(yuan: number): void {
  const { dayFirstPay } = PlayerInfo.userData.activity;
  if (dayFirstPay[0] <= 1 && !PACK_PRICES.includes(yuan)) dayFirstPay[0] = yuan;
}

/** Gives one free draw for every ten yuan paid during the exclusive-stone event. */
function countForStones(yuan: number): void {
  const event = whileRunning(PlayerInfo.userData.actZS);
  if (!event) return;
  const paid = increment(event, 'cz', yuan);
  increment(event, 'free', Math.floor(paid / 10) - Math.floor((paid - yuan) / 10));
}

/** Updates all counters that depend on payments, whatever was bought. */
export function countPayment(yuan: number): void {
  const { vip, achievement } = PlayerInfo.userData;
  increment(vip, 'exp', yuan);
  increment(vip, 'payNum', yuan);
  countPaidDay();
  countFirstOfDay(yuan);
  countForStones(yuan);
  vipActivityNumChange(yuan);
  todayPayNumChange(yuan);
  achievement.onLine += 600;
}
