import { held } from '../core/bag.ts';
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
import { describe, giveOffer, refusal, type SoldOffer } from './mysteryRules.ts';
import { offerDetails } from './offerDetails.ts';

function refuse(why: string): void {
  GameAudio?.playEff('refused');
  pageTip(why);
}

export function pay(cost: Cost): boolean {
  const paid = spend(cost);
  if (paid) GameAudio?.playEff('buy');
  else refuse(cost.kind === 'item' ? '活动积分不足！' : NOT_ENOUGH.diamond);
  return paid;
}

function thank(offer: SoldOffer, from: Point): void {
  if (offer.id === 'pet') {
    pageTip('购买成功，请前往宠物装备库查看', 3, 600);
    return;
  }
  const { id, num } = offer;
  game.getGiftAct([{ kind: 'item', id, num }], { from, shown: true, told: true });
  pageTip(`道具已放入背包，当前数量${held(id)}`, undefined, 550);
}

function buy(offer: MysteryOffer, button: BuyButton): void {
  // Ignore the second of two quick taps.
  if (offer.done || checkConnect()) return;
  const { price } = describe(offer);
  const no = refusal(offer);
  if (no) refuse(no);
  else if ('jqIndex' in offer || price.kind === 'yuan') Store?.order('tickets', price.num);
  else if (pay(price)) {
    giveOffer(offer);
    thank(offer, button.toWorld());
  }
}

/** Returns a text that changes with everything that the prices depend on: diamonds, points and best stage. */
export function purse(): string {
  const { diamond, bestStage } = PlayerInfo.userData;
  return `${diamond} ${held(ITEM.points)} ${bestStage}`;
}

/** Makes a button show the price of an offer and sell it. */
export function sell(offer: MysteryOffer, button: BuyButton): void {
  const { price } = describe(offer);
  const no = refusal(offer);
  if (no) button.showPrice('taken', no);
  else if (price.kind === 'yuan') button.showPrice('money', `${price.num}元`);
  else button.showPrice(price.kind === 'item' ? 'point' : 'diamond', String(price.num), !canPay(price));
  button.tapped = () => buy(offer, button);
}

/** Creates the popup with the details of an offer. It closes when the offer has been bought. */
export function mysteryOffer(offer: MysteryOffer): GameWindow | undefined {
  const { node, parts } = offerDetails();
  const { name, desc, picture, grade, num, listPrice, price } = describe(offer);
  parts.band.picture = `ui/band-${grade}`;
  parts.name.text = name;
  parts.item.show(picture, grade);
  parts.count.text = `数量：${num ?? '三件套'}`;
  parts.desc.text = desc;
  parts.oldPrice.text = listPrice > price.num ? `原价${listPrice}` : '';
  watchRecords(node, purse, () => sell(offer, parts.buyBtn));
  watchRecords(
    node,
    () => offer.done,
    () => node.close(),
  );
  return node;
}
