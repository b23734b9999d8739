/*
 * Puts together the wish event's window with its tabs, and the separate popup that sets the wish.
 * Each page made here draws itself once from the current records and then hands the same `show`
 * function to `watchRecords`, whose key tells when to draw again. Taps on the chest buttons lead
 * either to a store order or to a diamond purchase, and the popup passes its choice to `wishFor`
 * once it has closed.
 */
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { fingerprint, hasClaimable } from '../../core/rewardList.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { GameAudio, Global, game, Main, PlayerInfo, Store } from '../../singletons.ts';
import type { BuyButton } from '../../ui/buyButton.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/ladderRow.ts';
import { REWARD_ROW } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { rewardPage } from '../room/rewardPage.ts';
import { tabbedEventWindow } from '../room/tabbedRoom.ts';
import { buyValueChest, type Chest, supremeChest, valueChest } from './chests.ts';
import { targetPage } from './targetPage.ts';
import { chestPage, WISH_PAGES, wishChoice } from './wishLayout.ts';
import {
  questLadder,
  questOrder,
  signLadder,
  targetCalls,
  wishDay,
  wishFor,
  wishRecord,
  wishTargets,
} from './wishRules.ts';

const DAYS = Array.from({ length: signLadder.size }, (_, at) => at);
const PITCH = REWARD_ROW.low.height + REWARD_ROW.gap;
/** Number of days during which the list stays at its top. */
const STILL = 3;

/** Creates the sign-in page. The list opens near the current day, or at an earlier day that is still unclaimed. */
function signPage(height: number) {
  const page = rewardPage('神魔乱舞，30天签到奖不停', height);
  const { list } = page.parts;
  const show = () => {
    list.items = DAYS.map((at) => rewardRowOf(signLadder, at));
  };
  show();
  watchRecords(list, () => fingerprint(signLadder), show);
  // Clamped to 0..1, so neither the first days nor a day count beyond the list gives an offset out
  // of range. With 30 days, day 21 gives (21 - 3) / (30 - 3) = 2/3.
  const share = Math.min(1, Math.max(0, wishDay() - STILL) / (DAYS.length - STILL));
  // Without a day to take, the fallback is the position after the last row, which leaves the
  // decision to `share`.
  const first = DAYS.find((at) => signLadder.state(at) === 'take') ?? DAYS.length;
  // An unclaimed early day holds the list back: if `first` is 2, the offset is at most two row
  // pitches, however late it is in the event.
  list.offset = Math.min(share * list.reach, first * PITCH);
  return page;
}

function questPage(height: number) {
  const page = rewardPage('完成任务获得海量许愿石', height);
  const { list } = page.parts;
  const show = () => {
    // Rows are built from the sorted indexes, so each row keeps its own quest wherever the order
    // puts it.
    list.items = questOrder().map((at) => rewardRowOf(questLadder, at));
  };
  show();
  watchRecords(list, () => fingerprint(questLadder), show);
  return page;
}

function buy(price: Chest['price']): void {
  if (checkConnect()) return;
  // The result is a text if the purchase was refused, and falsy if it went through. It selects the
  // sound and serves as the message.
  const refusal = buyValueChest(price);
  GameAudio?.playEff(refusal ? 'refused' : 'buy');
  if (refusal) tip(refusal);
}

function sell(button: BuyButton, { price }: Chest): void {
  const { diamonds, yuan } = price ?? {};
  // A missing price means sold out; the fallback object above only keeps the destructuring from
  // throwing.
  button.enabled = price !== undefined;
  if (diamonds) button.showPrice('diamond', String(diamonds), !canPay({ kind: 'diamond', num: diamonds }));
  else button.showPrice('money', yuan ? `${yuan}元` : '已售完');
  // Money goes through the store's order, diamonds are spent directly. The handler is replaced at
  // each refresh along with the price.
  button.tapped = () => (yuan ? Store?.order('wishChest', yuan) : buy(price));
}

function chestsPage(height: number) {
  const page = chestPage(height);
  const { valueBtn, valueLimit, supremeBtn, supremeLimit } = page.parts;
  const show = () => {
    const [value, supreme] = [valueChest(), supremeChest()];
    valueLimit.text = value.limit;
    supremeLimit.text = supreme.limit;
    sell(valueBtn, value);
    sell(supremeBtn, supreme);
  };
  show();
  // Limits alone wouldn't be enough: a change in diamonds can make a price affordable without
  // changing either text.
  watchRecords(page.node, () => `${valueChest().limit} ${supremeChest().limit} ${PlayerInfo.userData.diamond}`, show);
  return page;
}

/**
 * Creates the window of the wish event (神魔许愿). The player earns stones with sign-ins, quests and chests, and exchanges
 * them for a god or demon cannon.
 */
export function xuyuan(): GameWindow | undefined {
  // Taken by position, so the order of `WISH_PAGES` must match these names.
  const [sign, target, quests, chests] = WISH_PAGES;
  const room = tabbedEventWindow({
    title: '神魔许愿',
    stocks: [ITEM.wishStone],
    period: wishRecord,
    pages: [
      { ...sign, make: signPage, hasRedDot: () => hasClaimable(signLadder) },
      { ...target, make: targetPage, hasRedDot: targetCalls },
      { ...quests, make: questPage, hasRedDot: () => hasClaimable(questLadder) },
      ...(Global.cantPay ? [] : [{ ...chests, make: chestsPage }]),
    ],
  });
  // No window means there is nothing to attach the closing handler to.
  if (!room) return undefined;
  room.onClosed(() => game.xyChoose?.close());
  return room;
}

/** Creates the popup for choosing the cannon to wish for. */
export function xyChoose(): GameWindow {
  const ids = wishTargets();
  const { node, parts } = wishChoice(ids);
  const cells = parts.cells.items;
  let chosen: number | undefined;
  for (const [at, cell] of cells.entries()) {
    onTap(cell, () => {
      chosen = ids[at];
      // One pass sets the new mark and clears the previous one, so at most one cell is checked.
      for (const one of cells) one.mark = one === cell ? 'check' : '';
      parts.nameLb.text = Main.getAttrById(chosen)!.name;
    });
  }
  parts.okBtn.tapped = () => {
    // Until a cell is tapped this is undefined, and the popup stays open with a hint.
    const id = chosen;
    if (!id) return tip('请先选择许愿目标');
    node.close(() => {
      wishFor(id);
      tip('许愿成功');
    });
  };
  return node;
}
