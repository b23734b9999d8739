import { cardForLater } from '../core/battlePass.ts';
import { type Cost, canPay, NOT_ENOUGH } from '../core/costs.ts';
import { changeTime } from '../core/durations.ts';
import { isOpen, lockedText } from '../core/features.ts';
import { grant } from '../core/gains.ts';
import { pageTip } from '../core/tip.ts';
import { exchangeOffers } from '../data/exchange.ts';
import { ITEM } from '../data/itemIds.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { GameAudio, Global, game, Main, PlayerInfo, Store } from '../singletons.ts';
import type { TickingText } from '../ui/tickingText.ts';
import { watchVideo } from '../ui/video.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import {
  buyCannons,
  cannonsIn,
  DAILY_SINGLE_DRAWS,
  type Draws,
  drawBlockedReason,
  drawCannons,
  drawsLeft,
  priceOf,
} from './draws.ts';
import { fillRow } from './exchange.ts';
import { hasMonthCardRedDot, isOwned, monthCardOffer } from './monthCards.ts';
import type { OfferCard } from './offerCard.ts';
import { refuse } from './refusals.ts';
import { sellForMoney } from './sellForMoney.ts';
import type { StorePage } from './storeTabs.ts';
import { welfareLayout } from './welfareLayout.ts';

/* Cannon draws */

const openChest = (drawn: readonly number[]): void => Main.open('getItemNode', 'pao', drawn);

function buy(draws: Draws, price: 'free' | Cost): void {
  const drawn = buyCannons(draws, price);
  if (!drawn) {
    refuse(NOT_ENOUGH.diamond);
    return;
  }
  GameAudio?.playEff('buy');
  openChest(drawn);
  if (draws === 1 && !Global.payGame) Store?.show('market');
}

function draw(draws: Draws): void {
  const reason = drawBlockedReason(draws);
  const price = priceOf(draws);
  if (reason) refuse(reason);
  else if (price === 'video') watchVideo(() => openChest(drawCannons(draws)), { place: 'storeOnePao' });
  else buy(draws, price);
}

function connectDrawButton({ button }: OfferCard, draws: Draws): void {
  button.tapped = () => {
    // A second tap while the chest is still loading must not start a second draw.
    button.ignoreTapsFor(0.5);
    draw(draws);
  };
}

/** Formats a countdown. Hours and minutes are left out if they are 0: 1:1:01, 1:00, 59. */
function shortTime(seconds: number): string {
  const { h, m, s } = changeTime(seconds);
  return `${h ? `${h}:` : ''}${m ? `${m}:` : ''}${String(s).padStart(2, '0')}`;
}

function showDraw(card: OfferCard, draws: Draws): void {
  const { payGame, tenPaoMaxTimes } = Global;
  const price = priceOf(draws);
  const [title, dailyLimit] =
    draws === 1 ? ['抽1次 · 5~10阶炮台', DAILY_SINGLE_DRAWS] : ['抽10次 · 含1个12阶', tenPaoMaxTimes];
  const isLimited = draws === 10 || !payGame;
  // A space keeps the line free for the countdown to the next free draw.
  const freeNote = price === 'free' ? '每24小时免费一次' : ' ';
  card.show({ title, picture: '', note: isLimited ? `今日剩余次数${drawsLeft(draws)}/${dailyLimit}` : freeNote });
  card.showTag(cannonsIn(draws) > draws ? `x${cannonsIn(draws)}` : '', 'first');
  card.button.redDot = price === 'free';
  if (drawsLeft(draws) <= 0) card.button.showPrice('unavailable', '今日已抽完');
  else if (price === 'free' || price === 'video') card.button.showPrice(price, '免费');
  else card.button.showPrice(price.kind === 'item' ? 'ticket' : 'diamond', String(price.num), !canPay(price));
}

/* Cards */

/** Number of videos, watched anywhere in the game, that earn a pass card. */
const VIDEOS_PER_CARD = 30;
const PASS_CARD = { kind: 'item', id: ITEM.passCard, num: 1 } as const;

/** Returns the number of videos that haven't been exchanged for a pass card yet. */
const videosWatched = (): number => PlayerInfo.userData.adForZhanling ?? 0;

const canClaimPassCard = (): boolean => videosWatched() >= VIDEOS_PER_CARD && isOpen('battlePass');

function claimPassCard(card: OfferCard): void {
  if (!canClaimPassCard()) {
    refuse(lockedText('battlePass') ?? '观看视频次数不足');
    return;
  }
  PlayerInfo.userData.adForZhanling = videosWatched() - VIDEOS_PER_CARD;
  grant([PASS_CARD]);
  GameAudio?.playEff('buy');
  pageTip(cardForLater() ?? '购买成功，可以去进阶战令了');
  game.getGiftAct([PASS_CARD], { from: card.button.toWorld(), shown: true });
}

function showPassCard(card: OfferCard): void {
  const { payGame } = Global;
  const note = payGame ? '每日经验上限8000' : `任意视频累计${videosWatched()}/${VIDEOS_PER_CARD}`;
  card.show({
    title: '进阶战令卡',
    picture: 'pack/card-pass',
    note: ((payGame || canClaimPassCard()) && cardForLater()) || note,
  });
  if (payGame) return;
  if (canClaimPassCard()) card.button.showPrice('free', '领取');
  else card.button.showPrice('unavailable', lockedText('battlePass') ?? `观看视频次数${VIDEOS_PER_CARD}次`);
  card.button.redDot = canClaimPassCard();
}

function showMonthCard(card: OfferCard, monthCard: 0 | 1): void {
  const { method, price, hasRedDot, tapped, ...look } = monthCardOffer(monthCard);
  card.show(look);
  card.button.showPrice(method, price);
  card.button.redDot = hasRedDot;
  card.button.tapped = tapped;
}

/* The page */

/** Whether the player has opened this page since the game started. */
let wasOpened = false;

/**
 * Returns everything that the page shows as one text, so that it isn't redrawn whenever a battle changes other records.
 */
function pageState(): string {
  const { userData } = PlayerInfo;
  const { diamond, stage, bestStage, onePaoTime, tenPaoTime, yk } = userData;
  const prices = [
    priceOf(1),
    priceOf(10),
    cannonsIn(1),
    Global.tenPaoMaxTimes,
    ...exchangeOffers.map(({ cost }) => canPay({ kind: 'item', id: ITEM.points, num: cost })),
  ];
  const cards = [monthCardOffer(0).note, monthCardOffer(1).note];
  const counts = [diamond, stage, bestStage, cardForLater(), onePaoTime, tenPaoTime, videosWatched()];
  return JSON.stringify([counts, yk, cards, Main.checkHcslb(), prices]);
}

/** Keeps the countdown to the next free draw up to date. */
function showFreeCountdown(page: Node, card: OfferCard, countdown: TickingText): void {
  let shownSeconds = -1;
  eachTick(page, () => {
    const seconds = Math.ceil(PlayerInfo.userData.onePaoFreeTime);
    if (seconds === shownSeconds) return;
    shownSeconds = seconds;
    countdown.text = seconds > 0 ? `${shortTime(seconds)}后免费` : '';
    if (seconds <= 0) showDraw(card, 1);
  });
}

/** The welfare page: cannon draws, month cards, packs, and the exchange of points. */
export const welfareTab: StorePage = {
  make(height) {
    wasOpened = true;
    const { node, parts, sections, freeIn } = welfareLayout(height);
    const { draws, monthCards, packs, exchange } = sections;
    const sellsForMoney = Global.payGame && !Global.cantPay;
    const [singleDraw, tenDraws] = draws.cards;
    const [mergePack, passCard] = packs.cards;
    connectDrawButton(singleDraw, 1);
    connectDrawButton(tenDraws, 10);
    mergePack.show({ title: '合成室礼包（超值）', picture: 'pack/toolbox', note: '合成室科技直升10级' });
    sellForMoney(mergePack.button, 'mergePack', 6);
    if (Global.payGame) sellForMoney(passCard.button, 'passCard', 30);
    else passCard.button.tapped = () => claimPassCard(passCard);
    packs.active = sellsForMoney || !Global.payGame;
    const { rows } = exchange.content;
    /** Which of the optional cards were visible when the page was last arranged. */
    let arranged = '';

    const show = () => {
      showDraw(singleDraw, 1);
      showDraw(tenDraws, 10);
      showPassCard(passCard);
      for (const which of [0, 1] as const) {
        // Players who own a card can claim its diamonds even where no cards are sold.
        monthCards.cards[which].active = sellsForMoney || (Global.payGame && isOwned(which));
        showMonthCard(monthCards.cards[which], which);
      }
      for (const [at, offer] of exchangeOffers.entries()) fillRow(rows[at], offer);
      mergePack.active = Main.checkHcslb();
      monthCards.active = monthCards.cards.some(({ active }) => active);
      const visible = [mergePack, ...monthCards.cards].map(({ active }) => active).join();
      if (visible === arranged) return;
      arranged = visible;
      parts.welfare.arrange();
    };
    show();
    watchRecords(node, pageState, show);
    if (Global.payGame) showFreeCountdown(node, singleDraw, freeIn);
    return node;
  },
  hasRedDot() {
    if (Global.payGame) return hasMonthCardRedDot(wasOpened) || priceOf(1) === 'free';
    return PlayerInfo.userData.onePaoTime > 0 || canClaimPassCard();
  },
};
