import type { PlayerInfoApi } from '../../contracts/services.ts';
import { questNeedNum, shareNeedNum } from '../../data/quests.ts';

/** What waits for the player behind a button. */

/** A daily quest is done and its reward not taken; signing in has a screen of its own. */
export const questWaits = ({ questData }: Pick<PlayerInfoApi, 'questData'>): boolean =>
  Object.entries(questNeedNum).some(([key, { need }]) => {
    const [progress, claimed] = questData[key] ?? [0, 0];
    return key !== 'sign' && progress >= need && claimed === 0;
  });

/** The player may still share today, or friends have reached a goal. */
export const sharingWaits = ({ userData, shareData }: Pick<PlayerInfoApi, 'userData' | 'shareData'>): boolean =>
  !userData.todyShared ||
  Object.entries(shareNeedNum).some(([key, { need }]) => {
    const goal = shareData[key];
    return goal !== undefined && !goal.done && goal.num >= need;
  });
