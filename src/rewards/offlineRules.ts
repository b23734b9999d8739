import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { type Gain, grant } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import type { BigNum } from '../core/records.ts';
import { hasVipFeature } from '../core/vip.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Building charges for time away: the seconds that each one takes, and the maximum for one absence. */
const CHARGE = { seconds: 72, max: 400 };
/** If the stock exceeds the capacity of the bar by this number, it is cut to this number. */
const CHARGES_KEPT = 999;

/** Returns the unpaid hours away, up to the maximum. */
const hoursAway = (): number => Math.min(Global.offLineMaxHour, Number(PlayerInfo.timeData.away) || 0);

/** Returns the gold that the cannons earn in an hour away. */
export const hourlyGold = (): BigNum => NumMath.multi(getStoreMoneyBaseNum(), 5);

export const offlineGold = (): BigNum => NumMath.multi(hourlyGold(), hoursAway() * (1 + Global.stoneBuff.offLineMoney));

/** Grants the gold for the time away, multiplied by `times`. */
export function claimOffline(times: number): Gain[] {
  const { timeData } = PlayerInfo;
  if (hoursAway() === 0) return [];
  const num = NumMath.multi(offlineGold(), times);
  timeData.away = 0;
  timeData.awayCharges = 0;
  PlayerInfo.saveUserData('timeData');
  return grant([{ kind: 'gold', num }]);
}

/** Grants the building charges that the time away hasn't brought yet. `full` tells whether the stock had to be cut. */
export function chargeOffline(): { charges: number; full: boolean } {
  const { userData, timeData } = PlayerInfo;
  if (!hasVipFeature('chargesAway')) return { charges: 0, full: false };
  // Round to whole seconds first, so that a rounding error doesn't cost a charge.
  const earned = Math.min(CHARGE.max, Math.floor(Math.round(3600 * hoursAway()) / CHARGE.seconds));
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
