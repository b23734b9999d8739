import type { Goods } from '../../contracts/store.ts';
import { now } from '../../core/now.ts';
import type { OrderRecord } from '../../core/records.ts';
import { notSoldText } from '../../core/selling.ts';
import { isRecord } from '../../core/shape.ts';
import { pageTip } from '../../core/tip.ts';
import { giftPacks } from '../../data/giftPacks.ts';
import { goods as goodsTable } from '../../data/goods.ts';
import { eachTick } from '../../engine/component.ts';
import { reportError, runSafely } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { isLoggedIn } from '../../host/channel.ts';
import { hasPaymentMethods, requestPaymentMethods } from '../../host/pageCalls.ts';
import { settings } from '../../settings.ts';
import { Global, Net, PlayerInfo } from '../../singletons.ts';
import { waitingOrders } from './diamonds.ts';
import { ruleOf } from './goodsRules.ts';
import { grantOrder } from './grantOrder.ts';
import { orderLockedReason } from './orderContents.ts';
import { newOrderId, orderedAt } from './orderId.ts';
import { type Answer, payments } from './payments.ts';

/*
 * How a purchase works: the order is saved before the payment begins, and it is removed in the same save that adds the
 * goods. Orders that are still in the list when the game starts are checked again.
 */

/** Time within which a second tap counts as the same purchase, in ms. */
const DOUBLE_TAP_TIME = 1000;
/**
 * Time for which a payment that was reported as failed can still succeed, in ms. After that, the order is checked one
 * last time.
 */
const LATE_PAYMENT_TIME = 24 * 3_600_000;

function isSecondTap(): boolean {
  const { orders = [], parRecord } = PlayerInfo.userData;
  return [orders.at(-1)?.id, parRecord.at(-1)].some((last = 0) => {
    const since = now() - orderedAt(last);
    return since >= 0 && since < DOUBLE_TAP_TIME;
  });
}

/** Returns why the goods can't be ordered now, or undefined if they can. */
function blockedReason(goods: Goods, yuan: number): string | undefined {
  if (Global.cantPay) return notSoldText();
  if (!isLoggedIn() && !PlayerInfo.userData.uid) return '用户信息错误，请尝试重新登录！';
  if (!hasPaymentMethods()) {
    // The payment service may not have been ready at the start, so ask for it again.
    requestPaymentMethods();
    if (!hasPaymentMethods()) return '暂无可用支付方式';
  }
  const lockedReason = orderLockedReason(goods, yuan);
  if (lockedReason) return lockedReason;
  const rule = ruleOf(goods);
  const waiting = waitingOrders(goods, yuan);
  const isSoldOnce = rule.isSoldOnce?.(yuan) ?? false;
  const reason = rule.blockedReason?.(yuan, waiting);
  // For goods that are sold only once, show the reason even after a second tap: they may just have been bought.
  if (isSoldOnce && reason) return reason;
  if (isSecondTap() || (isSoldOnce && waiting > 0)) {
    return settings.realName ? '订单生成中，未实名认证先认证哦' : '等待订单生成中';
  }
  return reason;
}

function removeOrder(id: number): void {
  const { userData } = PlayerInfo;
  userData.orders = userData.orders?.filter((order) => order.id !== id);
  PlayerInfo.saveUserData('userData');
}

/** Handles an answer of the payment service. Services can answer several times, or with invalid values. */
function handleAnswer(id: number, paid: boolean): void {
  if (typeof paid !== 'boolean') return;
  const { userData } = PlayerInfo;
  if (paid && userData.parRecord.includes(id)) Net.errorReport('ddError', { id });
  const order = userData.orders?.find((saved) => saved.id === id);
  if (!order) return;
  if (paid) {
    if (!userData.parRecord.includes(id)) grantOrder(order);
    removeOrder(id);
  } else {
    order.refused ??= now();
    // Keep the order in the list: the payment can still succeed until the game is closed.
    if (now() - order.refused > LATE_PAYMENT_TIME) order.over = true;
    PlayerInfo.saveUserData('userData');
  }
}

/** Starts the payment. If the payment service throws an error, the player can try again. */
function startPayment(newOrder: OrderRecord): void {
  const answer: Answer = (paid) => handleAnswer(newOrder.id, paid);
  const fail = (error: unknown) => {
    if (PlayerInfo.userData.orders?.includes(newOrder)) pageTip('支付失败，请稍后再试');
    answer(false);
    reportError(error);
  };
  try {
    Promise.resolve<unknown>(payments.pay(newOrder, answer)).catch(fail);
  } catch (error) {
    fail(error);
  }
}

/** Orders goods for money. Saves the order first; without a save there is no payment. */
export function order(goods: Goods, yuan: number): void {
  const reason = blockedReason(goods, yuan);
  if (reason) {
    pageTip(reason);
    return;
  }
  const { userData } = PlayerInfo;
  const newOrder: OrderRecord = { id: newOrderId(), goods, yuan };
  userData.orders = [...(userData.orders ?? []), newOrder];
  PlayerInfo.saveUserData('userData');
  if (PlayerInfo.saveNow()) startPayment(newOrder);
  else {
    removeOrder(newOrder.id);
    pageTip('进度暂时无法保存，请稍后再购买');
  }
}

const GOODS_NAMES: readonly unknown[] = ['diamonds', ...Object.keys(goodsTable), ...Object.keys(giftPacks)];

const isOrder = (value: unknown): value is OrderRecord =>
  isRecord(value) && GOODS_NAMES.includes(value.goods) && Number(value.id) > 0 && Number(value.yuan) > 0;

/**
 * Asks the payment service about all open orders, at the start and whenever another service takes over. An error in one
 * order doesn't affect the others.
 */
export function recallOrders(scene: Node): void {
  const { userData } = PlayerInfo;
  const stored: unknown = userData.orders;
  if (stored !== undefined) {
    const orders = Array.isArray(stored) ? stored.filter(isOrder) : [];
    userData.orders = orders.filter(({ id, over }) => !over && !userData.parRecord.includes(id));
  }
  let askedService: typeof payments | undefined;
  eachTick(scene, () => {
    if (payments === askedService) return;
    askedService = payments;
    for (const openOrder of PlayerInfo.userData.orders ?? []) {
      const answer: Answer = (paid) => handleAnswer(openOrder.id, paid);
      runSafely(() => void Promise.resolve<unknown>(payments.recall(openOrder, answer)).catch(reportError));
    }
  });
}
