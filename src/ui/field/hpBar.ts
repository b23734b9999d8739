import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** Shares of the full hit points by which the lost part shrinks in a tick: at least, and of what is left. */
const DRAIN = { least: 0.004, share: 0.05 };
/** Share that fills in a tick. */
const FILL = 0.03;
const EDGE = 3;
const SHIELD = 0x62b8ff;

/** Hit points: what is left, and behind that what was just lost. */
export class HpBar extends Node {
  readonly #frame = this.add(new Sprite('hp/frame'));
  readonly #lost = this.add(new Sprite('hp/trail'));
  readonly #left = this.add(new Sprite('hp/fill'));
  #leftShare = 1;
  #lostShare = 1;

  constructor(height: number) {
    super();
    this.height = height;
    this.#frame.height = height;
    for (const part of [this.#lost, this.#left]) {
      part.anchorX = 0;
      part.height = height - 2 * EDGE;
    }
  }

  set length(length: number) {
    this.#frame.width = length;
    for (const part of [this.#lost, this.#left]) {
      part.width = length - 2 * EDGE;
      part.x = EDGE - length / 2;
    }
  }

  /** In place of the hit points it shows a shield before them. */
  set shielded(shielded: boolean) {
    this.#left.picture = shielded ? 'hp/trail' : 'hp/fill';
    this.#left.tint = shielded ? SHIELD : 0xffffff;
  }

  /** Shows a share at once. */
  reset(share: number): void {
    this.#leftShare = share;
    this.#lostShare = share;
    this.#draw();
  }

  /** A tick on the way to a share: what is lost goes slowly, what is gained comes slowly. */
  follow(share: number): void {
    const lost = this.#lostShare - share;
    this.#leftShare = Math.min(share, this.#leftShare + FILL);
    this.#lostShare = Math.max(this.#leftShare, lost > 0 ? this.#lostShare - DRAIN.least - DRAIN.share * lost : 0);
    this.#draw();
  }

  #draw(): void {
    this.#left.scaleX = this.#leftShare;
    this.#lost.scaleX = this.#lostShare;
  }
}
