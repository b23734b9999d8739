import { fingerprint, type RewardList } from '../../core/rewardList.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Global, game, Main, Store } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { rewardRowOf } from '../../ui/ladderRow.ts';
import { REWARD_ROW, type RewardRowContent } from '../../ui/rewardRow.ts';
import { onTap } from '../../ui/tap.ts';
import { TextView } from '../../ui/textView.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { rewardPage } from '../room/rewardPage.ts';
import { type EventPage, tabbedEventWindow } from '../room/tabbedRoom.ts';
import { STONE_PAGES, stoneOffer, stoneShelf } from './stonesLayout.ts';
import {
  freeDraws,
  layerLadder,
  layerPrice,
  layersOpen,
  stonesClosed,
  stonesRecord,
  tierLadder,
  tiersCall,
} from './stonesRules.ts';
import { tarot } from './tarot.ts';
import { tarotCards } from './tarotDraws.ts';

/** Height that the heading and the gaps around the list need. */
const GAPS = 110;
const ROW = REWARD_ROW.low.height + REWARD_ROW.gap;

/** Creates a page with a list of rewards that updates itself. The shelf below it fills the remaining height. */
function ladderPage(heading: string, height: number, ladder: RewardList, rowOf: (at: number) => RewardRowContent) {
  const page = rewardPage(heading, height, stoneShelf(Math.max(152, height - GAPS - ladder.size * ROW)));
  const { list } = page.parts;
  const show = () => {
    list.items = Array.from({ length: ladder.size }, (_, at) => rowOf(at));
  };
  show();
  watchRecords(list, () => fingerprint(ladder), show);
  return page;
}

/** Returns the row of a layer. The layer to unlock next shows its price, the layers above it are locked. */
function layerRow(at: number): RewardRowContent {
  const row = rewardRowOf(layerLadder, at);
  const ahead = at - layersOpen();
  return ahead < 0 ? row : { ...row, text: ahead ? '需解锁上一层' : (stonesClosed() ?? layerPrice(at)) };
}

/** Number of unlocked layers from which the list starts at its end. */
const HIGH = 4;

function layersPage(height: number) {
  const page = ladderPage('超值福利：完成一层解锁下一层', height, layerLadder, layerRow);
  const { list } = page.parts;
  if (layersOpen() >= HIGH) list.offset = list.reach;
  return page;
}

const tiersPage = (height: number) =>
  ladderPage('累充福利：累计充值达标送豪礼', height, tierLadder, (at) => rewardRowOf(tierLadder, at));

const SUPREME = 648;

function offerPage(height: number) {
  const page = stoneOffer(height);
  const closed = stonesClosed();
  if (closed) page.parts.buyBtn.showPrice('taken', closed);
  page.parts.buyBtn.tapped = () => Store?.order('stones', SUPREME);
  onTap(page.parts.zzsBtn, () => Main.open('itemDetailsNode', ITEM.exclusiveStone));
  return page;
}

/** Creates the window of the stone event (专属神石). The stones unlock the exclusive cannons. */
export function pvpZS(): GameWindow | undefined {
  const [layers, tiers, offer, cards] = STONE_PAGES;
  const forMoney: EventPage[] = [
    { ...tiers, make: tiersPage, hasRedDot: tiersCall },
    { ...offer, make: offerPage },
  ];
  const room = tabbedEventWindow({
    title: '专属神石',
    stocks: [ITEM.exclusiveStone, ITEM.points],
    period: stonesRecord,
    pages: [
      { ...layers, make: layersPage },
      ...(Global.cantPay ? [] : forMoney),
      { ...cards, make: tarot, hasRedDot: () => freeDraws() > 0 },
    ],
  });
  room?.onClosed(() => game.taluoOdds?.close());
  return room;
}

const HINTS = `十连抽会跳过抽牌过程，直接生成结果
对战等级满级后，对战经验将按1比20转换成钻石`;

/** Creates the popup with the odds of the tarot cards. */
export function taluoOdds(): GameWindow {
  const odds = tarotCards.map(({ name, share }, at) => `${at + 1}、${name}｜概率${share}%`);
  return new TextView(
    '惊喜塔罗',
    [
      ['【概率公示】', odds.join('\n')],
      ['', HINTS],
    ],
    27,
  );
}
