import type { RewardList } from '../../core/rewardList.ts';
import { PlayerInfo } from '../../singletons.ts';
import { gainsOf } from '../gifts.ts';
import { eventTable } from '../schedule.ts';

export const noticeTitle = (): string => eventTable().notice?.title ?? '游戏公告';

/** The gift for reading the current announcement. It can be claimed once for each announcement. */
export const noticeRewards: RewardList = {
  get size() {
    return eventTable().notice?.gift ? 1 : 0;
  },
  title: () => '礼包',
  gifts: () => gainsOf(eventTable().notice?.gift ?? []),
  state: () => (PlayerInfo.userData.notice.geted ? 'claimed' : 'claimable'),
  markClaimed() {
    PlayerInfo.userData.notice.geted = true;
  },
};
