import { placeInGrid } from '../engine/grid.ts';
import type { Node } from '../engine/node.ts';

/** The fewer kinds there are, the larger they lie on the table; the open chest below stays in sight. */
const TABLES = [
  { most: 3, columns: 3, scale: 1.3 },
  { most: 8, columns: 4, scale: 1 },
  { most: 18, columns: 6, scale: 0.7 },
  { most: Number.POSITIVE_INFINITY, columns: 7, scale: 0.6 },
];
const usual = (count: number) => ({ ...TABLES.find(({ most }) => count <= most)!, top: 355 });

/** The best card of a large chest of cannons rises from it, apart from all others. */
const BEST = { y: -52, scale: 1.34 };
/** The others make one row or two above it. */
function besideBest(count: number) {
  const columns = count > 4 ? Math.ceil(count / 2) : count;
  return { columns, scale: columns > 5 ? 0.7 : 0.8, top: 385 };
}

interface CardSize {
  size: number;
  stepX: number;
  stepY: number;
}

/** Lays out the cards that stand on the table; with `best`, the last one is what the chest has promised. */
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
