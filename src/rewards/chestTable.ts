import { placeInGrid } from '../engine/grid.ts';
import type { Node } from '../engine/node.ts';

/** Grid sizes for the results: the fewer different items, the larger the cards. They never cover the open chest. */
const TABLES = [
  { most: 3, columns: 3, scale: 1.3 },
  { most: 8, columns: 4, scale: 1 },
  { most: 18, columns: 6, scale: 0.7 },
  { most: Number.POSITIVE_INFINITY, columns: 7, scale: 0.6 },
];
const usual = (count: number) => ({ ...TABLES.find(({ most }) => count <= most)!, top: 355 });

/** Place of the best card of a large cannon chest. It rises from the chest, apart from the other cards. */
const BEST = { y: -52, scale: 1.34 };
/** Returns the grid for the other cards: one or two rows above the best card. */
function besideBest(count: number) {
  const columns = count > 4 ? Math.ceil(count / 2) : count;
  return { columns, scale: columns > 5 ? 0.7 : 0.8, top: 385 };
}

interface CardSize {
  size: number;
  stepX: number;
  stepY: number;
}

/** Places the result cards. With `best`, the last card is the main prize, which is placed apart from the others. */
export function layOut(table: Node, { size, stepX, stepY }: CardSize, best: boolean): void {
  const cards = [...table.children];
  const promised = best ? cards.pop() : undefined;
  const { columns, scale, top } = promised ? besideBest(cards.length) : usual(cards.length);
  placeInGrid(cards, columns, stepX, stepY);
  table.scale = scale;
  table.y = top - scale * (size / 2 + (cards[0]?.y ?? 0));
  if (!promised) return;
  promised.y = (BEST.y - table.y) / scale;
  promised.scale = BEST.scale / scale;
}
