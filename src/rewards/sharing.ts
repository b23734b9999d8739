import { shareNeedNum } from '../data/quests.ts';
import { PlayerInfo } from '../singletons.ts';

/** The player may still share today, or friends have reached a goal. */
export function sharingWaits(): boolean {
  const { userData, shareData } = PlayerInfo;
  if (!userData.todyShared) return true;
  return Object.entries(shareNeedNum).some(([key, { need }]) => {
    const goal = shareData[key];
    return goal !== undefined && !goal.done && goal.num >= need;
  });
}
