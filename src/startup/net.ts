import type { NetApi } from '../contracts/services.ts';
import { asked } from '../host/asked.ts';
import { channel } from '../host/channel.ts';
import { services, tell } from '../host/services.ts';
import { PlayerInfo } from '../singletons.ts';

/**
 * Passes reports and requests to the operator's services. Without services, nothing leaves the device and no answer
 * comes.
 */
export const Net: NetApi = {
  getResponse(action, params = {}, answer = () => {}) {
    asked((reply) => services.getResponse(action, params, reply), answer);
  },
  updatePoint(type, stage = PlayerInfo.userData.stage + 1, complete = 0) {
    if (!channel.points) return;
    const { todyPlayTime: playTime, todyOpenTimes: openTimes } = PlayerInfo.timeData;
    tell((to) => to.updatePoint({ type, playTime, openTimes, stage, complete }));
  },
  errorReport: (kind, data) => tell((to) => to.errorReport(kind, data)),
};
