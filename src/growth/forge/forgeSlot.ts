import type { Node, Point } from '../../engine/node.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { stopTweens, tween } from '../../engine/tween.ts';

/** Distance from which a touch counts as a drag instead of a tap. */
const DRAG_DISTANCE = 12;
/** Size of the drop area, centred on the slot. */
const DROP_AREA = { width: 400, height: 360 };
/** Scale of the slot while a dragged piece is above it. */
const HIGHLIGHT_SCALE = 1.1;

/** The parts of the forge that the slot uses. */
export interface SlotOwner {
  readonly busy: boolean;
  takeOut(from: Point): void;
}

/** The slot for the cannon or tower that the forge works on. A tap removes the piece, and so does dragging it away. */
export class ForgeSlot implements TouchHandler {
  held = false;
  readonly #piece: Node;
  readonly #hint: Node;
  readonly #owner: SlotOwner;
  readonly #home: { x: number; y: number; scale: number };
  #dragged = false;
  #highlighted = false;

  constructor(figure: Node, hint: Node, ends: SlotOwner) {
    const { x, y, scale } = figure;
    this.#piece = figure;
    this.#hint = hint;
    this.#owner = ends;
    this.#home = { x, y, scale };
    figure.touch = this;
    this.showPiece(false);
  }

  isOver(at: Point): boolean {
    const { x, y } = this.#piece.parent!.fromWorld(at);
    return Math.abs(x - this.#home.x) <= DROP_AREA.width / 2 && Math.abs(y - this.#home.y) <= DROP_AREA.height / 2;
  }

  /** Enlarges the slot while the player holds a piece above it. */
  highlight(on: boolean): void {
    if (on === this.#highlighted) return;
    this.#highlighted = on;
    const swell = on ? HIGHLIGHT_SCALE : 1;
    tween(this.#hint).to(0.1, { scale: swell }, 'quadOut').start();
    if (this.#piece.active)
      tween(this.#piece)
        .to(0.1, { scale: swell * this.#home.scale }, 'quadOut')
        .start();
  }

  /** Stops all animations and puts the piece back in its place. */
  reset(): void {
    stopTweens(this.#piece);
    Object.assign(this.#piece, this.#home);
  }

  showPiece(full: boolean): void {
    this.reset();
    this.#piece.active = full;
    this.#hint.active = !full;
    const { scale } = this.#home;
    tween(full ? this.#piece : this.#hint)
      .set({ scale: 0.6 })
      .to(0.2, { scale: full ? 1.15 * scale : 1.1 }, 'quadOut')
      .to(0.1, { scale: full ? scale : 1 })
      .start();
  }

  /** Lets a new piece fall into the slot from above. */
  dropIn(): void {
    this.reset();
    const { y } = this.#home;
    this.#piece.y = y + 120;
    tween(this.#piece).to(0.35, { y }, 'backOut').start();
  }

  start(): boolean {
    if (this.#owner.busy) return false;
    this.reset();
    this.held = true;
    this.#dragged = false;
    return true;
  }

  move({ x, y, startX, startY }: Touch): void {
    this.#dragged ||= Math.hypot(x - startX, y - startY) >= DRAG_DISTANCE;
    if (!this.#dragged) return;
    const at = this.#piece.parent!.fromWorld({ x, y });
    this.#piece.place(at.x, at.y);
  }

  end(touch: Touch): void {
    if (this.#dragged && this.isOver(touch)) {
      this.cancel();
      return;
    }
    this.held = false;
    this.#owner.takeOut(this.#piece.toWorld());
  }

  cancel(): void {
    this.held = false;
    const { x, y } = this.#home;
    tween(this.#piece).to(0.15, { x, y }, 'quadOut').start();
  }
}
