import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { type Gain, grant } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import type { BigNum } from '../core/records.ts';
import { vipOpens } from '../core/vip.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Building charges that time away brings: one for so many seconds, and no more than this. */
const CHARGE = { seconds: 72, most: 400 };
/** Many more than the bar holds are cut to this. */
const CHARGES_KEPT = 999;

/** Hours that the player is still to be paid for. */
const hoursAway = (): number => Math.min(Global.offLineMaxHour, Number(PlayerInfo.timeData.away) || 0);

/** Gold that an hour brings. */
export const hourlyGold = (): BigNum => NumMath.multi(getStoreMoneyBaseNum(), 5);

export const offlineGold = (): BigNum => NumMath.multi(hourlyGold(), hoursAway() * (1 + Global.stoneBuff.offLineMoney));

/** Pays what the time away has earned, so many times over. */
export function claimOffline(times: number): Gain[] {
  const { timeData } = PlayerInfo;
  if (hoursAway() === 0) return [];
  const num = NumMath.multi(offlineGold(), times);
  timeData.away = 0;
  timeData.awayCharges = 0;
  PlayerInfo.saveUserData('timeData');
  return grant([{ kind: 'gold', num }]);
}

/** Gives the charges that the hours have not yet brought, and tells how many, and whether they were too many. */
export function chargeOffline(): { charges: number; full: boolean } {
  const { userData, timeData } = PlayerInfo;
  if (!vipOpens('chargesAway')) return { charges: 0, full: false };
  // Half a second lost to rounding is no lost charge.
  const earned = Math.min(CHARGE.most, Math.floor(Math.round(3600 * hoursAway()) / CHARGE.seconds));
  const charges = earned - (timeData.awayCharges ?? 0);
  if (charges <= 0) return { charges: 0, full: false };
  timeData.awayCharges = earned;
  userData.addNum += charges;
  const full = userData.addNum >= Global.addBoxMaxNum + CHARGES_KEPT;
  if (full) userData.addNum = CHARGES_KEPT;
  PlayerInfo.saveUserData('userData');
  PlayerInfo.saveUserData('timeData');
  return { charges, full };
}
