import { Node, type Point } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { PlaceLights } from '../../ui/placeLight.ts';
import { cellPosition, type PageLayout, pageLayout } from '../rules/pages.ts';
import type { GridCell } from './gridCell.ts';

/** One page of the grid: empty places with the cells on them. */
export class GridPage extends Node {
  readonly #floor = this.add(new Node('floor'));
  readonly #lights = this.add(new PlaceLights());
  readonly #cells = this.add(new Node('cells'));
  #layout!: PageLayout;
  #layoutKey = '';

  layOut(count: number, paged: boolean): void {
    const key = `${count} ${paged}`;
    if (key === this.#layoutKey) return;
    this.#layoutKey = key;
    const layout = pageLayout(count, paged);
    this.#layout = layout;
    const places = this.#floor.children as Sprite[];
    while (places.length < layout.places) this.#floor.add(new Sprite('ui/cell-empty'));
    for (const [index, place] of places.entries()) {
      const { x, y } = cellPosition(layout, index);
      place.active = index < layout.places;
      place.place(x, y);
      place.width = layout.width;
      place.height = layout.height;
    }
  }

  /** Adds a cell to this page, or slides it to another place. */
  placeCell(cell: GridCell, place: number): void {
    const here = cell.parent === this.#cells;
    if (!here) this.#cells.add(cell);
    cell.moveTo(this.#layout, cellPosition(this.#layout, place), here);
  }

  /** Highlights a place of this page; -1 for none. */
  highlight(place: number): void {
    this.#lights.clear();
    if (place < 0 || place >= this.#layout.places) return;
    const { width, height } = this.#layout;
    Object.assign(this.#lights.shine(cellPosition(this.#layout, place), 1), { width, height });
  }

  /** Returns whether a point is on a cell or in the gap around it. */
  isOn(cell: GridCell, at: Point): boolean {
    const { stepX, stepY } = this.#layout;
    return cell.parent === this.#cells && Math.abs(at.x - cell.x) <= stepX / 2 && Math.abs(at.y - cell.y) <= stepY / 2;
  }
}
