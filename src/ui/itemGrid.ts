import { placeInGrid } from '../engine/grid.ts';
import { Node } from '../engine/node.ts';
import { type CellContent, ItemCell } from './itemCell.ts';

/** Item cells in rows. If the last row isn't full, it is centred. */
export class ItemGrid extends Node {
  constructor(items: readonly CellContent[], columns = 5, step = 116, size = 100) {
    super();
    this.width = Math.min(columns, items.length) * step;
    this.height = Math.ceil(items.length / columns) * (step + 10);
    for (const item of items) this.add(new ItemCell(size, item));
    placeInGrid(this.children, columns, step, step + 10);
  }
}
