import { newSeason } from '../core/defaults.ts';
import { encodeNum } from '../core/encoding.ts';
import { now } from '../core/now.ts';
import { isRecord } from '../core/shape.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { dailyTries } from './trials/tries.ts';

/** Resets daily limits and free tries of the side modes. Runs at midnight or when the game starts on a new day. */
export function newDay(): void {
  const { userData, questData } = PlayerInfo;
  const { slt, mow, tiaozhan, zhanling } = userData;
  if (isRecord(questData.xsData)) questData.xsData.new = true;
  if (isRecord(slt)) {
    slt.freeTime = encodeNum(dailyTries('slt'));
    if (!Global.payGame) slt.adNum = 0;
  }
  if (isRecord(mow)) mow.freeTime = encodeNum(dailyTries('mowang'));
  tiaozhan.times = 0;
  const { quest, todyExp, todyLvUp } = newSeason(now());
  Object.assign(zhanling, { quest, todyExp, todyLvUp });
  userData.todyZhanbu = Global.zhanbulimit;
  delete userData.todyZhanbuTicket;
  delete userData.pvpAdSuip;
}
