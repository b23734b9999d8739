import type { Node } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import { stopTweens } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';

/** What a button of a match does for a finger. */
export interface Use {
  /** False: nothing comes of this press. */
  begins?(): boolean;
  tapped?(): void;
  /** The finger leaves with something; false where it takes nothing. */
  lifted?(): boolean;
  /** It let go of that, on its button again or elsewhere. */
  dropped?(touch: Touch, back: boolean): void;
  /** It rests: shows what there is to read. */
  read?(): void;
}

/** A finger that moves less rests. */
const REST = 12;
const READ_AFTER = 30;
const PRESSED = 0.93;

/** The finger on the buttons of a match. Others have to wait until it has left. */
export class Finger {
  readonly #may: () => boolean;
  /** Closes what is read, and sends home what is carried. */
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

  /** What it carries, follows it. */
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
    // It has read enough.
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

  /** Nothing comes of it any more. */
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
