import type { WindowKind } from '../contracts/windows.ts';
import { shareNeedNum } from '../data/quests.ts';
import { Main, PlayerInfo, Share } from '../singletons.ts';
import { follow } from '../ui/follow.ts';
import { lookOf } from '../ui/gainLook.ts';
import type { Reward } from '../ui/itemCell.ts';
import type { Task } from '../ui/rewardRow.ts';
import { shareLayout } from './shareLayout.ts';
import { claimDaily, claimGoal, GOALS, type Goal, goalState, sharingWaits } from './sharing.ts';

/** Which cannon it will be is drawn when it is taken: the words tell what is certain. */
const someCannon = (lv: number, star: number, count: string): Reward => ({
  piece: { type: 1, lv, star, d: undefined },
  count,
  bare: true,
});

function dailyTask(): Task {
  const shared = Boolean(PlayerInfo.userData.todyShared);
  return {
    title: '分享游戏给好友1次',
    progress: [Number(shared), 1],
    gifts: [someCannon(10, 0, '10阶炮')],
    state: shared ? 'take' : 'go',
    text: shared ? '领取' : '分享',
    point: !shared,
    tapped: () => (shared ? Main.showGetMoney(claimDaily()) : Share.share()),
  };
}

function taskOf(goal: Goal): Task {
  const pay = shareNeedNum[goal];
  const { progress, reached } = goalState(goal);
  return {
    title: pay.desc,
    progress: [progress, pay.need],
    gifts: [
      'star' in pay
        ? someCannon(13, pay.star, `${pay.star}星炮`)
        : { ...lookOf(pay.gain), count: `x${lookOf(pay.gain).count}` },
    ],
    state: reached ? 'take' : 'ahead',
    text: '领取',
    tapped: () => Main.showGetMoney(claimGoal(goal)),
  };
}

/** What was taken is gone; friends who never came are no goal. */
function tasks(): Task[] {
  const goals = GOALS.filter((goal) => {
    const { progress, taken } = goalState(goal);
    return progress > 0 && !taken;
  }).map(taskOf);
  return PlayerInfo.userData.todyShareGiftGet ? goals : [dailyTask(), ...goals];
}

/** A cannon for telling friends of the game each day, and more for those who came. */
export const shareNode: WindowKind = {
  bundles: ['shared'],
  door: 'share',
  calls: sharingWaits,
  make() {
    const { node, parts } = shareLayout(tasks().length);
    parts.shareBtn.tapped = () => Share.share();
    follow(
      node,
      () =>
        JSON.stringify([PlayerInfo.userData.todyShared, PlayerInfo.userData.todyShareGiftGet, PlayerInfo.shareData]),
      () => {
        parts.list.items = tasks();
        parts.allTaken.active = parts.list.items.length === 0;
      },
    );
    return node;
  },
};
