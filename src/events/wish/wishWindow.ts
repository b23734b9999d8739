/*
 * Builds the tabbed window of the wish event and the popup in which the player picks a cannon. The
 * sign-in, quest and chest pages share one pattern: a local `show` fills the page from the current
 * records, runs once while the page is made, and runs again through `watchRecords` when the
 * watched key changes. Purchase handlers therefore don't redraw anything themselves.
 */
import { checkConnect } from '../../core/connection.ts';
import { canPay } from '../../core/costs.ts';
import { fingerprint, hasClaimable } from '../../core/rewardList.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { GameAudio, Global, game, Main, PlayerInfo, Store } from '../../singletons.ts';
import type { BuyButton } from '../../ui/buyButton.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/rewardListRow.ts';
import { REWARD_ROW } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { rewardPageLayout } from '../shared/rewardPageLayout.ts';
import { tabbedEventWindow } from '../shared/tabbedEventWindow.ts';
import { cannonPage } from './cannonPage.ts';
import { buyValueChest, type ChestOffer, supremeChest, valueChest } from './chests.ts';
import { cannonChoiceLayout, chestPageLayout, WISH_PAGES } from './wishLayout.ts';
import {
  availableCannons,
  chooseCannon,
  hasCannonRedDot,
  questOrder,
  questRewards,
  signInRewards,
  wishDay,
  wishRecord,
} from './wishRules.ts';

const DAYS = Array.from({ length: signInRewards.size }, (_, index) => index);
const ROW_STEP = REWARD_ROW.low.height + REWARD_ROW.gap;
/** Number of days during which the list opens at its top. */
const TOP_DAYS = 3;

/** Creates the sign-in page. The list opens near the current day, or at an earlier day that is still unclaimed. */
function signPage(height: number) {
  const page = rewardPageLayout('神魔乱舞，30天签到奖不停', height);
  const { list } = page.parts;
  const show = () => {
    list.items = DAYS.map((index) => rewardRowOf(signInRewards, index));
  };
  show();
  watchRecords(list, () => fingerprint(signInRewards), show);
  // The share stays at 0 up to day 3 and reaches 1 on day 30. On day 12 it is (12 - 3) / (30 - 3),
  // a third of the way down.
  const elapsed = Math.min(1, Math.max(0, wishDay() - TOP_DAYS) / (DAYS.length - TOP_DAYS));
  const firstUnclaimed = DAYS.find((index) => signInRewards.state(index) === 'claimable') ?? DAYS.length;
  // The smaller offset wins, so the first claimable day isn't scrolled past: for index 4 the
  // offset is at most four row steps. `show` leaves the offset alone, so a refresh doesn't apply
  // the opening position again.
  list.offset = Math.min(elapsed * list.maxOffset, firstUnclaimed * ROW_STEP);
  return page;
}

function questPage(height: number) {
  const page = rewardPageLayout('完成任务获得海量许愿石', height);
  const { list } = page.parts;
  const show = () => {
    // The order is worked out anew at each refresh, so a claimed quest moves to the end. The
    // values are quest indexes, not row positions.
    list.items = questOrder().map((index) => rewardRowOf(questRewards, index));
  };
  show();
  watchRecords(list, () => fingerprint(questRewards), show);
  return page;
}

function buyForDiamonds(price: ChestOffer['price']): void {
  // Must come before `buyValueChest`: a truthy result ends the purchase with nothing bought.
  if (checkConnect()) return;
  const refusal = buyValueChest(price);
  GameAudio?.playEff(refusal ? 'refused' : 'buy');
  if (refusal) tip(refusal);
}

/** Shows the price of the next chest on the button and connects it to the purchase. */
function showOffer(button: BuyButton, { price }: ChestOffer): void {
  // A chest without a price leaves both amounts undefined, so the button is disabled and reads
  // '已售完'.
  const { diamonds, yuan } = price ?? {};
  button.enabled = price !== undefined;
  if (diamonds) button.showPrice('diamond', String(diamonds), !canPay({ kind: 'diamond', num: diamonds }));
  else button.showPrice('money', yuan ? `${yuan}元` : '已售完');
  // Set anew with each refresh, so that a tap uses the same price as the label.
  button.tapped = () => (yuan ? Store?.order('wishChest', yuan) : buyForDiamonds(price));
}

function chestsPage(height: number) {
  const page = chestPageLayout(height);
  const { valueBtn, valueLimit, supremeBtn, supremeLimit } = page.parts;
  const show = () => {
    const [value, supreme] = [valueChest(), supremeChest()];
    valueLimit.text = value.limit;
    supremeLimit.text = supreme.limit;
    showOffer(valueBtn, value);
    showOffer(supremeBtn, supreme);
  };
  show();
  // The diamond balance belongs to the key because `showOffer` checks whether the player can
  // afford the price.
  watchRecords(page.node, () => `${valueChest().limit} ${supremeChest().limit} ${PlayerInfo.userData.diamond}`, show);
  return page;
}

/**
 * Creates the window of the wish event (神魔许愿). The player earns stones with sign-ins, quests and chests, and exchanges
 * them for a god or demon cannon.
 */
export function xuyuan(): GameWindow | undefined {
  const [sign, cannon, quests, chests] = WISH_PAGES;
  const window = tabbedEventWindow({
    title: '神魔许愿',
    items: [ITEM.wishStone],
    period: wishRecord,
    pages: [
      { ...sign, make: signPage, hasRedDot: () => hasClaimable(signInRewards) },
      { ...cannon, make: cannonPage, hasRedDot: hasCannonRedDot },
      { ...quests, make: questPage, hasRedDot: () => hasClaimable(questRewards) },
      ...(Global.cantPay ? [] : [{ ...chests, make: chestsPage }]),
    ],
  });
  // `game.xyChoose` is read at closing time, when the popup may or may not be open.
  window?.onClosed(() => game.xyChoose?.close());
  return window;
}

/** Creates the popup for choosing the cannon to wish for. */
export function xyChoose(): GameWindow {
  // Cells and ids are matched by index, so one list serves both the layout and the taps.
  const ids = availableCannons();
  const { node, parts } = cannonChoiceLayout(ids);
  const cells = parts.cells.items;
  let chosen: number | undefined;
  for (const [index, cell] of cells.entries()) {
    onTap(cell, () => {
      chosen = ids[index];
      for (const other of cells) other.mark = '';
      cell.mark = 'check';
      parts.nameLb.text = Main.getAttrById(chosen)!.name;
    });
  }
  parts.okBtn.tapped = () => {
    // The constant keeps the checked value for the callback, which runs after the popup has
    // closed.
    const id = chosen;
    if (!id) return tip('请先选择许愿目标');
    node.close(() => {
      chooseCannon(id);
      tip('许愿成功');
    });
  };
  return node;
}
