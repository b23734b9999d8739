import type { GlobalState } from '../contracts/global.ts';
import { vipLimits } from '../data/vip.ts';
import { channel } from '../host/channel.ts';
import { shownBestStage } from './features.ts';
import type { UserData } from './records.ts';

type Limits = Pick<GlobalState, 'tenPaoMaxTimes' | 'xiPaoMaxTimes' | 'zhanbulimit' | 'netSaveDisTime'>;

/** Returns the seconds between two cloud saves. Players who have more to lose save more often. */
function cloudSavePause(payGame: boolean, vip: number, shownBestStage: number): number {
  if (!payGame) return 180;
  if (vip > 0) return vip > 3 ? 30 : 45;
  if (shownBestStage >= 1000) return 50;
  if (shownBestStage >= 500) return 60;
  return shownBestStage >= 300 ? 80 : 90;
}

/** Returns the limits in `Global` that depend on the VIP level. The video edition always has level 0. */
export function limitsOf(user: Pick<UserData, 'vip' | 'bestStage'>, { payGame }: Pick<GlobalState, 'payGame'>): Limits {
  const level = payGame ? Math.max(0, user.vip.lv) : 0;
  const limits = vipLimits[channel.vipTable];
  const allowed = (byLevel: number[]): number => byLevel[Math.min(level, byLevel.length - 1)];
  return {
    tenPaoMaxTimes: allowed(limits.tenPaoMaxTimes),
    xiPaoMaxTimes: allowed(limits.xiPaoMaxTimes),
    zhanbulimit: allowed(limits.zhanbulimit),
    netSaveDisTime: cloudSavePause(payGame, user.vip.lv, shownBestStage(user)),
  };
}
