import type { GiftPack, Goods } from '../../contracts/store.ts';
import { increment } from '../../core/counters.ts';
import { decodeNum } from '../../core/encoding.ts';
import { matchLevel, topMatchLevel } from '../../core/matchLevel.ts';
import type { OrderRecord } from '../../core/records.ts';
import { isRecord } from '../../core/shape.ts';
import { giftPacks } from '../../data/giftPacks.ts';
import { dailyFragments, SUPREME_CHEST, stoneLayers } from '../../data/goods.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { ticketsSold } from '../mysteryRules.ts';
import { orderedAt } from './orderId.ts';
import { isPack } from './sold.ts';

/** Rules for a kind of goods, besides what it contains. */
interface GoodsRule {
  /** Returns whether the goods are sold only once at this price. A waiting order then blocks further ones. */
  single?(yuan: number): boolean;
  /** Returns why the goods can't be sold now. `waiting` is the number of orders that may still be paid. */
  refuses?(yuan: number, waiting: number): string | undefined;
  /** Makes further changes when an order has been paid. */
  also?(order: OrderRecord): void;
}

const always = (): boolean => true;

/** Returns whether an order belongs to the current period of an event. Late payments don't count for it. */
const isOf = (period: { start: number } | undefined, order: OrderRecord): boolean =>
  isRecord(period) && orderedAt(order.id) >= period.start;

const dayOf = (yuan: number) => dailyFragments[yuan as keyof typeof dailyFragments];

const RULES: { readonly [Name in Exclude<Goods, GiftPack>]?: GoodsRule } = {
  mergePack: {
    single: always,
    refuses: () => (Main.checkHcslb() ? undefined : '合成室科技已经超过10级'),
  },
  wishChest: {
    single: (yuan) => yuan !== SUPREME_CHEST,
    refuses(yuan, waiting) {
      const { xy, vip } = PlayerInfo.userData;
      return yuan === SUPREME_CHEST && (xy?.boxBuy[1] ?? 0) + waiting > vip.lv ? '购买次数已达上限' : undefined;
    },
    also(order) {
      const { xy } = PlayerInfo.userData;
      if (!isOf(xy, order) || !Array.isArray(xy?.boxBuy)) return;
      if (order.yuan === SUPREME_CHEST) xy.boxBuy[1]++;
      else increment(xy.boxBuy, 0);
    },
  },
  tickets: { also: ticketsSold },
  fragments: {
    refuses(yuan, waiting) {
      const day = dayOf(yuan);
      return day && (PlayerInfo.userData[day.count] ?? 0) + waiting >= day.most ? '今日购买次数已达上限' : undefined;
    },
    also({ yuan }) {
      const { userData } = PlayerInfo;
      const day = dayOf(yuan);
      if (day) userData[day.count] = (userData[day.count] ?? 0) + 1;
    },
  },
  experience: {
    // From this level on, two purchases could exceed the highest match level, where experience is useless.
    single: () => matchLevel() > topMatchLevel() - 5,
    refuses(yuan) {
      if (matchLevel() >= topMatchLevel()) return '您的对战等级已达到上限';
      return matchLevel() === topMatchLevel() - 1 && yuan === 328 ? '您的对战等级过高，无法购买' : undefined;
    },
  },
  stones: {
    single: (yuan) => stoneLayers.some((layer) => layer.yuan === yuan),
    also(order) {
      const { actZS } = PlayerInfo.userData;
      if (isOf(actZS, order) && stoneLayers[decodeNum(actZS!.q)]?.yuan === order.yuan) increment(actZS!, 'q');
    },
  },
};

/** The offer of a pack ends when the pack is bought. */
const packRule = (pack: GiftPack): GoodsRule => ({
  single: always,
  refuses: () => (PlayerInfo.userData[giftPacks[pack].ends] ? undefined : '该礼包已购买'),
  also() {
    PlayerInfo.userData[giftPacks[pack].ends] = 0;
  },
});

export const ruleOf = (name: Goods): GoodsRule => (isPack(name) ? packRule(name) : (RULES[name] ?? {}));
