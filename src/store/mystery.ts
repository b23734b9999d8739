import { checkConnect } from '../core/connection.ts';
import { canPay } from '../core/costs.ts';
import type { MysteryOffer } from '../core/records.ts';
import { resManager } from '../core/resManager.ts';
import { pageTip } from '../core/tip.ts';
import { Component } from '../engine/component.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { mysteryLayout } from './mysteryLayout.ts';
import { pay, priceState, sellOffer } from './mysteryOffer.ts';
import {
  describeOffer,
  drawOffers,
  isOffered,
  openShop,
  refreshPrice,
  refreshText,
  secondsLeft,
} from './mysteryRules.ts';
import type { OfferCard } from './offerCard.ts';
import type { StorePage } from './storeTabs.ts';

/** Bundle with the emblems of the pets' equipment sets. */
const EMBLEM_BUNDLE = 'pets';

function showOffer(card: OfferCard, offer: MysteryOffer): void {
  const { name, picture, grade, num, discount } = describeOffer(offer);
  const isPictureLoaded = offer.id !== 'pet' || resManager.bundles[EMBLEM_BUNDLE];
  card.show({ title: name, picture: isPictureLoaded ? picture : '', grade, count: num });
  card.showTag(discount < 100 ? `${discount / 10}折` : '');
  card.tapped = () => Main.open('mysteryOffer', offer);
  sellOffer(offer, card.button);
}

/** Shows the offers of the mystery shop. They change only when the player opens the page or asks for new ones. */
class MysteryShop extends Component {
  readonly #parts: ReturnType<typeof mysteryLayout>['parts'];
  #offers: readonly MysteryOffer[] = [];
  /** Remaining seconds in the displayed countdown. */
  #shownSeconds = -1;

  constructor(parts: ReturnType<typeof mysteryLayout>['parts']) {
    super();
    this.#parts = parts;
    parts.refreshBtn.tapped = () => this.#refresh();
  }

  protected override load(): void {
    if (!resManager.bundles[EMBLEM_BUNDLE]) resManager.loadRes(EMBLEM_BUNDLE, () => this.awake && this.#show());
    watchRecords(this.node, priceState, () => this.#updatePrices());
    watchRecords(this.node, refreshPrice, () => this.#updatePrices());
    watchRecords(
      this.node,
      () => this.#offers.filter(({ done }) => done).length,
      () => this.#markBought(true),
    );
  }

  protected override enable(): void {
    const isFirstVisit = this.#offers.length === 0;
    const hasNewOffers = openShop();
    this.#show();
    if (isFirstVisit || hasNewOffers) this.#parts.offers.showOneByOne(!isFirstVisit);
    if (hasNewOffers) pageTip('神秘商店道具已刷新', { timeScale: 3 });
  }

  protected override update(): void {
    const left = secondsLeft();
    if (left === this.#shownSeconds) return;
    this.#shownSeconds = left;
    this.#parts.refreshTime.text = refreshText(left);
  }

  #show(): void {
    const { offers } = this.#parts;
    this.#offers = PlayerInfo.shenmiData?.list ?? [];
    offers.cards.forEach((card, at) => {
      const offer = this.#offers[at];
      card.active = offer !== undefined && isOffered(offer);
      if (card.active) showOffer(card, offer);
    });
    offers.arrange();
    this.#markBought(false);
  }

  /** Replaces bought offers by a check mark. With `turning`, their cards are turned over. */
  #markBought(turning: boolean): void {
    const { offers } = this.#parts;
    for (const [at, { done }] of this.#offers.entries())
      if (done && offers.cards[at].active) offers.markBought(at, turning);
  }

  #updatePrices(): void {
    const price = refreshPrice();
    const { refreshBtn } = this.#parts;
    if (price === 0) refreshBtn.showPrice('free', '免费刷新');
    else refreshBtn.showPrice('diamond', `${price} 刷新`, !canPay({ kind: 'diamond', num: price }));
    for (const [at, offer] of this.#offers.entries()) sellOffer(offer, this.#parts.offers.cards[at].button);
  }

  #refresh(): void {
    const price = refreshPrice();
    if (checkConnect() || !pay({ kind: 'diamond', num: price })) return;
    const { userData } = PlayerInfo;
    if (price > 0) userData.shenmiRefreshTime = (Number(userData.shenmiRefreshTime) || 0) + 1;
    PlayerInfo.saveUserData('userData');
    drawOffers();
    this.#show();
    this.#parts.offers.showOneByOne(true);
    this.#parts.refreshBtn.ignoreTapsFor(0.6);
    pageTip(`道具已刷新，下次需${refreshPrice()}钻石（0点重置）`, { timeScale: 3, width: 600 });
  }
}

/** The mystery shop: nine offers that change every three hours. */
export const mysteryTab: StorePage = {
  make(height) {
    const { node, parts } = mysteryLayout(height);
    node.addComponent(new MysteryShop(parts));
    return node;
  },
};
