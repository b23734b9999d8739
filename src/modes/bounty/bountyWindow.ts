import { checkConnect } from '../../core/connection.ts';
import { getStoreMoneyBaseNum } from '../../core/economy.ts';
import type { Gain } from '../../core/gains.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { GameAudio, Main } from '../../singletons.ts';
import { FullScreenWindow, fitToScreen, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { bountyLayout, GOAL_HEIGHT, goalRow, LIST_WIDTH, ROW, resizeList } from './bountyLayout.ts';
import { BountyList, MOVE_SECONDS } from './bountyList.ts';
import {
  accept,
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

type BountyParts = ReturnType<typeof bountyLayout>['parts'];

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
    onMute() {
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

/** The two pages of the window: the bounties and the monthly goals. */
class BountyPages {
  readonly board: BountyList;
  readonly goals: ReturnType<typeof goalList>;
  readonly #parts: BountyParts;

  /** `onClaimed` receives the rewards that the player has claimed with a tap on a row. */
  constructor(parts: BountyParts, onClaimed: (gains: readonly Gain[]) => void) {
    this.#parts = parts;
    this.board = parts.listNode.add(
      new BountyList((bounty) => {
        if (stateOf(bounty) === 'waiting') accept(bounty);
        else onClaimed(claim(bounty));
      }),
    );
    this.goals = parts.listNode.add(goalList(onClaimed));
  }

  resize(space: ScreenArea): void {
    resizeList(this.board, space, true);
    resizeList(this.goals, space, false);
    this.update();
  }

  update(): void {
    this.board.show(bounties());
    this.goals.items = GOALS.map((_, goal) => goal);
    this.#parts.claimAll.colour = bounties().some((bounty) => stateOf(bounty) === 'ended') ? 'green' : 'grey';
    this.#showRedDots(this.#parts.tabs.chosen);
  }

  turnTo(tab: number): void {
    const { titleNode, dayLb, footNode, monthLb } = this.#parts;
    titleNode.text = TITLES[tab];
    for (const part of [this.board, dayLb, footNode]) part.active = tab === 0;
    for (const part of [this.goals, monthLb]) part.active = tab === 1;
    this.board.offset = 0;
    this.goals.offset = 0;
    this.#showRedDots(tab);
  }

  #showRedDots(tab: number): void {
    const { tabs } = this.#parts;
    tabs.showRedDot(0, tab !== 0 && bounties().some((bounty) => stateOf(bounty) !== 'running'));
    tabs.showRedDot(1, tab !== 1 && hasClaimableGoal());
  }
}

/** Shows rewards that have been granted, after the claimed rows have left the list. */
function showRewards(window: GameWindow, gains: readonly Gain[]): void {
  if (gains.length === 0) return;
  window.busy = true;
  after(MOVE_SECONDS, () => {
    window.busy = false;
    Main.open('getGiftItem', gains, {});
  });
}

function claimAll(window: GameWindow): void {
  const gains = claim();
  showRewards(window, gains);
  if (gains.length === 0) tip('暂无可领取的奖励');
}

function acceptAll(board: BountyList): void {
  if (accept() === 0) tip('暂无接受的悬赏令');
  board.offset = 0;
}

/** Redraws the bounties after the player has confirmed it with the refresh button. */
function redrawConfirmed(window: GameWindow, { refresh }: BountyParts): void {
  // The window may have closed at midnight before the player confirmed. New bounties are free then.
  if (!window.active || checkConnect()) return;
  const refusal = redraw();
  // Prevent an accidental double tap from paying for another redraw.
  refresh.ignoreTapsFor(0.5);
  if (!refusal) GameAudio?.playEff('buy');
  tip(refusal ?? '刷新成功');
}

/** Opens the bounty board: players accept bounties, wait for them to end, and claim the rewards. */
export function xuanshang(): GameWindow | undefined {
  openBoard();
  const { node, parts } = bountyLayout(monthLeft);
  const pages = new BountyPages(parts, (gains) => showRewards(window, gains));
  const window = new FullScreenWindow(node, (space) => {
    fitToScreen(parts, space);
    pages.resize(space);
  });

  pages.turnTo(0);
  parts.tabs.onChoose = (tab) => pages.turnTo(tab);
  // Amounts of gold in the rewards grow with the player's stage.
  watchRecords(
    window,
    () => `${boardState()} ${getStoreMoneyBaseNum().value}`,
    () => pages.update(),
  );
  eachTick(pages.goals, () => {
    if (endMonth()) tip('月度成就已刷新', { timeScale: 3 });
  });
  parts.claimAll.tapped = () => claimAll(window);
  parts.acceptAll.tapped = () => acceptAll(pages.board);
  parts.refresh.tapped = () => confirmRedraw(() => redrawConfirmed(window, parts));
  parts.add.tapped = () => Main.open('bountyAdd');
  parts.help.tapped = () => Main.open('bountyHelp');
  onTap(parts.close, () => window.close());
  window.newDay = () => {
    tip('新的一天，悬赏任务已刷新！', { timeScale: 1.5 });
    window.close();
  };
  return window;
}
