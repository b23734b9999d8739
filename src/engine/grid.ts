import type { Node } from './node.ts';

/** Arranges nodes in a grid around (0, 0). An incomplete last row is centred, too. */
export function placeInGrid(nodes: readonly Node[], columns: number, stepX: number, stepY = stepX): void {
  const rows = Math.ceil(nodes.length / columns);
  nodes.forEach((node, index) => {
    const row = Math.floor(index / columns);
    const inRow = Math.min(columns, nodes.length - row * columns);
    node.place(((index % columns) - (inRow - 1) / 2) * stepX, ((rows - 1) / 2 - row) * stepY);
  });
}
