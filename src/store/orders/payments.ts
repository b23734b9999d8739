import type { OrderRecord } from '../../core/records.ts';

/** Reports whether an order has been paid, at once or later. `true` can still follow `false`, and is final. */
export type Answer = (paid: boolean) => void;

/** A payment service. */
export interface Payments {
  /** Starts a payment. The order is already saved, so `recall` can ask about it later, whatever happens. */
  pay(order: OrderRecord, answer: Answer): void;
  /** Asks about an order that has no answer yet, because the game was closed or another service was in charge. */
  recall(order: OrderRecord, answer: Answer): void;
}

/** The built-in shop, which confirms every order without a payment. It can't answer for orders of other services. */
const selfConfirming: Payments = { pay: (_order, answer) => answer(true), recall() {} };

/** The payment service in use. */
export let payments = selfConfirming;

/** Returns whether goods are sold for real money. */
export const takesMoney = (): boolean => payments !== selfConfirming;

/** Sets the payment service. Without an argument, restores the built-in shop. */
export function usePayments(service: Payments = selfConfirming): void {
  payments = service;
}
