import { ITEM } from './itemIds.ts';

/**
 * Once paid, a card brings its diamonds on each of 30 days. They stand as the records count them; `flag` tells the whole game
 * that one runs.
 */
export const monthCards = [
  { item: ITEM.monthCard, flag: 'yk0', picture: 'pack/card-month', yuan: 30, diamonds: 100 },
  { item: ITEM.superMonthCard, flag: 'yk1', picture: 'pack/card-super', yuan: 118, diamonds: 500 },
] as const;

/** Which card an item is, if it is one. */
export function cardOf(id: number): 0 | 1 | undefined {
  const card = monthCards.findIndex(({ item }) => item === id);
  return card < 0 ? undefined : (card as 0 | 1);
}
