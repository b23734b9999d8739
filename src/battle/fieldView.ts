import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { CellPieceView } from '../ui/field/cellPieceView.ts';
import { cellPlace, Ground } from '../ui/field/ground.ts';
import { ShotLayer } from '../ui/field/shotLayer.ts';
import { PlaceLights } from '../ui/placeLight.ts';
import { tremble } from '../ui/tremble.ts';
import { CELL } from './core/constants.ts';
import type { Field, MapCell } from './core/model.ts';
import { Gate } from './gate.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Smallest scale of stars and levels on the screen. */
const SIGNS = 0.8;

/** Returns the number of road cells within reach of a cell. */
function roadAround({ list }: Field, { x, y }: MapCell, reach: number): number {
  let road = 0;
  for (const cell of list) if (cell.isRoad && Math.hypot(cell.x - x, cell.y - y) <= reach) road++;
  return road;
}

/** Draws the field with its pieces and highlights. Everything is placed at full size, then the whole node is scaled. */
export class FieldView extends Node {
  readonly ground: Ground;
  /** Below the pieces, so that their stars and levels stay readable. */
  readonly orbs: ShotLayer;
  /** Above the pieces, so that they don't hide its collapse. */
  readonly gate: Gate;
  readonly #range: Sprite;
  readonly #put: Sprite;
  /** Highlights on the free cells where a dragged piece can be placed. */
  readonly #places: PlaceLights;
  readonly #pieces: Node;
  #seats: CellPieceView<MapCell>[] = [];
  #field: Field | undefined;
  #roads: Field['roads'];

  constructor(plateNode: Node) {
    super('field');
    this.ground = this.add(new Ground(plateNode));
    this.orbs = this.add(new ShotLayer('orb'));
    this.#places = this.add(new PlaceLights('places'));
    this.#put = this.add(new Sprite('put', 'put'));
    this.#range = this.add(new Sprite('range', 'range'));
    this.#pieces = this.add(new Node('pieces'));
    this.gate = this.add(new Gate());
    this.#put.active = false;
    this.#range.active = false;
  }

  /** Updates the picture. The ground is only redrawn for a new map, new roads or other skins. */
  draw(field: Field): void {
    if (field !== this.#field) this.#open(field);
    if (field.roads !== this.#roads || this.ground.skinsChanged) this.#redraw(field);
    this.ground.turnPortals();
    for (const seat of this.#seats) seat.draw();
  }

  #open(field: Field): void {
    this.#field = field;
    const { list, layout, scale } = field;
    this.scale = scale;
    this.orbs.scale = 1 / scale;
    this.width = layout.col * CELL;
    this.height = layout.row * CELL;
    while (this.#seats.length > list.length) this.#seats.pop()!.close();
    // Enlarge stars and levels on small fields, so that they stay readable.
    const signs = Math.max(1, SIGNS / scale);
    for (const [at, cell] of list.entries()) {
      if (at === this.#seats.length) this.#seats.push(new CellPieceView(this.#pieces));
      this.#seats[at].sitAt(cell, cellPlace(field, cell), signs);
    }
    this.gate.rebuild();
    this.#redraw(field);
  }

  /** Shows a larger field with an animation. */
  grow(field: Field): void {
    this.draw(field);
    this.scale = 0.8 * field.scale;
    tween<Node>(this).to(0.45, { scale: field.scale }, 'backOut').start();
  }

  /** Shakes the field, for example when a boss appears. */
  tremble(): void {
    tremble(this);
    this.scale = this.#field!.scale;
  }

  /** Draws floor, roads and stones with the player's current skins. */
  #redraw(field: Field): void {
    this.#roads = field.roads;
    this.ground.draw(field);
    const { x, y } = cellPlace(field, field.layout.end);
    this.gate.place(x, y);
  }

  seatOf(field: Field, { x, y }: MapCell): CellPieceView<MapCell> {
    if (field !== this.#field) this.#open(field);
    return this.#seats[y * field.layout.col + x];
  }

  /** Highlights the cells that can take a dragged piece. A free cell is brighter the more road is in range of it. */
  mark(takes: (cell: MapCell) => boolean, reach: number): void {
    const field = this.#field!;
    const free: [cell: MapCell, road: number][] = [];
    for (const seat of this.#seats) {
      const { cell } = seat;
      if (cell.moving) continue;
      if (cell.type !== -1) seat.mark = takes(cell) ? 'lit' : 'dark';
      else if (takes(cell)) free.push([cell, roadAround(field, cell, reach)]);
    }
    this.#places.clear();
    const most = Math.max(...free.map(([, road]) => road));
    for (const [cell, road] of free) this.#places.shine(cellPlace(field, cell), most > 0 ? road / most : 0.5);
  }

  clearMarks(): void {
    this.#places.clear();
    for (const seat of this.#seats) seat.mark = 'normal';
  }

  showPut(cell: MapCell, free: boolean): void {
    const { x, y } = cellPlace(this.#field!, cell);
    this.#put.place(x, y);
    this.#put.tint = free ? GREEN : RED;
    this.#put.active = true;
  }

  hidePut(): void {
    this.#put.active = false;
  }

  /** Shows a range as a circle. The point and the radius are in units of this node. */
  showRange({ x, y }: Point, radius: number): void {
    this.#range.place(x, y);
    this.#range.width = 2 * radius;
    this.#range.height = 2 * radius;
    this.#range.active = true;
  }

  hideRange(): void {
    this.#range.active = false;
  }
}
