import { checkConnect } from '../../core/connection.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import type { Gain } from '../../core/gains.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { GameAudio, Main } from '../../singletons.ts';
import { FullScreenWindow, fitToScreen } from '../../ui/fullScreenWindow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { bountyLayout, GOAL_HEIGHT, goalRow, LIST_WIDTH, ROW, resizeList } from './bountyLayout.ts';
import { BountyList, MOVE_SECONDS } from './bountyList.ts';
import {
  accept,
  type Bounty,
  boardState,
  bounties,
  claim,
  claimGoal,
  countWaiting,
  endMonth,
  goalGains,
  goalState,
  hasClaimableGoal,
  monthLeft,
  openBoard,
  redraw,
  redrawPrice,
  stateOf,
} from './bountyRules.ts';
import { GOALS } from './bountyTables.ts';

const TITLES = ['悬赏令', '月度奖励'] as const;

/** Whether the player has turned off the confirmation before a redraw. Lasts until the game is restarted. */
let skipsConfirmation = false;

/** Asks the player to confirm a redraw, then calls `onConfirmed`. */
function confirmRedraw(onConfirmed: () => void): void {
  const count = countWaiting();
  if (count === 0 || skipsConfirmation) {
    onConfirmed();
    return;
  }
  Main.open('yesOrNo', {
    title: '提示',
    text: `刷新${count}个未接受悬赏令\n需要消耗${redrawPrice()}个钻石\n是否刷新？`,
    yes: '刷新',
    onYes: onConfirmed,
    onNo() {
      skipsConfirmation = false;
    },
    onQuiet() {
      skipsConfirmation = true;
      tip('本次登录不再弹出此提示');
    },
  });
}

/** Creates the list of monthly goals. */
const goalList = (onClaimed: (gains: readonly Gain[]) => void) =>
  new ScrollList({
    width: LIST_WIDTH,
    height: 0,
    rowHeight: GOAL_HEIGHT,
    gap: ROW.gap,
    make: goalRow,
    fill(parts, goal: number) {
      const { done, need, claimable, claimed } = goalState(goal);
      parts.title.text = `${GOALS[goal].stars}星悬赏令完成${need}次`;
      for (const [index, gain] of goalGains(goal).entries()) {
        const cell = [parts.reward0, parts.reward1, parts.reward2][index];
        cell.show(lookOf(gain));
        cell.taken = claimed;
        onTap(cell, () => gain.kind === 'item' && Main.open('itemDetailsNode', gain.id, gain.lv));
      }
      parts.progress.share = done / need;
      parts.progress.text = `${done}/${need}`;
      parts.progress.active = done < need && !claimed;
      parts.claim.active = claimable;
      parts.claim.tapped = () => onClaimed(claimGoal(goal));
      parts.claimed.active = claimed;
    },
  });

/** Opens the bounty board: players accept bounties, wait for them to end, and claim the rewards. */
export function xuanshang(): GameWindow | undefined {
  openBoard();
  const { node, parts } = bountyLayout(monthLeft);
  const { tabs, listNode } = parts;
  const board = listNode.add(new BountyList(tapBounty));
  const goals = listNode.add(goalList(showRewards));
  const window = new FullScreenWindow(node, (space) => {
    fitToScreen(parts, space);
    resizeList(board, space, true);
    resizeList(goals, space, false);
    show();
  });

  /** Shows rewards that have been granted, after the claimed rows have left the list. */
  function showRewards(gains: readonly Gain[]): void {
    if (gains.length === 0) return;
    window.busy = true;
    after(MOVE_SECONDS, () => {
      window.busy = false;
      Main.open('getGiftItem', gains, {});
    });
  }
  function tapBounty(bounty: Bounty): void {
    if (stateOf(bounty) === 'waiting') accept(bounty);
    else showRewards(claim(bounty));
  }
  function show(): void {
    board.show(bounties());
    goals.items = GOALS.map((_, goal) => goal);
    parts.claimAll.colour = bounties().some((bounty) => stateOf(bounty) === 'ended') ? 'green' : 'grey';
    showRedDots(tabs.chosen);
  }
  function turnTo(tab: number): void {
    parts.titleNode.text = TITLES[tab];
    for (const part of [board, parts.dayLb, parts.footNode]) part.active = tab === 0;
    for (const part of [goals, parts.monthLb]) part.active = tab === 1;
    board.offset = 0;
    goals.offset = 0;
    showRedDots(tab);
  }
  function showRedDots(tab: number): void {
    tabs.point(0, tab !== 0 && bounties().some((bounty) => stateOf(bounty) !== 'running'));
    tabs.point(1, tab !== 1 && hasClaimableGoal());
  }
  turnTo(0);
  tabs.onChoose = turnTo;
  // Amounts of gold in the rewards grow with the player's stage.
  watchRecords(window, () => `${boardState()} ${getStoreMoneyBaseNum().value}`, show);
  eachTick(goals, () => {
    if (endMonth()) tip('月度成就已刷新', 3);
  });

  parts.claimAll.tapped = () => {
    const gains = claim();
    showRewards(gains);
    if (gains.length === 0) tip('暂无可领取的奖励');
  };
  parts.acceptAll.tapped = () => {
    if (accept() === 0) tip('暂无接受的悬赏令');
    board.offset = 0;
  };
  parts.refresh.tapped = () =>
    confirmRedraw(() => {
      // The window may have closed at midnight before the player confirmed. New bounties are free then.
      if (!window.active || checkConnect()) return;
      const refusal = redraw();
      // Prevent an accidental double tap from paying for another redraw.
      parts.refresh.ignoreTapsFor(0.5);
      if (!refusal) GameAudio?.playEff('buy');
      tip(refusal ?? '刷新成功');
    });
  parts.add.tapped = () => Main.open('bountyAdd');
  parts.help.tapped = () => Main.open('bountyHelp');
  onTap(parts.close, () => window.close());
  window.newDay = () => {
    tip('新的一天，悬赏任务已刷新！', 1.5);
    window.close();
  };
  return window;
}
