import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { cellPlace, Ground } from '../ui/field/ground.ts';
import { Seat } from '../ui/field/seat.ts';
import { ShotLayer } from '../ui/field/shotLayer.ts';
import { PlaceLights } from '../ui/placeLight.ts';
import { tremble } from '../ui/tremble.ts';
import { CELL } from './core/constants.ts';
import type { Field, MapCell } from './core/model.ts';
import { Gate } from './gate.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Least size of stars and levels on the screen. */
const SIGNS = 0.8;

/** How much road lies within reach of a place, in cells. */
function roadAround({ list }: Field, { x, y }: MapCell, reach: number): number {
  let road = 0;
  for (const cell of list) if (cell.isRoad && Math.hypot(cell.x - x, cell.y - y) <= reach) road++;
  return road;
}

/** The field with its pieces and the marks around them. All of it is drawn at full size and scaled as a whole. */
export class FieldView extends Node {
  readonly ground: Ground;
  /** They circle below the pieces, whose signs stay readable. */
  readonly orbs: ShotLayer;
  /** Above the pieces: nothing hides its fall. */
  readonly gate: Gate;
  readonly #range: Sprite;
  readonly #put: Sprite;
  /** Where a held piece could stand. */
  readonly #places: PlaceLights;
  readonly #pieces: Node;
  #seats: Seat<MapCell>[] = [];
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

  /** Brings the picture up to the field; a new map, new roads and other skins are drawn whole. */
  draw(field: Field): void {
    if (field !== this.#field) this.#open(field);
    if (field.roads !== this.#roads || this.ground.outworn) this.#redraw(field);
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
    // They stay readable on small fields.
    const signs = Math.max(1, SIGNS / scale);
    for (const [at, cell] of list.entries()) {
      if (at === this.#seats.length) this.#seats.push(new Seat(this.#pieces));
      this.#seats[at].sitAt(cell, cellPlace(field, cell), signs);
    }
    this.gate.rebuild();
    this.#redraw(field);
  }

  /** A larger field opens with a swing. */
  grow(field: Field): void {
    this.draw(field);
    this.scale = 0.8 * field.scale;
    tween<Node>(this).to(0.45, { scale: field.scale }, 'backOut').start();
  }

  /** Something heavy has come down. */
  tremble(): void {
    tremble(this);
    this.scale = this.#field!.scale;
  }

  /** Floor, roads and stones, in the skins that the player wears. */
  #redraw(field: Field): void {
    this.#roads = field.roads;
    this.ground.draw(field);
    const { x, y } = cellPlace(field, field.layout.end);
    this.gate.place(x, y);
  }

  seatOf(field: Field, { x, y }: MapCell): Seat<MapCell> {
    if (field !== this.#field) this.#open(field);
    return this.#seats[y * field.layout.col + x];
  }

  /** Lights the cells that would take a held piece, and of the free ones those most that have most road in reach. */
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

  /** A circle around a point of this node; its radius in cells. */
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
