import { addBagItemById } from '../core/bag.ts';
import { pick, random } from '../core/chance.ts';
import { channelPrice } from '../core/channelPrice.ts';
import type { Cost } from '../core/costs.ts';
import { changeTime } from '../core/durations.ts';
import { lockedReason } from '../core/features.ts';
import { grant } from '../core/gains.ts';
import { now } from '../core/now.ts';
import { addQuestNum } from '../core/quests.ts';
import type { MysteryItem, MysteryOffer, MysteryRecord } from '../core/records.ts';
import { isRecord } from '../core/shape.ts';
import { ITEM } from '../data/itemIds.ts';
import { itemConfig } from '../data/items.ts';
import {
  GEAR_SET_QUALITY,
  gearSetPrices,
  MYSTERY_LASTS,
  MYSTERY_REFRESH,
  type MysteryDraw,
  mysteryAmounts,
  mysteryDiscounts,
  mysteryDraws,
  ticketPacks,
  type Weights,
} from '../data/mysteryShop.ts';
import { gearSets } from '../data/pets.ts';
import { Global, PlayerInfo } from '../singletons.ts';
import type { Grade } from '../ui/itemCell.ts';

/** Number of offers on the page. */
const OFFER_COUNT = 9;
/** The three pieces of a set of pet equipment. */
const GEAR = [ITEM.collar, ITEM.helmet, ITEM.bracelet];

/* The list of offers */

function drawByWeight(weights: Weights): number {
  return Number(Object.keys(weights)[pick(Object.values(weights))]);
}

function randomBetween([min, max]: MysteryDraw['discount']): number {
  return Math.round(min + (max - min) * random());
}

function drawItems({ places, items, amounts, discount }: MysteryDraw): MysteryItem[] {
  const left = { ...items };
  return Array.from({ length: places }, () => {
    const id = drawByWeight(left);
    delete left[id];
    const zhekou = mysteryDiscounts[id] ? drawByWeight(mysteryDiscounts[id]) : randomBetween(discount);
    return { id, num: drawByWeight(mysteryAmounts[id] ?? amounts), zhekou };
  });
}

/** Draws new offers and replaces the old ones. */
export function drawOffers(): void {
  PlayerInfo.shenmiData = {
    refreshTime: now() + MYSTERY_LASTS,
    list: [
      ...mysteryDraws.flatMap(drawItems),
      { id: ITEM.luckyTicket, jqIndex: pick(ticketPacks.map(() => 1)) },
      { id: 'pet', index: pick(gearSetPrices.map(() => 1)) },
    ],
  };
  PlayerInfo.saveUserData('shenmiData', true);
}

const isCount = (value: unknown): boolean => Number.isInteger(value) && Number(value) > 0 && Number(value) <= 100;
const isIndexOf = (value: unknown, list: readonly unknown[]): boolean =>
  Number.isInteger(value) && Number(value) in list;

function isOffer(value: unknown): value is MysteryOffer {
  if (!isRecord(value)) return false;
  if (value.id === 'pet') return isIndexOf(value.index, gearSetPrices);
  if (value.id === ITEM.luckyTicket) return isIndexOf(value.jqIndex, ticketPacks);
  const isSold = typeof value.id === 'number' && mysteryDraws.some(({ items }) => (value.id as number) in items);
  return isSold && isCount(value.num) && isCount(value.zhekou);
}

/** Returns the saved offers without invalid ones, or undefined if there are none. */
function savedOffers(): MysteryRecord | undefined {
  const saved: unknown = PlayerInfo.shenmiData ?? PlayerInfo.loadUserData('shenmiData', true);
  const list = isRecord(saved) && Array.isArray(saved.list) ? saved.list.filter(isOffer).slice(0, OFFER_COUNT) : [];
  PlayerInfo.shenmiData =
    list.length > 0 ? { refreshTime: Number((saved as MysteryRecord).refreshTime) || 0, list } : undefined;
  return PlayerInfo.shenmiData;
}

/** Draws new offers if the old ones have expired. Returns whether new offers have replaced old ones. */
export function openShop(): boolean {
  const saved = savedOffers();
  const left = saved ? saved.refreshTime - now() : 0;
  // If more time is left than offers ever last, a wrong clock has dated the list.
  if (left > 0 && left <= MYSTERY_LASTS) return false;
  drawOffers();
  return saved !== undefined;
}

/** Returns the price of new offers in diamonds. They are free once they are due. */
export const refreshPrice = (): number =>
  secondsLeft() === 0
    ? 0
    : MYSTERY_REFRESH.first + MYSTERY_REFRESH.more * (Number(PlayerInfo.userData.shenmiRefreshTime) || 0);

/** Returns the whole seconds until new offers are due, or 0 if they are. */
export const secondsLeft = (): number =>
  Math.max(0, Math.ceil(((PlayerInfo.shenmiData?.refreshTime ?? 0) - now()) / 1000));

export function refreshText(seconds: number): string {
  // Offers never change while the player is looking at them.
  if (seconds === 0) return '重新打开后刷新';
  const { h, m, s } = changeTime(seconds);
  const parts = [h > 0 && `${h}小时`, m > 0 && `${m}分钟`, s > 0 && `${String(s).padStart(2, '0')}秒`];
  return `${parts.filter(Boolean).join('')}后刷新`;
}

/* A single offer */

/** How an offer is described to the player. */
interface OfferText {
  name: string;
  desc: string;
  picture: string;
  grade: Grade;
  /** Amount. Undefined for a set of equipment. */
  num?: number;
  /** Price in percent of the usual price. */
  discount: number;
  /** The usual price. */
  listPrice: number;
  /** Tickets are only sold for money. */
  price: (Cost & { num: number }) | { kind: 'yuan'; num: number };
}

export function describeOffer(offer: MysteryOffer): OfferText {
  if ('index' in offer) {
    const { name, desc } = gearSets[offer.index + 1];
    const num = gearSetPrices[offer.index];
    const price = { kind: 'item', id: ITEM.points, num } as const;
    const picture = `gear/set-${offer.index + 1}`;
    return { name: `90品质${name}套装`, desc, picture, grade: 2, discount: 100, listPrice: num, price };
  }
  const { name, desc, type: grade = 0, cost = 0, costType } = itemConfig[offer.id];
  const look = { name, desc, picture: `item/${offer.id}`, grade };
  if ('jqIndex' in offer) {
    const { num } = ticketPacks[offer.jqIndex];
    const yuan = channelPrice(ticketPacks[offer.jqIndex].yuan);
    return { ...look, num, discount: 100, listPrice: yuan, price: { kind: 'yuan', num: yuan } };
  }
  const listPrice = cost * offer.num;
  const num = Math.floor((listPrice * offer.zhekou) / 100);
  const price = costType ? ({ kind: 'item', id: ITEM.points, num } as const) : ({ kind: 'diamond', num } as const);
  return { ...look, num: offer.num, discount: offer.zhekou, listPrice, price };
}

/** Returns whether the offer is available. Tickets are left out where nothing is sold for money. */
export const isOffered = (offer: MysteryOffer): boolean => !('jqIndex' in offer) || (Global.payGame && !Global.cantPay);

/** Returns why the player shouldn't buy the offer yet: they couldn't use it. */
export const offerLockedReason = ({ id }: MysteryOffer): string | undefined =>
  lockedReason([{ kind: 'item', id: id === 'pet' ? GEAR[0] : id, num: 1 }]);

function markBought(offer: MysteryOffer): void {
  offer.done = 1;
  PlayerInfo.saveUserData('shenmiData', true);
}

function grantGearSet(setId: number): void {
  for (const id of GEAR) {
    // A bracelet works either against bosses or against frozen monsters, by chance.
    const n = id === ITEM.bracelet && pick([1, 1]) === 1 ? -GEAR_SET_QUALITY : GEAR_SET_QUALITY;
    addBagItemById('equips', id, 1, { id, n, tz: setId });
  }
}

/** Offers that are sold for diamonds or points. */
export type SoldOffer = Exclude<MysteryOffer, { jqIndex: number }>;

/** Grants an offer that has been paid for and marks it as bought. */
export function grantOffer(offer: SoldOffer): void {
  markBought(offer);
  addQuestNum('shenmi');
  if (offer.id === 'pet') grantGearSet(offer.index + 1);
  else grant([{ kind: 'item', id: offer.id, num: offer.num }]);
}

/** Marks the offer of tickets as bought. Called after each purchase of tickets for money, wherever it was made. */
export function markTicketsBought(): void {
  const offer = savedOffers()?.list.find(({ id }) => id === ITEM.luckyTicket);
  if (offer) markBought(offer);
}
