import type { PlayerInfoApi } from '../../contracts/services.ts';
import { shareNeedNum } from '../../data/quests.ts';

/** What waits for the player behind a button. */

/** The player may still share today, or friends have reached a goal. */
export const sharingWaits = ({ userData, shareData }: Pick<PlayerInfoApi, 'userData' | 'shareData'>): boolean =>
  !userData.todyShared ||
  Object.entries(shareNeedNum).some(([key, { need }]) => {
    const goal = shareData[key];
    return goal !== undefined && !goal.done && goal.num >= need;
  });
