import type { Node, Point } from '../../engine/node.ts';
import type { Touch, TouchHandler } from '../../engine/touch.ts';
import { stopTweens, tween } from '../../engine/tween.ts';

/** Distance from which a touch counts as a drag instead of a tap. */
const TAP = 12;
/** Size of the drop area, centred on the slot. */
const MOUTH = { width: 400, height: 360 };
/** Scale of the slot while a dragged piece is above it. */
const SWOLLEN = 1.1;

/** The parts of the forge that the slot uses. */
export interface SlotEnds {
  readonly busy: boolean;
  takeOut(from: Point): void;
}

/** The slot for the cannon or tower that the forge works on. A tap removes the piece, and so does dragging it away. */
export class ForgeSlot implements TouchHandler {
  held = false;
  readonly #figure: Node;
  readonly #hint: Node;
  readonly #ends: SlotEnds;
  readonly #home: { x: number; y: number; scale: number };
  #carried = false;
  #inviting = false;

  constructor(figure: Node, hint: Node, ends: SlotEnds) {
    const { x, y, scale } = figure;
    this.#figure = figure;
    this.#hint = hint;
    this.#ends = ends;
    this.#home = { x, y, scale };
    figure.touch = this;
    this.fill(false);
  }

  isOver(at: Point): boolean {
    const { x, y } = this.#figure.parent!.fromWorld(at);
    return Math.abs(x - this.#home.x) <= MOUTH.width / 2 && Math.abs(y - this.#home.y) <= MOUTH.height / 2;
  }

  /** Enlarges the slot while the player holds a piece above it. */
  invite(on: boolean): void {
    if (on === this.#inviting) return;
    this.#inviting = on;
    const swell = on ? SWOLLEN : 1;
    tween(this.#hint).to(0.1, { scale: swell }, 'quadOut').start();
    if (this.#figure.active)
      tween(this.#figure)
        .to(0.1, { scale: swell * this.#home.scale }, 'quadOut')
        .start();
  }

  /** Stops all animations and puts the piece back in its place. */
  rest(): void {
    stopTweens(this.#figure);
    Object.assign(this.#figure, this.#home);
  }

  fill(full: boolean): void {
    this.rest();
    this.#figure.active = full;
    this.#hint.active = !full;
    const { scale } = this.#home;
    tween(full ? this.#figure : this.#hint)
      .set({ scale: 0.6 })
      .to(0.2, { scale: full ? 1.15 * scale : 1.1 }, 'quadOut')
      .to(0.1, { scale: full ? scale : 1 })
      .start();
  }

  /** Lets a new piece fall into the slot from above. */
  drop(): void {
    this.rest();
    const { y } = this.#home;
    this.#figure.y = y + 120;
    tween(this.#figure).to(0.35, { y }, 'backOut').start();
  }

  start(): boolean {
    if (this.#ends.busy) return false;
    this.rest();
    this.held = true;
    this.#carried = false;
    return true;
  }

  move({ x, y, startX, startY }: Touch): void {
    this.#carried ||= Math.hypot(x - startX, y - startY) >= TAP;
    if (!this.#carried) return;
    const at = this.#figure.parent!.fromWorld({ x, y });
    this.#figure.place(at.x, at.y);
  }

  end(touch: Touch): void {
    if (this.#carried && this.isOver(touch)) {
      this.cancel();
      return;
    }
    this.held = false;
    this.#ends.takeOut(this.#figure.toWorld());
  }

  cancel(): void {
    this.held = false;
    const { x, y } = this.#home;
    tween(this.#figure).to(0.15, { x, y }, 'quadOut').start();
  }
}
