import type { NetApi } from '../contracts/services.ts';
import { askOnce } from '../host/askOnce.ts';
import { channel } from '../host/channel.ts';
import { callService, services } from '../host/services.ts';
import { PlayerInfo } from '../singletons.ts';

/**
 * Passes reports and requests to the operator's services. Without services, nothing leaves the device and no answer
 * comes.
 */
export const Net: NetApi = {
  getResponse(action, params = {}, onAnswer = () => {}) {
    askOnce((answer) => services.getResponse(action, params, answer), onAnswer);
  },
  updatePoint(type, stage = PlayerInfo.userData.stage + 1, complete = 0) {
    if (!channel.reportsStatistics) return;
    const { todyPlayTime: playTime, todyOpenTimes: openTimes } = PlayerInfo.timeData;
    callService((to) => to.updatePoint({ type, playTime, openTimes, stage, complete }));
  },
  errorReport: (kind, data) => callService((to) => to.errorReport(kind, data)),
};
