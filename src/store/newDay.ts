import { ZERO } from '../core/encoding.ts';
import { channel } from '../host/channel.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import { DAILY_SINGLE_DRAWS } from './draws.ts';
import { DAILY_POINT_VIDEOS } from './market.ts';

/** Resets the daily limits of the store. */
export function newDay(): void {
  const { userData } = PlayerInfo;
  delete userData.todyBuyExp30;
  delete userData.todyBuyExp118;
  delete userData.shenmiRefreshTime;
  if (channel.dailyCannons) userData.todyChargeGift_ruzo7 = 1;
  if (Global.payGame) userData.vip.todayPay = { num: ZERO, geted: [] };
  else userData.adJifenTime = DAILY_POINT_VIDEOS;
  userData.yk.todyGet = [0, 0];
  userData.jifenXG = {};
  userData.dayXianGou = {};
  userData.adDiamondTime = userData.adDiamondMaxTime;
  userData.tenPaoTime = Global.tenPaoMaxTimes;
  userData.onePaoTime = DAILY_SINGLE_DRAWS;
}
