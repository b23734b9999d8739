import { cardForLater } from '../core/battlePass.ts';
import { type Cost, canPay, NOT_ENOUGH } from '../core/costs.ts';
import { isOpen, lockedText } from '../core/features.ts';
import { grant } from '../core/gains.ts';
import { changeTime } from '../core/time.ts';
import { pageTip } from '../core/tip.ts';
import { exchangeOffers } from '../data/exchange.ts';
import { ITEM } from '../data/itemIds.ts';
import { eachTick } from '../engine/component.ts';
import { GameAudio, Global, game, Main, PlayerInfo, Store } from '../singletons.ts';
import { watchVideo } from '../ui/video.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { buyCannons, cannonsIn, type Draws, drawCannons, drawsLeft, ONE_A_DAY, priceOf, refusalOf } from './draws.ts';
import { fillRow } from './exchange.ts';
import { sellForMoney } from './forMoney.ts';
import { isOwned, monthCardOffer, monthCardsCall } from './monthCards.ts';
import type { OfferCard } from './offerCard.ts';
import type { StorePage } from './storeTabs.ts';
import { welfarePage } from './welfarePage.ts';

function refuse(why: string): void {
  GameAudio?.playEff('refused');
  pageTip(why);
}

/* k */

const openChest = (drawn: readonly number[]): void => Main.open('getItemNode', 'pao', drawn);

function buy(draws: Draws, price: 'free' | Cost): void {
  const drawn = buyCannons(draws, price);
  if (drawn) {
    GameAudio?.playEff('buy');
    openChest(drawn);
    if (draws === 1 && !Global.payGame) Store?.show('market');
  } else refuse(NOT_ENOUGH.diamond);
}

function draw(draws: Draws): void {
  const refusal = refusalOf(draws);
  const price = priceOf(draws);
  if (refusal) refuse(refusal);
  else if (price === 'video') watchVideo(() => openChest(drawCannons(draws)), { place: 'storeOnePao' });
  else buy(draws, price);
}

/** Formats a countdown. Hours and minutes are left out if they are 0: 1:1:01, 1:00, 59. */
function shortTime(seconds: number): string {
  const { h, m, s } = changeTime(seconds);
  return `${h ? `${h}:` : ''}${m ? `${m}:` : ''}${String(s).padStart(2, '0')}`;
}

function showDraw(card: OfferCard, draws: Draws): void {
  const { payGame, tenPaoMaxTimes } = Global;
  const price = priceOf(draws);
  const [title, most] = draws === 1 ? ['抽1次 · 5~10阶炮台', ONE_A_DAY] : ['抽10次 · 含1个12阶', tenPaoMaxTimes];
  const counted = draws === 10 || !payGame;
  // An empty line, which leaves room for the countdown to the next free draw.
  const free = price === 'free' ? '每24小时免费一次' : ' ';
  card.show({ title, picture: '', note: counted ? `今日剩余次数${drawsLeft(draws)}/${most}` : free });
  card.tag(cannonsIn(draws) > draws ? `x${cannonsIn(draws)}` : '', 'first');
  card.button.point = price === 'free';
  if (drawsLeft(draws) <= 0) card.button.showPrice('taken', '今日已抽完');
  else if (price === 'free' || price === 'video') card.button.showPrice(price, '免费');
  else card.button.showPrice(price.kind === 'item' ? 'ticket' : 'diamond', String(price.num), !canPay(price));
}

/* k */

/** Number of videos, watched anywhere in the game, that earn a pass card. */
const CARD_VIDEOS = 30;
const PASS_CARD = { kind: 'item', id: ITEM.passCard, num: 1 } as const;

const videosBanked = (): number => PlayerInfo.userData.adForZhanling ?? 0;

const cardWaits = (): boolean => videosBanked() >= CARD_VIDEOS && isOpen('battlePass');

function takePassCard(card: OfferCard): void {
  if (!cardWaits()) {
    refuse(lockedText('battlePass') ?? '观看视频次数不足');
    return;
  }
  PlayerInfo.userData.adForZhanling = videosBanked() - CARD_VIDEOS;
  grant([PASS_CARD]);
  GameAudio?.playEff('buy');
  pageTip(cardForLater() ?? '购买成功，可以去进阶战令了');
  game.getGiftAct([PASS_CARD], { from: card.button.toWorld(), shown: true });
}

function showPassCard(card: OfferCard): void {
  const { payGame } = Global;
  const note = payGame ? '每日经验上限8000' : `任意视频累计${videosBanked()}/${CARD_VIDEOS}`;
  card.show({
    title: '进阶战令卡',
    picture: 'pack/card-pass',
    note: ((payGame || cardWaits()) && cardForLater()) || note,
  });
  if (payGame) return;
  if (cardWaits()) card.button.showPrice('free', '领取');
  else card.button.showPrice('taken', lockedText('battlePass') ?? `观看视频次数${CARD_VIDEOS}次`);
  card.button.point = cardWaits();
}

function showMonthCard(card: OfferCard, which: 0 | 1): void {
  const { way, price, point, tap, ...look } = monthCardOffer(which);
  card.show(look);
  card.button.showPrice(way, price);
  card.button.point = point;
  card.button.tapped = tap;
}

/* k */

/** Whether the player has opened this page since the game started. */
let seen = false;

/**
 * Returns everything that the page shows as one text, so that it isn't redrawn whenever a battle changes other records.
 */
function state(): string {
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
  const counts = [diamond, stage, bestStage, cardForLater(), onePaoTime, tenPaoTime, videosBanked()];
  return JSON.stringify([counts, yk, cards, Main.checkHcslb(), prices]);
}

/** The welfare page: cannon draws, month cards, packs, and the exchange of points. */
export const welfareTab: StorePage = {
  make(height) {
    seen = true;
    const { node, parts, sections, freeIn } = welfarePage(height);
    const { draws, monthCards, packs, exchange } = sections;
    const sells = Global.payGame && !Global.cantPay;
    const [one, ten] = draws.cards;
    const [mergePack, passCard] = packs.cards;
    for (const [card, count] of [
      [one, 1],
      [ten, 10],
    ] as const) {
      card.button.tapped = () => {
        // A second tap while the chest is still loading must not start a second draw.
        card.button.rest(0.5);
        draw(count);
      };
    }
    mergePack.show({ title: '合成室礼包（超值）', picture: 'pack/toolbox', note: '合成室科技直升10级' });
    sellForMoney(mergePack.button, 'mergePack', 6);
    if (Global.payGame) sellForMoney(passCard.button, 'passCard', 30);
    else passCard.button.tapped = () => takePassCard(passCard);
    packs.active = sells || !Global.payGame;
    const { rows } = exchange.content;
    /** Which of the optional cards were visible when the page was last arranged. */
    let arranged = '';

    const show = () => {
      showDraw(one, 1);
      showDraw(ten, 10);
      showPassCard(passCard);
      for (const which of [0, 1] as const) {
        // Players who own a card can claim its diamonds even where no cards are sold.
        monthCards.cards[which].active = sells || (Global.payGame && isOwned(which));
        showMonthCard(monthCards.cards[which], which);
      }
      for (const [at, offer] of exchangeOffers.entries()) fillRow(rows[at], offer);
      mergePack.active = Main.checkHcslb();
      monthCards.active = monthCards.cards.some(({ active }) => active);
      const there = [mergePack, ...monthCards.cards].map(({ active }) => active).join();
      if (there === arranged) return;
      arranged = there;
      parts.welfare.arrange();
    };
    show();
    watchRecords(node, state, show);
    if (Global.payGame) {
      let left = -1;
      eachTick(node, () => {
        const seconds = Math.ceil(PlayerInfo.userData.onePaoFreeTime);
        if (seconds === left) return;
        left = seconds;
        freeIn.text = seconds > 0 ? `${shortTime(seconds)}后免费` : '';
        if (seconds <= 0) showDraw(one, 1);
      });
    }
    return node;
  },
  hasRedDot() {
    if (Global.payGame) return monthCardsCall(seen) || priceOf(1) === 'free';
    return PlayerInfo.userData.onePaoTime > 0 || cardWaits();
  },
};
