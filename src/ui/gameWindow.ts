import { TAP_TOLERANCE } from '../engine/button.ts';
import { after } from '../engine/clock.ts';
import { Node } from '../engine/node.ts';
import { cancelTouches, isScreenTouched, type Touch } from '../engine/touch.ts';

/** Seconds for which a window that opened by itself ignores taps, so that the player notices it first. */
const UNNOTICED_SECONDS = 0.8;

/**
 * A window over the page: a popup or a full-screen window. It ignores taps while it is animated or waits for a
 * response. Subclasses override `enter` and `leave` to animate it.
 */
export class GameWindow extends Node {
  /** Called when a new day begins while the window is open. */
  newDay: (() => void) | undefined;
  /** True while the window is fully open: after its opening animation and before its closing animation. */
  fullyOpen = false;
  /** Called when `fullyOpen` changes. */
  openChanged: () => void = () => {};
  /** Skips the animation of things that are still flying into the window. Called when the player taps. */
  skipAnimation: (() => void) | undefined;
  readonly #shield = new Node('shield');
  readonly #closeCallbacks: (() => void)[] = [];
  #busy = false;
  /** Set if `close` was called while the window was busy. It closes afterwards. */
  #pendingClose: { then?: () => void } | undefined;

  constructor(name = '') {
    super(name);
    this.active = false;
    this.add(this.#shield);
    this.#shield.order = 9;
    this.#shield.touch = { start: () => this.skipAnimation?.() };
    this.#shield.touchPad = Number.POSITIVE_INFINITY;
    this.#shield.active = false;
  }

  protected enter(done: () => void): void {
    done();
  }

  protected leave(done: () => void): void {
    done();
  }

  /** While the window is busy, it ignores taps and doesn't close. */
  get busy(): boolean {
    return this.#busy;
  }
  set busy(busy: boolean) {
    this.#busy = busy;
    this.#shield.active = busy;
    // Another finger may already be holding a button.
    if (busy) cancelTouches(this);
    else if (this.#pendingClose) this.close(this.#pendingClose.then);
  }

  /** Calls `action` each time the window has closed, for whatever reason. */
  onClosed(action: () => void): void {
    this.#closeCallbacks.push(action);
  }

  /**
   * Opens the window. If the player hasn't asked for it (`requested = false`), it ignores taps at first, because the
   * player may be busy merging.
   */
  open(requested = true): void {
    if (this.active) return;
    this.active = true;
    this.busy = true;
    let pending = requested ? 1 : 2;
    const done = () => {
      if (--pending === 0) this.busy = false;
    };
    this.enter(() => {
      this.#setFullyOpen(true);
      done();
    });
    if (!requested) this.#waitUntilNoticed(done);
  }

  #setFullyOpen(open: boolean): void {
    this.fullyOpen = open;
    this.openChanged();
  }

  /**
   * Calls `noticed` when the player has had time to notice the window and has lifted all fingers. From then on, a
   * finger that slides over the window doesn't tap anything in it.
   */
  #waitUntilNoticed(noticed: () => void): void {
    // Scroll lists keep their touches: they have a `claim` of their own.
    const claim = ({ x, y, startX, startY }: Touch, { touch }: Node) =>
      !touch?.claim && Math.max(Math.abs(x - startX), Math.abs(y - startY)) > TAP_TOLERANCE;
    this.touch = { ...this.touch, claim };
    const check = () => {
      if (isScreenTouched()) after(0, check);
      else noticed();
    };
    after(UNNOTICED_SECONDS, check);
  }

  /** Closes the window, then calls `then`. A busy window closes as soon as it is ready. */
  close(then?: () => void): void {
    if (!this.active) return;
    if (this.busy) {
      this.#pendingClose ??= { then };
      return;
    }
    this.busy = true;
    this.#setFullyOpen(false);
    this.leave(() => this.#finishClosing(then));
  }

  #finishClosing(then?: () => void): void {
    this.#pendingClose = undefined;
    this.busy = false;
    this.active = false;
    for (const action of this.#closeCallbacks) action();
    then?.();
  }

  /**
   * Hides the window, but keeps blocking touches until `action` calls its `done`, for example when a reward has reached
   * its counter.
   */
  closeAfter(action: (done: () => void) => void): void {
    this.busy = true;
    this.#setFullyOpen(false);
    let pending = 2;
    const done = () => {
      if (--pending === 0) this.#finishClosing();
    };
    this.leave(() => {
      for (const child of this.children) if (child !== this.#shield) child.active = false;
      done();
    });
    action(done);
  }
}
