import type { Node } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import { stopTweens } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';

/** Touch callbacks of a button in a match. */
export interface ButtonHandlers {
  /** The touch begins. Returns false to ignore it. */
  pressed?(): boolean;
  tapped?(): void;
  /** A drag begins. Returns false if there is nothing to drag. */
  dragStarted?(): boolean;
  /** The drag has ended, possibly on the button itself. */
  dropped?(touch: Touch, isOnButton: boolean): void;
  /** Long press: shows details. */
  longPressed?(): void;
}

/** Minimum movement of a drag. */
const DRAG_DISTANCE = 12;
/** Ticks until a touch is a long press. */
const LONG_PRESS_TICKS = 30;
const PRESSED_SCALE = 0.93;

/** Recognises taps, long presses and drags on the buttons of a match. Only one finger at a time is handled. */
export class ButtonGestures {
  /** Returns whether new touches are accepted. */
  readonly #isEnabled: () => boolean;
  /**
   * Called when a long press ends or a touch is cancelled. Closes the details and returns a dragged picture to its
   * button.
   */
  readonly #cancelled: () => void;
  #button: Node | undefined;
  #handlers!: ButtonHandlers;
  #touch!: Touch;
  #time = 0;
  #state: 'pressed' | 'longPressed' | 'dragging' = 'pressed';

  constructor(isEnabled: () => boolean, cancelled: () => void) {
    this.#isEnabled = isEnabled;
    this.#cancelled = cancelled;
  }

  connect(button: Node, handlers: ButtonHandlers): void {
    const isCurrent = (touch: Touch) => this.#button === button && this.#touch === touch;
    button.touch = {
      start: (touch) => this.#start(button, handlers, touch),
      move: (touch) => {
        if (isCurrent(touch)) this.#move(touch);
      },
      end: (touch) => {
        if (isCurrent(touch)) this.#end(touch);
      },
      cancel: (touch) => {
        if (isCurrent(touch)) this.cancel();
      },
    };
  }

  /** The touch that drags something, if there is one. */
  get dragTouch(): Touch | undefined {
    return this.#button && this.#state === 'dragging' ? this.#touch : undefined;
  }

  #start(button: Node, handlers: ButtonHandlers, touch: Touch): void {
    if (this.#button || !this.#isEnabled()) return;
    GameAudio?.playEff('btn');
    if (handlers.pressed?.() === false) return;
    this.#button = button;
    this.#handlers = handlers;
    this.#touch = touch;
    this.#time = 0;
    this.#state = 'pressed';
    stopTweens(button);
    button.scale = PRESSED_SCALE;
  }

  #move({ x, y, startX, startY }: Touch): void {
    const { dragStarted } = this.#handlers;
    if (!dragStarted || this.#state === 'dragging' || Math.hypot(x - startX, y - startY) < DRAG_DISTANCE) return;
    // Close the details: the player starts to drag.
    if (this.#state === 'longPressed') this.#cancelled();
    this.#state = dragStarted() ? 'dragging' : 'pressed';
  }

  #end(touch: Touch): void {
    const state = this.#state;
    const handlers = this.#handlers;
    const isOnButton = this.#isOnButton(touch);
    this.#release();
    if (state === 'dragging') handlers.dropped?.(touch, isOnButton);
    else if (state === 'longPressed') this.#cancelled();
    else if (isOnButton) handlers.tapped?.();
  }

  #isOnButton(touch: Touch): boolean {
    const button = this.#button!;
    return button.contains(button.fromWorld(touch));
  }

  #release(): void {
    this.#button!.scale = 1;
    this.#button = undefined;
  }

  /** Cancels the current touch. */
  cancel(): void {
    if (!this.#button) return;
    this.#release();
    this.#cancelled();
  }

  tick(): void {
    if (!this.#button || this.#state !== 'pressed' || ++this.#time !== LONG_PRESS_TICKS) return;
    const { longPressed } = this.#handlers;
    if (!longPressed || !this.#isOnButton(this.#touch)) return;
    longPressed();
    this.#state = 'longPressed';
  }
}
