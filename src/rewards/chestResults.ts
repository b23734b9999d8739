import { placeInGrid } from '../engine/grid.ts';
import type { Node } from '../engine/node.ts';

/** Grid sizes for the results: the fewer different items, the larger the cards. They never cover the open chest. */
const GRIDS = [
  { maxCards: 3, columns: 3, scale: 1.3 },
  { maxCards: 8, columns: 4, scale: 1 },
  { maxCards: 18, columns: 6, scale: 0.7 },
  { maxCards: Number.POSITIVE_INFINITY, columns: 7, scale: 0.6 },
];
const gridFor = (count: number) => ({ ...GRIDS.find(({ maxCards }) => count <= maxCards)!, top: 355 });

/** Place of the main prize of a large cannon chest. It rises from the chest, apart from the other cards. */
const MAIN_PRIZE = { y: -52, scale: 1.34 };
/** Returns the grid for the other cards: one or two rows above the main prize. */
function gridAboveMainPrize(count: number) {
  const columns = count > 4 ? Math.ceil(count / 2) : count;
  return { columns, scale: columns > 5 ? 0.7 : 0.8, top: 385 };
}

interface CardSize {
  size: number;
  stepX: number;
  stepY: number;
}

/** Places the result cards. With `hasMainPrize`, the last card is placed apart from the others. */
export function arrangeCards(list: Node, { size, stepX, stepY }: CardSize, hasMainPrize: boolean): void {
  const cards = [...list.children];
  const mainPrize = hasMainPrize ? cards.pop() : undefined;
  const { columns, scale, top } = mainPrize ? gridAboveMainPrize(cards.length) : gridFor(cards.length);
  placeInGrid(cards, columns, stepX, stepY);
  list.scale = scale;
  list.y = top - scale * (size / 2 + (cards[0]?.y ?? 0));
  if (!mainPrize) return;
  mainPrize.y = (MAIN_PRIZE.y - list.y) / scale;
  mainPrize.scale = MAIN_PRIZE.scale / scale;
}
