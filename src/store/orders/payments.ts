import type { OrderRecord } from '../../core/records.ts';

/** Whether it was paid. It may come at once or late; a no can still become a yes, and nothing changes after that. */
export type Answer = (paid: boolean) => void;

/** Whoever takes the money. */
export interface Payments {
  /** The order is in the save already: whatever happens from here on, it can be asked about. */
  pay(order: OrderRecord, answer: Answer): void;
  /** The answer to this order has not come yet: the game was closed before it, or somebody else was asked. */
  recall(order: OrderRecord, answer: Answer): void;
}

/** No shop stands behind the game: it confirms by itself, but knows nothing of what others were to be paid for. */
const selfConfirming: Payments = { pay: (_order, answer) => answer(true), recall() {} };

export let payments = selfConfirming;

/** Real money changes hands. */
export const takesMoney = (): boolean => payments !== selfConfirming;

export function usePayments(it: Payments = selfConfirming): void {
  payments = it;
}
