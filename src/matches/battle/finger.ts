import type { Node } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import { stopTweens } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';

/** Touch callbacks of a button in a match. */
export interface Use {
  /** The touch begins. Returns false to ignore it. */
  begins?(): boolean;
  tapped?(): void;
  /** A drag begins. Returns false if there is nothing to drag. */
  lifted?(): boolean;
  /** The drag has ended. `back`: on the button itself. */
  dropped?(touch: Touch, back: boolean): void;
  /** Long press: shows details. */
  read?(): void;
}

/** Movement from which a touch is a drag. */
const REST = 12;
/** Ticks until a touch is a long press. */
const READ_AFTER = 30;
const PRESSED = 0.93;

/** Recognises taps, long presses and drags on the buttons of a match. Only one finger at a time is handled. */
export class Finger {
  readonly #may: () => boolean;
  /** Closes the details and returns a dragged picture to its button. */
  readonly #stop: () => void;
  #button: Node | undefined;
  #use!: Use;
  #touch!: Touch;
  #time = 0;
  #state: 'pressing' | 'reading' | 'carrying' = 'pressing';

  constructor(may: () => boolean, stop: () => void) {
    this.#may = may;
    this.#stop = stop;
  }

  serve(button: Node, use: Use): void {
    const here = (touch: Touch) => this.#button === button && this.#touch === touch;
    button.touch = {
      start: (touch) => this.#start(button, use, touch),
      move: (touch) => {
        if (here(touch)) this.#move(touch);
      },
      end: (touch) => {
        if (here(touch)) this.#end(touch);
      },
      cancel: (touch) => {
        if (here(touch)) this.leave();
      },
    };
  }

  /** The touch that drags something, if there is one. */
  get carries(): Touch | undefined {
    return this.#button && this.#state === 'carrying' ? this.#touch : undefined;
  }

  #start(button: Node, use: Use, touch: Touch): void {
    if (this.#button || !this.#may()) return;
    GameAudio?.playEff('btn');
    if (use.begins?.() === false) return;
    this.#button = button;
    this.#use = use;
    this.#touch = touch;
    this.#time = 0;
    this.#state = 'pressing';
    stopTweens(button);
    button.scale = PRESSED;
  }

  #move({ x, y, startX, startY }: Touch): void {
    const { lifted } = this.#use;
    if (!lifted || this.#state === 'carrying' || Math.hypot(x - startX, y - startY) < REST) return;
    // Close the details: the player starts to drag.
    if (this.#state === 'reading') this.#stop();
    this.#state = lifted() ? 'carrying' : 'pressing';
  }

  #end(touch: Touch): void {
    const state = this.#state;
    const use = this.#use;
    const on = this.#isOnButton(touch);
    this.#release();
    if (state === 'carrying') use.dropped?.(touch, on);
    else if (state === 'reading') this.#stop();
    else if (on) use.tapped?.();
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
  leave(): void {
    if (!this.#button) return;
    this.#release();
    this.#stop();
  }

  tick(): void {
    if (!this.#button || this.#state !== 'pressing' || ++this.#time !== READ_AFTER) return;
    const { read } = this.#use;
    if (!read || !this.#isOnButton(this.#touch)) return;
    read();
    this.#state = 'reading';
  }
}
