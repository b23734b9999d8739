import type { Node, Point } from '../../engine/node.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import type { Forge } from './forge.ts';

/** Distance from which a touch counts as a drag instead of a tap. */
const DRAG_DISTANCE = 12;
/** Size of the drop area, centred on the slot. */
const DROP_AREA = { width: 400, height: 360 };
/** Scale of the slot while a dragged piece is above it. */
const HIGHLIGHT_SCALE = 1.1;

/** The slot for the cannon or tower that the forge works on. A tap removes the piece, and so does dragging it away. */
export class ForgeSlot implements TouchHandler {
  /** Whether a finger holds the piece. */
  held = false;
  readonly #piece: Node;
  readonly #hint: Node;
  readonly #forge: Forge;
  /** Normal position and scale of the piece. */
  readonly #home: { x: number; y: number; scale: number };
  #dragged = false;
  #highlighted = false;

  /** `piece` shows the cannon or tower in the slot, `hint` replaces it while the slot is empty. */
  constructor(piece: Node, hint: Node, forge: Forge) {
    const { x, y, scale } = piece;
    this.#piece = piece;
    this.#hint = hint;
    this.#forge = forge;
    this.#home = { x, y, scale };
    piece.touch = this;
    this.showPiece(false);
  }

  isOver(point: Point): boolean {
    const { x, y } = this.#piece.parent!.fromWorld(point);
    return Math.abs(x - this.#home.x) <= DROP_AREA.width / 2 && Math.abs(y - this.#home.y) <= DROP_AREA.height / 2;
  }

  /** Enlarges the slot while the player holds a piece above it. */
  highlight(on: boolean): void {
    if (on === this.#highlighted) return;
    this.#highlighted = on;
    const scale = on ? HIGHLIGHT_SCALE : 1;
    tween(this.#hint).to(0.1, { scale }, 'quadOut').start();
    if (this.#piece.active)
      tween(this.#piece)
        .to(0.1, { scale: scale * this.#home.scale }, 'quadOut')
        .start();
  }

  /** Stops all animations and puts the piece back in its place. */
  reset(): void {
    stopTweens(this.#piece);
    Object.assign(this.#piece, this.#home);
  }

  /** Shows the piece or, with false, the hint. */
  showPiece(shown: boolean): void {
    this.reset();
    this.#piece.active = shown;
    this.#hint.active = !shown;
    const { scale } = this.#home;
    tween(shown ? this.#piece : this.#hint)
      .set({ scale: 0.6 })
      .to(0.2, { scale: shown ? 1.15 * scale : 1.1 }, 'quadOut')
      .to(0.1, { scale: shown ? scale : 1 })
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
    if (this.#forge.busy) return false;
    this.reset();
    this.held = true;
    this.#dragged = false;
    return true;
  }

  move({ x, y, startX, startY }: Touch): void {
    this.#dragged ||= Math.hypot(x - startX, y - startY) >= DRAG_DISTANCE;
    if (!this.#dragged) return;
    const position = this.#piece.parent!.fromWorld({ x, y });
    this.#piece.place(position.x, position.y);
  }

  end(touch: Touch): void {
    if (this.#dragged && this.isOver(touch)) {
      this.cancel();
      return;
    }
    this.held = false;
    this.#forge.takeOut(this.#piece.toWorld());
  }

  cancel(): void {
    this.held = false;
    const { x, y } = this.#home;
    tween(this.#piece).to(0.15, { x, y }, 'quadOut').start();
  }
}
