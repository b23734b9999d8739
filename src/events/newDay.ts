import { ZERO } from '../core/encoding.ts';
import { isRecord } from '../core/shape.ts';
import { PlayerInfo } from '../singletons.ts';

/** Counts down the pause after a completed round of the luxury gift, then starts the next round. */
function countLuxuryPause(): void {
  const { userData } = PlayerInfo;
  const { mrhl } = userData;
  if (!isRecord(mrhl) || !(mrhl.d > 0)) return;
  mrhl.d--;
  // Keep the extra gifts that were paid for during the pause.
  if (mrhl.d <= 0) userData.mrhl = { ...mrhl, d: 0, n: ZERO, geted: [] };
}

/** Resets the daily records of the events. */
export function newDay(): void {
  const { userData } = PlayerInfo;
  const { xy, activity } = userData;
  delete userData.zhuanpanCount;
  if (isRecord(xy)) xy.questGeted = {};
  countLuxuryPause();
  activity.dayFirstPay = [0, []];
  activity.dayOnLine = [ZERO, []];
  activity.fanbei = [];
  userData.dayGift = [];
}
