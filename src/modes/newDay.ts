import { newSeason } from '../core/defaults.ts';
import { encodeNum } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';

/** Free tries at the trial tower by VIP level. */
const TOWER_TRIES = [3, 4, 4, 4, 4, 5, 5, 6, 6, 8, 8];

export function newDay(): void {
  const { userData, questData } = PlayerInfo;
  const { slt, mow, vip, tiaozhan, zhanling } = userData;
  if (isRecord(questData.xsData)) questData.xsData.new = true;
  if (isRecord(slt)) {
    slt.freeTime = encodeNum(Global.payGame ? (TOWER_TRIES[vip.lv] ?? 3) : 2);
    if (!Global.payGame) slt.adNum = 0;
  }
  if (isRecord(mow)) mow.freeTime = encodeNum(1 + Math.max(0, vip.lv - 5));
  tiaozhan.times = 0;
  const { quest, todyExp, todyLvUp } = newSeason(now());
  Object.assign(zhanling, { quest, todyExp, todyLvUp });
  userData.todyZhanbu = Global.zhanbulimit;
  delete userData.todyZhanbuTicket;
  delete userData.pvpAdSuip;
}
