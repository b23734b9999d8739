import { fingerprint, type RewardList } from '../../core/rewardList.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, game, Main, Store } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/rewardListRow.ts';
import { REWARD_ROW, type RewardRowContent } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { rewardPageLayout } from '../shared/rewardPageLayout.ts';
import { type EventPage, tabbedEventWindow } from '../shared/tabbedEventWindow.ts';
import { cannonShelf, offerPageLayout, STONE_PAGES } from './stonesLayout.ts';
import {
  freeDraws,
  hasTierRedDot,
  layerPrice,
  layerRewards,
  stonesLockedReason,
  stonesRecord,
  tierRewards,
  unlockedLayers,
} from './stonesRules.ts';
import { tarotCards } from './tarotDraws.ts';
import { tarot } from './tarotPage.ts';

/** Height of the heading and of the gaps around the list. */
const HEADING_HEIGHT = 110;
const MIN_SHELF_HEIGHT = 152;
const ROW_STEP = REWARD_ROW.low.height + REWARD_ROW.gap;

/** Creates a page with a list of rewards that updates itself. A shelf with cannons fills the space below the list. */
function rewardListPage(
  heading: string,
  height: number,
  rewards: RewardList,
  rowOf: (index: number) => RewardRowContent,
) {
  const shelfHeight = Math.max(MIN_SHELF_HEIGHT, height - HEADING_HEIGHT - rewards.size * ROW_STEP);
  const page = rewardPageLayout(heading, height, cannonShelf(shelfHeight));
  const { list } = page.parts;
  const show = () => {
    list.items = Array.from({ length: rewards.size }, (_, index) => rowOf(index));
  };
  show();
  watchRecords(list, () => fingerprint(rewards), show);
  return page;
}

/** Returns the row of a layer. The next layer shows its price, the layers after it are locked. */
function layerRow(index: number): RewardRowContent {
  const row = rewardRowOf(layerRewards, index);
  const next = unlockedLayers();
  if (index < next) return row;
  return { ...row, text: index > next ? '需解锁上一层' : (stonesLockedReason() ?? layerPrice(index)) };
}

/** Number of unlocked layers from which the list starts at its end. */
const SCROLL_FROM = 4;

function layersPage(height: number) {
  const page = rewardListPage('超值福利：完成一层解锁下一层', height, layerRewards, layerRow);
  const { list } = page.parts;
  if (unlockedLayers() >= SCROLL_FROM) list.offset = list.maxOffset;
  return page;
}

const tiersPage = (height: number) =>
  rewardListPage('累充福利：累计充值达标送豪礼', height, tierRewards, (index) => rewardRowOf(tierRewards, index));

/** Price of the pack of stones on the offer page. */
const OFFER_YUAN = 648;

function offerPage(height: number) {
  const page = offerPageLayout(height);
  const lockedReason = stonesLockedReason();
  if (lockedReason) page.parts.buyBtn.showPrice('unavailable', lockedReason);
  page.parts.buyBtn.tapped = () => Store?.order('stones', OFFER_YUAN);
  onTap(page.parts.zzsBtn, () => Main.open('itemDetailsNode', ITEM.exclusiveStone));
  return page;
}

/** Creates the window of the stone event (专属神石). The stones unlock the exclusive cannons. */
export function pvpZS(): GameWindow | undefined {
  const [layers, tiers, offer, cards] = STONE_PAGES;
  const paidPages: EventPage[] = [
    { ...tiers, make: tiersPage, hasRedDot: hasTierRedDot },
    { ...offer, make: offerPage },
  ];
  const window = tabbedEventWindow({
    title: '专属神石',
    items: [ITEM.exclusiveStone, ITEM.points],
    period: stonesRecord,
    pages: [
      { ...layers, make: layersPage },
      ...(Global.cantPay ? [] : paidPages),
      { ...cards, make: tarot, hasRedDot: () => freeDraws() > 0 },
    ],
  });
  window?.onClosed(() => game.taluoOdds?.close());
  return window;
}

const HINTS = `十连抽会跳过抽牌过程，直接生成结果
对战等级满级后，对战经验将按1比20转换成钻石`;

/** Creates the popup with the odds of the tarot cards. */
export function taluoOdds(): GameWindow {
  const odds = tarotCards.map(({ name, chance }, index) => `${index + 1}、${name}｜概率${chance}%`);
  return new TextPopup(
    '惊喜塔罗',
    [
      ['【概率公示】', odds.join('\n')],
      ['', HINTS],
    ],
    27,
  );
}
