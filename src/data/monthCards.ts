import { ITEM } from './itemIds.ts';

/**
 * Month cards. Each gives diamonds on 30 days after the purchase. The order is that of the save. `flag` is the member
 * of `Global` that is true while the card is valid.
 */
export const monthCards = [
  { item: ITEM.monthCard, flag: 'yk0', picture: 'pack/card-month', yuan: 30, diamonds: 100 },
  { item: ITEM.superMonthCard, flag: 'yk1', picture: 'pack/card-super', yuan: 118, diamonds: 500 },
] as const;

/** Returns which month card an item is, if it is one. */
export function cardOf(id: number): 0 | 1 | undefined {
  const card = monthCards.findIndex(({ item }) => item === id);
  return card < 0 ? undefined : (card as 0 | 1);
}
