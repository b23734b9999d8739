import type { GiftPack, Goods } from '../../contracts/store.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { matchLevel, maxMatchLevel } from '../../core/matchLevel.ts';
import type { OrderRecord } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { giftPacks } from '../../data/giftPacks.ts';
import { dailyFragments, SUPREME_CHEST, stoneLayers } from '../../data/goods.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { markTicketsBought } from '../mysteryRules.ts';
import { isPack } from './orderContents.ts';
import { orderedAt } from './orderId.ts';

/** Rules for a kind of goods, besides what it contains. */
interface GoodsRule {
  /** Returns whether the goods are sold only once at this price. A waiting order then blocks further ones. */
  isSoldOnce?(yuan: number): boolean;
  /** Returns why the goods can't be sold now. `waiting` is the number of orders that may still be paid. */
  blockedReason?(yuan: number, waiting: number): string | undefined;
  /** Makes further changes when an order has been paid. */
  afterPayment?(order: OrderRecord): void;
}

const always = (): boolean => true;

/** Returns whether an order belongs to the current period of an event. Late payments don't count for it. */
const isInPeriod = (period: { start: number } | undefined, order: OrderRecord): boolean =>
  isRecord(period) && orderedAt(order.id) >= period.start;

/** Returns the daily limit of a fragment pack, if it has one. */
const dailyLimitOf = (yuan: number) => dailyFragments[yuan as keyof typeof dailyFragments];

const RULES: { readonly [Name in Exclude<Goods, GiftPack>]?: GoodsRule } = {
  mergePack: {
    isSoldOnce: always,
    blockedReason: () => (Main.checkHcslb() ? undefined : '合成室科技已经超过10级'),
  },
  wishChest: {
    isSoldOnce: (yuan) => yuan !== SUPREME_CHEST,
    blockedReason(yuan, waiting) {
      const { xy, vip } = PlayerInfo.userData;
      return yuan === SUPREME_CHEST && (xy?.boxBuy[1] ?? 0) + waiting > vip.lv ? '购买次数已达上限' : undefined;
    },
    afterPayment(order) {
      const { xy } = PlayerInfo.userData;
      if (!isInPeriod(xy, order) || !Array.isArray(xy?.boxBuy)) return;
      if (order.yuan === SUPREME_CHEST) xy.boxBuy[1]++;
      else increment(xy.boxBuy, 0);
    },
  },
  tickets: { afterPayment: markTicketsBought },
  fragments: {
    blockedReason(yuan, waiting) {
      const limit = dailyLimitOf(yuan);
      return limit && (PlayerInfo.userData[limit.count] ?? 0) + waiting >= limit.most
        ? '今日购买次数已达上限'
        : undefined;
    },
    afterPayment({ yuan }) {
      const { userData } = PlayerInfo;
      const limit = dailyLimitOf(yuan);
      if (limit) userData[limit.count] = (userData[limit.count] ?? 0) + 1;
    },
  },
  experience: {
    // From this level on, two purchases could exceed the highest match level, where experience is useless.
    isSoldOnce: () => matchLevel() > maxMatchLevel() - 5,
    blockedReason(yuan) {
      if (matchLevel() >= maxMatchLevel()) return '您的对战等级已达到上限';
      return matchLevel() === maxMatchLevel() - 1 && yuan === 328 ? '您的对战等级过高，无法购买' : undefined;
    },
  },
  stones: {
    isSoldOnce: (yuan) => stoneLayers.some((layer) => layer.yuan === yuan),
    afterPayment(order) {
      const { actZS } = PlayerInfo.userData;
      if (isInPeriod(actZS, order) && stoneLayers[decodeNum(actZS!.q)]?.yuan === order.yuan) increment(actZS!, 'q');
    },
  },
};

/** The offer of a pack ends when the pack is bought. */
const packRule = (pack: GiftPack): GoodsRule => ({
  isSoldOnce: always,
  blockedReason: () => (PlayerInfo.userData[giftPacks[pack].ends] ? undefined : '该礼包已购买'),
  afterPayment() {
    PlayerInfo.userData[giftPacks[pack].ends] = 0;
  },
});

export const ruleOf = (name: Goods): GoodsRule => (isPack(name) ? packRule(name) : (RULES[name] ?? {}));
