/*
 * Walks the field column by column and lays a sprite on each cell of type -1 that passes the
 * caller's test. Sprites stay in a list between calls and are reused, so a later show adds only
 * those it lacks.
 */
import type { MapCell } from '../../battle/core/model.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { boxsMap } from '../../singletons.ts';

/** Lights the empty cells of the field that would take the held piece. */
export class FreePlaces extends Node {
  readonly #lights: Sprite[] = [];

  constructor() {
    super('freePlaces');
    this.active = false;
  }

  show(isFree: (cell: MapCell) => boolean): void {
    const cellAt = (x: number, y: number) => boxsMap.getBoxByPos(boxsMap.getPosByColRow(x, y), true);
    let shown = 0;
    for (let x = 0; cellAt(x, 0); x++) {
      for (let y = 0, cell = cellAt(x, y); cell; cell = cellAt(x, ++y)) {
        if (cell.type === -1 && isFree(cell)) this.#light(shown++, x, y);
      }
    }
    // After five lights, a call that needs three switches off indices 3 and 4.
    for (const [index, light] of this.#lights.entries()) light.active = index < shown;
    this.active = true;
  }

  #light(index: number, column: number, row: number): void {
    this.#lights[index] ??= this.add(new Sprite('put'));
    const light = this.#lights[index];
    const { x, y } = this.fromWorld(boxsMap.getPosByColRow(column, row));
    const next = this.fromWorld(boxsMap.getPosByColRow(column + 1, row));
    light.place(x, y);
    // The distance to the next column, in this node's own units, makes the light 0.92 of a column
    // step wide.
    light.scale = (0.92 * (next.x - x)) / boxsMap.WIDTH;
  }

  hide(): void {
    this.active = false;
  }
}
