import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { CELL } from './core/constants.ts';
import type { Field, MapCell } from './core/model.ts';
import { cellPlace, Ground } from './ground.ts';
import { Seat } from './seat.ts';
import { ShotLayer } from './shotLayer.ts';

const GREEN = 0x00ff00;
const RED = 0xff0000;
/** Ticks of a beat of the pieces that glow. */
const BEAT = 50;

/** The field with its pieces and the marks around them. All of it is drawn at full size and scaled as a whole. */
export class FieldView extends Node {
  readonly ground: Ground;
  /** They circle below the pieces, whose signs stay readable. */
  readonly orbs: ShotLayer;
  readonly #range: Sprite;
  readonly #put: Sprite;
  readonly #pieces: Node;
  #seats: Seat[] = [];
  #field: Field | undefined;
  #roads: Field['roads'];
  #marked = false;
  #beat = 0;

  constructor(plateNode: Node) {
    super('field');
    this.ground = this.add(new Ground(plateNode));
    this.orbs = this.add(new ShotLayer('orb'));
    this.#put = this.add(new Sprite('put', 'put'));
    this.#range = this.add(new Sprite('range', 'range'));
    this.#pieces = this.add(new Node('pieces'));
    this.#put.active = false;
    this.#range.active = false;
  }

  /** Brings the picture up to the field; a new map or new roads are drawn whole. */
  draw(field: Field): void {
    if (field !== this.#field) this.#open(field);
    if (field.roads !== this.#roads) this.redraw();
    this.ground.turnPortals();
    for (const seat of this.#seats) seat.draw();
    if (!this.#marked) return;
    this.#beat++;
    const share = 0.2 + 0.3 * Math.sin((this.#beat / BEAT) * Math.PI) ** 2;
    for (const { view } of this.#seats) if (view?.mark === 'lit') view.shine(share);
  }

  #open(field: Field): void {
    this.#field = field;
    const { list, layout, scale } = field;
    this.scale = scale;
    this.orbs.scale = 1 / scale;
    this.width = layout.col * CELL;
    this.height = layout.row * CELL;
    while (this.#seats.length > list.length) this.#seats.pop()!.close();
    for (const [at, cell] of list.entries()) {
      if (at === this.#seats.length) this.#seats.push(new Seat(this.#pieces));
      this.#seats[at].sitAt(cell, cellPlace(field, cell));
    }
    this.redraw();
  }

  /** A larger field opens with a swing. */
  grow(field: Field): void {
    this.draw(field);
    this.scale = 0.8 * field.scale;
    tween<Node>(this).to(0.45, { scale: field.scale }, 'backOut').start();
  }

  /** Something heavy has come down. */
  tremble(): void {
    stopTweens(this);
    this.scale = this.#field!.scale;
    tween<Node>(this)
      .to(0.04, { x: 5, y: -7 })
      .to(0.05, { x: -5, y: 5 })
      .to(0.05, { x: 3, y: -3 })
      .to(0.05, { x: -2, y: 1 })
      .to(0.05, { x: 0, y: 0 })
      .start();
  }

  /** Floor, roads and stones, in the skins that the player wears. */
  redraw(): void {
    if (!this.#field) return;
    this.#roads = this.#field.roads;
    this.ground.draw(this.#field);
  }

  seatOf(field: Field, { x, y }: MapCell): Seat {
    if (field !== this.#field) this.#open(field);
    return this.#seats[y * field.layout.col + x];
  }

  markPieces(takes: (cell: MapCell) => boolean): void {
    this.#marked = true;
    for (const { cell, view } of this.#seats) if (view && !cell.moving) view.mark = takes(cell) ? 'lit' : 'dark';
  }

  clearMarks(): void {
    if (!this.#marked) return;
    this.#marked = false;
    for (const { view } of this.#seats) if (view) view.mark = 'normal';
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
