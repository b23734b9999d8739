import { placeInGrid } from '../engine/grid.ts';
import { Node } from '../engine/node.ts';

/** Equal nodes in a grid, in a row or in a column. `items` has them in order. */
export class NodeGrid<Item extends Node> extends Node {
  readonly items: readonly Item[];

  constructor(count: number, columns: number, step: number | readonly [x: number, y: number], make: () => Item) {
    super();
    this.items = Array.from({ length: count }, () => this.add(make()));
    const [x, y] = typeof step === 'number' ? [step, step] : step;
    placeInGrid(this.items, columns, x, y);
  }
}
