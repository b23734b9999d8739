import type { OrderRecord } from '../../core/records.ts';

/** Whether it was paid. It may come at once or late; a no can still become a yes, and nothing changes after that. */
export type Answer = (paid: boolean) => void;

/** Whoever takes the money. */
export interface Payments {
  /** The order is in the save already: whatever happens from here on, it can be asked about. */
  pay(order: OrderRecord, answer: Answer): void;
  /** The game was closed before the answer to this order came. */
  recall(order: OrderRecord, answer: Answer): void;
}

const confirm = (_order: OrderRecord, answer: Answer): void => answer(true);

/** No shop stands behind the game: it confirms by itself. */
const selfConfirming: Payments = { pay: confirm, recall: confirm };

export let payments = selfConfirming;

/** Real money changes hands. */
export const takesMoney = (): boolean => payments !== selfConfirming;

export function usePayments(it: Payments = selfConfirming): void {
  payments = it;
}
