import { increment } from '../core/counters.ts';
import { decodeNum, encodeNum } from '../core/encoding.ts';
import { limitsOf } from '../core/vipLimits.ts';
import { vipDemonTries, vipLevels, vipTowerTries } from '../data/vip.ts';
import { channel } from '../host/channel.ts';
import { boxsMap, Global, PlayerInfo } from '../singletons.ts';

/** Returns the channel's table of VIP levels, which starts with level 1. */
export const vipTable = () => vipLevels[channel.vipTable];

/** Returns the payments in yuan that lead from the player's level to the next one. Infinite at the highest level. */
export const paymentForNextLevel = (): number =>
  vipTable()[PlayerInfo.userData.vip.lv]?.need ?? Number.POSITIVE_INFINITY;

/** Converts payments into VIP levels, and raises today's limits accordingly. Returns whether there is a new level. */
export function raiseVip(): boolean {
  const { userData } = PlayerInfo;
  const { vip, slt, mow } = userData;
  const before = vip.lv;
  let paid = decodeNum(vip.exp);
  for (; Global.payGame && paid >= paymentForNextLevel(); vip.lv++) paid -= paymentForNextLevel();
  if (vip.lv === before) return false;

  vip.exp = encodeNum(paid);
  if (slt?.freeTime) increment(slt, 'freeTime', vipTowerTries[vip.lv] - vipTowerTries[before]);
  if (mow?.freeTime) increment(mow, 'freeTime', vipDemonTries(vip.lv) - vipDemonTries(before));
  const { xiPaoMaxTimes, tenPaoMaxTimes, zhanbulimit } = Global;
  Object.assign(Global, limitsOf(userData, Global));
  userData.xiPaoTime += Global.xiPaoMaxTimes - xiPaoMaxTimes;
  userData.tenPaoTime += Global.tenPaoMaxTimes - tenPaoMaxTimes;
  userData.todyZhanbu += Global.zhanbulimit - zhanbulimit;
  PlayerInfo.saveUserData('userData');
  boxsMap.updateStoneOrResearchBuff();
  return true;
}
