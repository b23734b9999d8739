import type { GridRecord } from '../../core/records.ts';
import { GRID_AREA, PAGE_CELLS, PAGES } from '../../data/mergeGrid.ts';
import { after, type Cancel } from '../../engine/clock.ts';
import { Node, type Point } from '../../engine/node.ts';
import { Pool } from '../../engine/pool.ts';
import { Sprite } from '../../engine/sprite.ts';
import { DESIGN } from '../../engine/stage.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { onTap } from '../../ui/tap.ts';
import type { Piece } from '../rules/board.ts';
import { arrowsOf, cellsOnPage, pageOf, pageWithin } from '../rules/pages.ts';
import { GridCell } from './gridCell.ts';
import { GridPage } from './gridPage.ts';

const TURN = 0.3;
/**
 * Delay before gaps between the pieces are closed, in seconds. Until then merged pieces stay where they are, so that
 * the player can go on merging.
 */
const GAP_DELAY = 0.6;
/** Size of the panel, and height of the tabs above it. */
const PANEL = { width: 720, height: 256 };
const TABS_HEIGHT = 50;

/** Shows the pieces of the current tab on the pages of a panel. */
export class GridView extends Node {
  /** In reading order. */
  cells: GridCell[] = [];
  page = 0;
  /** True while a page slides in. */
  turning = false;
  readonly #pages: readonly GridPage[];
  readonly #arrows: readonly Sprite[];
  readonly #pool = new Pool(() => new GridCell(), 6);
  /** Number of used slots, including the gaps between the pieces. */
  #slots = 0;
  #dragging = false;
  #cancelClosing: Cancel | undefined;

  constructor() {
    super('grid');
    const panel = this.add(new Sprite('ui/panel-dark'));
    panel.width = PANEL.width;
    panel.height = PANEL.height;
    this.#pages = Array.from({ length: PAGES }, (_, index) => this.add(new GridPage(`page${index}`)));
    this.#arrows = [-1, 1].map((direction) => {
      const arrow = this.add(new Sprite(direction < 0 ? 'ui/arrow-left' : 'ui/arrow-right'));
      arrow.scale = 0.7;
      arrow.x = direction * (GRID_AREA.width / 2 - 8);
      onTap(arrow, () => this.turn(this.page + direction));
      return arrow;
    });
    this.#open(0);
  }

  /** Shows the pieces of another tab, starting with its first page. */
  openTab(pieces: readonly Piece[]): void {
    for (const cell of this.cells) this.#release(cell);
    this.cells = [];
    this.#open(0);
    this.show(pieces);
    for (const cell of this.cells) cell.pop(0.9);
  }

  /** Shows these pieces in this order. While the player drags one, the others keep their places. */
  show(pieces: readonly Piece[]): void {
    this.#fill(pieces);
    if (this.#dragging) this.#arrange();
    else this.#closeGaps();
  }

  /** Updates the pieces after a change. The old ones stay where they are, new ones take the first free place. */
  update(pieces: readonly Piece[]): void {
    this.#fill(pieces);
    this.#arrange();
    this.#closeGapsLater();
  }

  #fill(pieces: readonly Piece[]): void {
    const before = new Map<GridRecord, GridCell>(this.cells.map((cell) => [cell.piece.record, cell]));
    this.cells = pieces.map((piece) => {
      const cell = before.get(piece.record) ?? this.#pool.get(this);
      if (!before.delete(piece.record)) {
        cell.slot = -1;
        cell.pop();
      }
      cell.show(piece);
      return cell;
    });
    for (const cell of before.values()) cell.vanish(() => this.#release(cell));
  }

  /** Turns to the page of a piece and returns its cell. Returns undefined while the page is turning. */
  reveal(record: GridRecord): GridCell | undefined {
    const cell = this.cellOf(record);
    if (cell) this.turn(pageOf(cell.slot));
    return this.turning ? undefined : cell;
  }

  swap(first: GridCell, second: GridCell): void {
    [first.slot, second.slot] = [second.slot, first.slot];
    this.#arrange();
  }

  cellOf(record: GridRecord): GridCell | undefined {
    return this.cells.find((cell) => cell.piece.record === record);
  }

  #release(cell: GridCell): void {
    cell.reset();
    cell.mark('normal');
    this.#pool.put(cell);
  }

  /** Whether the player drags a piece. Cells don't move to close gaps in the meantime. */
  set dragging(dragging: boolean) {
    this.#dragging = dragging;
    this.#closeGapsLater();
  }

  #closeGapsLater(): void {
    this.#cancelClosing?.();
    if (!this.#dragging) this.#cancelClosing = after(GAP_DELAY, () => this.#closeGaps());
  }

  #closeGaps(): void {
    for (const [index, cell] of this.cells.entries()) cell.slot = index;
    this.#arrange();
  }

  #freeSlot(): number {
    let slot = 0;
    while (this.cells.some((cell) => cell.slot === slot)) slot++;
    return slot;
  }

  /** Highlights the place that a piece from the field would take. */
  set highlightsFreeSlot(shown: boolean) {
    const slot = shown ? this.#freeSlot() : -1;
    for (const [index, page] of this.#pages.entries())
      page.highlight(pageOf(slot) === index ? slot - index * PAGE_CELLS : -1);
  }

  /** Sorts the cells and moves them to their places. */
  #arrange(): void {
    const { cells } = this;
    for (const cell of cells) if (cell.slot < 0) cell.slot = this.#freeSlot();
    cells.sort((a, b) => a.slot - b.slot);
    const slots = (cells.at(-1)?.slot ?? -1) + 1;
    this.#slots = slots;
    for (const [index, page] of this.#pages.entries()) page.layOut(cellsOnPage(index, slots), slots > PAGE_CELLS);
    for (const cell of cells) {
      const page = pageOf(cell.slot);
      this.#pages[page].placeCell(cell, cell.slot - page * PAGE_CELLS);
    }
    this.turn(this.page);
    this.#showArrows();
  }

  #showArrows(): void {
    const { back, forward } = arrowsOf(this.page, this.#slots);
    this.#arrows[0].active = back;
    this.#arrows[1].active = forward;
  }

  #open(page: number): void {
    this.page = page;
    this.turning = false;
    for (const [index, gridPage] of this.#pages.entries()) {
      stopTweens(gridPage);
      gridPage.active = index === page;
      gridPage.x = 0;
      gridPage.opacity = 255;
    }
  }

  /** Slides to a page. If it has no cells, the last page with cells is shown instead. */
  turn(to: number): void {
    const page = pageWithin(to, this.#slots);
    if (this.turning || page === this.page) return;
    const offset = Math.sign(page - this.page) * DESIGN.width;
    const from = this.#pages[this.page];
    const next = this.#pages[page];
    this.turning = true;
    this.page = page;
    next.active = true;
    next.x = offset;
    next.opacity = 0;
    tween(next).to(TURN, { x: 0, opacity: 255 }, 'quadOut').start();
    tween(from)
      .to(TURN, { x: -offset, opacity: 0 }, 'quadOut')
      .call(() => {
        from.active = false;
        this.turning = false;
        // The cells of this page may have been removed during the animation.
        this.turn(this.page);
      })
      .start();
    this.#showArrows();
  }

  /** Returns the direction of the arrow at a point, or 0. Holding a piece over an arrow turns the page. */
  arrowAt(at: Point): -1 | 0 | 1 {
    const [back, forward] = this.#arrows.map((arrow) => arrow.active && arrow.contains(arrow.fromWorld(at)));
    return back ? -1 : forward ? 1 : 0;
  }

  /** Returns whether a point of the screen belongs to the grid, which includes its tabs and everything below them. */
  isBelow(at: Point): boolean {
    return this.fromWorld(at).y <= PANEL.height / 2 + TABS_HEIGHT;
  }

  /** Returns the cell at a point of the screen. Cells in an automatic merge are ignored. */
  cellAt(at: Point): GridCell | undefined {
    const page = this.#pages[this.page];
    const here = page.fromWorld(at);
    return this.cells.find((cell) => !cell.inAutoMerge && page.isOn(cell, here));
  }
}
