import { dayText } from '../../core/defaults.ts';
import { decodeNum, encodeNum, ZERO } from '../../core/encoding.ts';
import { reopenFirstPay } from '../../core/purchases.ts';
import type { UserData, VipRecord } from '../../core/records.ts';
import { fill } from '../../core/shape.ts';
import { STONE_VIDEOS } from '../../data/matches.ts';
import { vipLevels, vipPrices } from '../../data/vip.ts';
import { channel } from '../../host/channel.ts';
import type { MigrationContext, Step } from './step.ts';

const FIRST_PAY = [1, 6, 12, 30, 45, 68, 118, 198, 328, 348, 648];

function paidSoFar(vip: VipRecord, prices: number[]): number {
  return prices.slice(0, vip.lv).reduce((sum, price) => sum + price, decodeNum(vip.exp));
}

function payEdition(user: UserData, { now }: MigrationContext): void {
  fill(user, {
    mrhl: { d: 0, n: ZERO, geted: [], geted68: ZERO, geted128: ZERO },
    chou: { version: 1, num: ZERO, geted: [] },
    xinshou: { start: new Date(now).toISOString(), geted: [] },
    lianchong: { version: 0, lastPayDay: -1, start: dayText(now), end: dayText(now, 7), num: ZERO, geted: [] },
  });
  fill(user.vip, {
    firstPay: Object.fromEntries(FIRST_PAY.map((price) => [price, 1])),
    activity: { version: 1, geted: [], num: ZERO },
    todayPay: { num: ZERO, geted: [] },
    payNum: encodeNum(paidSoFar(user.vip, vipPrices[channel.vipTable])),
  });
  reopenFirstPay(user.vip.firstPay!);
  // The newcomer gift only exists in the video edition.
  user.newPlayerGiftGeted = true;
  if (user.firstGame) Object.assign(user, { freeEditName: 1, firstDie: 1 });
}

/** Replaces an unreadable start date of the newcomer event. */
function repairNewcomerEvent(user: UserData, now: number): void {
  const { xinshou } = user;
  if (xinshou && Number.isNaN(Date.parse(xinshou.start))) xinshou.start = new Date(now).toISOString();
}

/** Adds the fields that this edition needs. */
export const edition: Step = ({ userData }, context) => {
  userData.vip.lv = Math.min(vipLevels.usual.length, Math.max(0, Math.floor(userData.vip.lv)));
  if (context.payGame) payEdition(userData, context);
  else fill(userData, { adJifenTime: 5, adZssTime: STONE_VIDEOS });
  repairNewcomerEvent(userData, context.now);
  fill(userData, { dayGift: [] });
};
