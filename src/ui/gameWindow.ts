import { TAP_REACH } from '../engine/button.ts';
import { after } from '../engine/clock.ts';
import { Node } from '../engine/node.ts';
import { dropTouches, fingersRest, type Touch } from '../engine/touch.ts';

/** Seconds that a player who was busy with the page needs to see that something has come. */
const SURPRISE = 0.8;

/**
 * Something that lies over the page until it closes itself: a popup, a whole room. While it moves or waits for an
 * answer, it takes no taps. Entrance and exit are at once, unless a kind has its own.
 */
export class GameWindow extends Node {
  /** The day has changed while it is open. */
  newDay: (() => void) | undefined;
  /** It has come in full, and does not leave yet: nothing beneath shows through. */
  stands = false;
  /** It has come in full, or begins to leave. */
  moved: () => void = () => {};
  /** A tap brings at once what is still on its way into the window. */
  hurry: (() => void) | undefined;
  readonly #shield = new Node('shield');
  readonly #ends: (() => void)[] = [];
  #busy = false;
  /** Closing was asked for while it could not. */
  #wish: { then?: () => void } | undefined;

  constructor(name = '') {
    super(name);
    this.active = false;
    this.add(this.#shield);
    this.#shield.order = 9;
    this.#shield.touch = { start: () => this.hurry?.() };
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
    // A second finger may rest on a button already.
    if (busy) dropTouches(this);
    else if (this.#wish) this.close(this.#wish.then);
  }

  /** Runs once it has closed, whichever way. */
  onClosed(action: () => void): void {
    this.#ends.push(action);
  }

  /** What nobody has called may come under a finger that merges. */
  open(called = true): void {
    if (this.active) return;
    this.active = true;
    this.busy = true;
    let left = called ? 1 : 2;
    const done = () => {
      if (--left === 0) this.busy = false;
    };
    this.enter(() => {
      this.#stand(true);
      done();
    });
    if (!called) this.#surprise(done);
  }

  #stand(stands: boolean): void {
    this.stands = stands;
    this.moved();
  }

  /** Waits until the player has seen it and lifted every finger; one that goes on with its way taps nothing. */
  #surprise(seen: () => void): void {
    // What claims touches itself is pushed, not tapped.
    const claim = ({ x, y, startX, startY }: Touch, { touch }: Node) =>
      !touch?.claim && Math.max(Math.abs(x - startX), Math.abs(y - startY)) > TAP_REACH;
    this.touch = { ...this.touch, claim };
    const look = () => {
      if (fingersRest()) after(0, look);
      else seen();
    };
    after(SURPRISE, look);
  }

  /** What the player chose follows when it has gone. */
  close(then?: () => void): void {
    if (!this.active) return;
    if (this.busy) {
      this.#wish ??= { then };
      return;
    }
    this.busy = true;
    this.#stand(false);
    this.leave(() => this.#end(then));
  }

  #end(then?: () => void): void {
    this.#wish = undefined;
    this.busy = false;
    this.active = false;
    for (const action of this.#ends) action();
    then?.();
  }

  /** Goes out of sight, but keeps the page from touches until a last thing is done. */
  vanish(last: (done: () => void) => void): void {
    this.busy = true;
    this.#stand(false);
    let left = 2;
    const done = () => {
      if (--left === 0) this.#end();
    };
    this.leave(() => {
      for (const child of this.children) if (child !== this.#shield) child.active = false;
      done();
    });
    last(done);
  }
}
