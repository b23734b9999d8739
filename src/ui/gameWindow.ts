import { Node } from '../engine/node.ts';

/**
 * Something that lies over the page until it closes itself: a popup, a whole room. While it moves or waits for an
 * answer, it takes no taps. Entrance and exit are at once, unless a kind has its own.
 */
export class GameWindow extends Node {
  readonly #shield = new Node('shield');
  #busy = false;
  /** Runs once it has closed, whichever way. */
  closed: (() => void) | undefined;
  /** The day has changed while it is open. */
  newDay: (() => void) | undefined;

  constructor(name = '') {
    super(name);
    this.active = false;
    this.add(this.#shield);
    this.#shield.order = 9;
    this.#shield.touch = {};
    this.#shield.touchPad = Number.POSITIVE_INFINITY;
    this.#shield.active = false;
  }

  protected enter(done: () => void): void {
    done();
  }

  protected leave(done: () => void): void {
    done();
  }

  /** At rest it takes taps. */
  get busy(): boolean {
    return this.#busy;
  }
  set busy(busy: boolean) {
    this.#busy = busy;
    this.#shield.active = busy;
  }

  open(opened?: () => void): void {
    if (this.active) return;
    this.active = true;
    this.busy = true;
    this.enter(() => {
      this.busy = false;
      opened?.();
    });
  }

  /** What the player chose follows when it has gone. */
  close(then?: () => void): void {
    if (!this.active || this.busy) return;
    this.busy = true;
    this.leave(() => {
      this.busy = false;
      this.active = false;
      this.closed?.();
      then?.();
    });
  }
}
