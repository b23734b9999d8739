import { PlayerInfo } from '../singletons.ts';
import { raise } from './counters.ts';
import { type B64Num, decodeNum } from './encoding.ts';
import { now } from './now.ts';

/** A day with 30 yuan counts once; the weekday tells the days apart. */
interface DailyTopUp {
  lastPayDay: number;
  num: B64Num;
}

interface LuxuryGift {
  /** 0 while days still count. */
  d: number;
  n: B64Num;
  geted68: B64Num;
  geted128: B64Num;
}

const LUXURY_DAYS = 20;

export function todayPayNumChange(yuan: number): void {
  const { userData } = PlayerInfo;
  const { todayPay } = userData.vip;
  if (!todayPay) return;
  PlayerInfo.saveUserData('userData');
  const before = decodeNum(todayPay.num);
  const paid = raise(todayPay, 'num', yuan);
  const passes = (goal: number): boolean => before < goal && paid >= goal;

  const daily = userData.lianchong30 as DailyTopUp | undefined;
  const today = new Date(now()).getDay();
  if (daily && paid >= 30 && daily.lastPayDay !== today) {
    daily.lastPayDay = today;
    raise(daily, 'num');
  }

  const luxury = userData.mrhl as LuxuryGift | undefined;
  if (!luxury) return;
  if (passes(12) && luxury.d === 0 && decodeNum(luxury.n) < LUXURY_DAYS) raise(luxury, 'n');
  if (passes(68)) raise(luxury, 'geted68');
  if (passes(128)) raise(luxury, 'geted128');
}

export function vipActivityNumChange(yuan: number): void {
  const { vip, activity } = PlayerInfo.userData;
  if (vip.activity) raise(vip.activity, 'num', yuan);
  activity.onePay[1][yuan] ??= 1;
  PlayerInfo.saveUserData('userData');
}

export function todayChouChange(draws: number): void {
  const event = PlayerInfo.userData.chou as { num: B64Num } | undefined;
  if (!event) return;
  raise(event, 'num', draws);
  PlayerInfo.saveUserData('userData');
}
