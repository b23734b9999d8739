import { TAP_REACH } from './button.ts';
import { eachTick } from './component.ts';
import { Mask } from './mask.ts';
import { Node } from './node.ts';
import type { Touch } from './touch.ts';

export interface ScrollOptions<Item> {
  width: number;
  height: number;
  /** Height of a row and the gap to the next. */
  rowHeight: number;
  gap?: number;
  /** Cells in a row, for grids. */
  columns?: number;
  /** Makes an empty cell; it is filled again and again with other items. */
  make(): Node;
  fill(cell: Node, item: Item, index: number): void;
}

const FRICTION = 0.94;
/** A list that moves faster in a tick is stopped by a finger, and its cells take no taps. */
const MOVING = 1;

/** A list that can be pushed up and down. It has no more cells than fit on it; they are filled anew as it moves. */
export class ScrollList<Item> extends Mask {
  readonly #options: ScrollOptions<Item>;
  readonly #content = new Node('content');
  readonly #shield = new Node('shield');
  readonly #cells: { node: Node; index: number }[] = [];
  #items: readonly Item[] = [];
  #offset = 0;
  #speed = 0;
  #held = false;

  constructor(options: ScrollOptions<Item>, name = '') {
    super(name, options.width, options.height);
    this.#options = options;
    this.add(this.#content);
    this.touch = {
      start: () => {
        this.#held = true;
        this.#speed = 0;
      },
      move: (touch) => this.#push(touch.dy),
      end: () => {
        this.#held = false;
      },
      cancel: () => {
        this.#held = false;
      },
      wheel: (way) => {
        this.#speed = 0;
        this.offset += way;
      },
      claim: (touch: Touch) => Math.abs(touch.y - touch.startY) > TAP_REACH,
    };
    this.add(this.#shield);
    this.#shield.width = options.width;
    this.#shield.height = options.height;
    this.#shield.touch = this.touch;
    this.#shield.active = false;
    eachTick(this, () => {
      this.#glide();
      this.#shield.active = !this.#held && Math.abs(this.#speed) > MOVING;
    });
  }

  get items(): readonly Item[] {
    return this.#items;
  }
  set items(items: readonly Item[]) {
    this.#items = items;
    for (const cell of this.#cells) cell.index = -1;
    this.offset = this.#offset;
  }

  get #rows(): number {
    return Math.ceil(this.#items.length / (this.#options.columns ?? 1));
  }

  get #pitch(): number {
    return this.#options.rowHeight + (this.#options.gap ?? 0);
  }

  /** How far the list can move. */
  get reach(): number {
    return Math.max(0, this.#rows * this.#pitch - (this.#options.gap ?? 0) - this.height);
  }

  /** How far the first row has moved up beyond the edge. */
  get offset(): number {
    return this.#offset;
  }
  set offset(value: number) {
    this.#offset = Math.min(Math.max(0, value), this.reach);
    this.#show();
  }

  #push(way: number): void {
    const free = this.#offset >= 0 && this.#offset <= this.reach;
    this.#offset += way * (free ? 1 : 0.35);
    this.#speed = way;
    this.#show();
  }

  #glide(): void {
    if (this.#held) {
      // A finger that rests before it leaves throws nothing.
      this.#speed *= 0.8;
      return;
    }
    const rest = Math.min(Math.max(0, this.#offset), this.reach);
    if (rest !== this.#offset) {
      this.#speed = 0;
      this.#offset += (rest - this.#offset) * 0.2;
      if (Math.abs(rest - this.#offset) < 0.5) this.#offset = rest;
    } else if (Math.abs(this.#speed) > 0.2) {
      this.#offset += this.#speed;
      this.#speed *= FRICTION;
    } else return;
    this.#show();
  }

  #show(): void {
    const { columns = 1, rowHeight, make, fill } = this.#options;
    const first = Math.max(0, Math.floor(this.#offset / this.#pitch));
    const count = Math.min(
      (Math.ceil(this.height / this.#pitch) + 1) * columns,
      Math.max(0, this.#items.length - first * columns),
    );
    while (this.#cells.length < count) {
      const node = this.#content.add(make());
      this.#cells.push({ node, index: -1 });
    }
    for (const cell of this.#cells) cell.node.active = false;
    for (let i = 0; i < count; i++) {
      const index = first * columns + i;
      const cell = this.#cells[index % this.#cells.length];
      if (cell.index !== index) {
        cell.index = index;
        fill(cell.node, this.#items[index], index);
      }
      cell.node.active = true;
      const row = Math.floor(index / columns);
      cell.node.place(
        ((index % columns) + 0.5 - columns / 2) * (this.width / columns),
        this.height / 2 - rowHeight / 2 - row * this.#pitch + this.#offset,
      );
    }
  }
}
