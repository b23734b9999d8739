import { ZERO } from '../core/encoding.ts';
import { isRecord } from '../core/shape.ts';
import { PlayerInfo } from '../singletons.ts';

/** When all its days have been claimed, the luxury gift rests for a while before it begins anew. */
function luxuryGift(): void {
  const { userData } = PlayerInfo;
  const { mrhl } = userData;
  if (!isRecord(mrhl) || !(mrhl.d > 0)) return;
  mrhl.d--;
  // Gifts that were paid for while it rested stay.
  if (mrhl.d <= 0) userData.mrhl = { ...mrhl, d: 0, n: ZERO, geted: [] };
}

export function newDay(): void {
  const { userData } = PlayerInfo;
  const { xy, activity } = userData;
  delete userData.zhuanpanCount;
  if (isRecord(xy)) xy.questGeted = {};
  luxuryGift();
  activity.dayFirstPay = [0, []];
  activity.dayOnLine = [ZERO, []];
  activity.fanbei = [];
  userData.dayGift = [];
}
