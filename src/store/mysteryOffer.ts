import { itemCount } from '../core/bag.ts';
import { checkConnect } from '../core/connection.ts';
import { type Cost, canPay, NOT_ENOUGH, spend } from '../core/costs.ts';
import type { MysteryOffer } from '../core/records.ts';
import { pageTip } from '../core/tip.ts';
import { ITEM } from '../data/itemIds.ts';
import type { Point } from '../engine/node.ts';
import { GameAudio, game, PlayerInfo, Store } from '../singletons.ts';
import type { BuyButton } from '../ui/buyButton.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { mysteryOfferLayout } from './mysteryOfferLayout.ts';
import { describeOffer, grantOffer, offerLockedReason, type SoldOffer } from './mysteryRules.ts';
import { refuse, TOO_FEW_POINTS } from './refusals.ts';

/** Pays a price in diamonds or points. Returns false and tells the player if they have too few. */
export function pay(cost: Cost): boolean {
  const paid = spend(cost);
  if (paid) GameAudio?.playEff('buy');
  else refuse(cost.kind === 'item' ? TOO_FEW_POINTS : NOT_ENOUGH.diamond);
  return paid;
}

function showBought(offer: SoldOffer, from: Point): void {
  if (offer.id === 'pet') {
    pageTip('购买成功，请前往宠物装备库查看', { timeScale: 3, width: 600 });
    return;
  }
  const { id, num } = offer;
  game.getGiftAct([{ kind: 'item', id, num }], { from, shown: true, noMessage: true });
  pageTip(`道具已放入背包，当前数量${itemCount(id)}`, { width: 550 });
}

function buy(offer: MysteryOffer, button: BuyButton): void {
  // Ignore the second of two quick taps.
  if (offer.done || checkConnect()) return;
  const { price } = describeOffer(offer);
  const reason = offerLockedReason(offer);
  if (reason) refuse(reason);
  else if ('jqIndex' in offer || price.kind === 'yuan') Store?.order('tickets', price.num);
  else if (pay(price)) {
    grantOffer(offer);
    showBought(offer, button.toWorld());
  }
}

/** Returns a text that changes with everything that the price buttons depend on: diamonds, points and best stage. */
export function priceState(): string {
  const { diamond, bestStage } = PlayerInfo.userData;
  return `${diamond} ${itemCount(ITEM.points)} ${bestStage}`;
}

/** Makes a button show the price of an offer and sell it. */
export function sellOffer(offer: MysteryOffer, button: BuyButton): void {
  const { price } = describeOffer(offer);
  const reason = offerLockedReason(offer);
  if (reason) button.showPrice('unavailable', reason);
  else if (price.kind === 'yuan') button.showPrice('money', `${price.num}元`);
  else button.showPrice(price.kind === 'item' ? 'point' : 'diamond', String(price.num), !canPay(price));
  button.tapped = () => buy(offer, button);
}

/** Creates the popup with the details of an offer. It closes when the offer has been bought. */
export function mysteryOffer(offer: MysteryOffer): GameWindow | undefined {
  const { node, parts } = mysteryOfferLayout();
  const { name, desc, picture, grade, num, listPrice, price } = describeOffer(offer);
  parts.band.picture = `ui/band-${grade}`;
  parts.name.text = name;
  parts.item.show({ picture, grade });
  parts.count.text = `数量：${num ?? '三件套'}`;
  parts.desc.text = desc;
  parts.oldPrice.text = listPrice > price.num ? `原价${listPrice}` : '';
  watchRecords(node, priceState, () => sellOffer(offer, parts.buyBtn));
  watchRecords(
    node,
    () => offer.done,
    () => node.close(),
  );
  return node;
}
