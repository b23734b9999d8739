/*
 * Shows the sharing tasks as a list of rows, each with its own state and tap action. Rows are
 * plain snapshots of the player's records: claiming or sharing changes the records, `watchRecords`
 * notices it, and the whole list is built again. The claim rules themselves are in
 * `shareRewards.ts`.
 */
import type { WindowKind } from '../contracts/windows.ts';
import { claimReward } from '../core/rewardList.ts';
import { channel } from '../host/channel.ts';
import { isReplaced } from '../host/services.ts';
import { AD, Main, PlayerInfo, Share } from '../singletons.ts';
import { rewardRowOf } from '../ui/rewardListRow.ts';
import type { RewardRowContent } from '../ui/rewardRow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { shareLayout } from './shareLayout.ts';
import { cannonPlaceholder, claimDailyShare, goals, hasSharingRedDot } from './shareRewards.ts';

const share = (): void => (channel.agent ? Main.open('creazyGameGuide') : Share.share());

/**
 * `shared` is fixed when the row is built and decides both its look and its tap: first it shares,
 * and after the rebuild it claims. `claimDailyShare` checks the records again and gives an empty
 * list if nothing is due.
 */
function dailyTask(): RewardRowContent {
  const shared = Boolean(PlayerInfo.userData.todyShared);
  return {
    title: '分享游戏给好友1次',
    progress: [Number(shared), 1],
    gifts: [cannonPlaceholder(10, 0, '10阶炮')],
    state: shared ? 'claimable' : 'reachable',
    text: shared ? '领取' : '分享',
    redDot: !shared,
    tapped: () => (shared ? Main.showGetMoney(claimDailyShare()) : share()),
  };
}

const goalTask = (at: number): RewardRowContent => ({
  ...rewardRowOf(goals, at),
  tapped: () => Main.showGetMoney(claimReward(goals, at)),
});

/** Returns the tasks that aren't claimed yet. If no service counts friends, goals without any progress are left out. */
function tasks(): RewardRowContent[] {
  // Without a counting service, a goal at 0 is hidden, while one at 1 or more stays visible and
  // can still be claimed.
  const counted = isReplaced('getRequestShare');
  const rows = Array.from({ length: goals.size }, (_, at) => at)
    .filter((at) => goals.state(at) !== 'claimed' && (counted || goals.progress!(at)[0] > 0))
    .map(goalTask);
  return PlayerInfo.userData.todyShareGiftGet ? rows : [dailyTask(), ...rows];
}

/** Popup with rewards: a cannon for sharing the game each day, and more for invited friends. */
export const shareNode: WindowKind = {
  bundles: ['shared'],
  button: 'share',
  hasRedDot: hasSharingRedDot,
  make() {
    AD.bannerSence = 'share';
    const { node, parts } = shareLayout(tasks().length);
    parts.shareBtn.tapped = share;
    // The records are changed in place, so they are compared as text. A new field that affects the
    // rows must be added to this text, or the list won't follow it.
    watchRecords(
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
