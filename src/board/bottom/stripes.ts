import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** From one stripe to the next, and how far they run in a tick. */
const STEP = 132;
const PACE = 1;

/** Pale stripes that run to the right, as many as its width has room for. */
export class Stripes extends Node {
  readonly #row = this.add(new Node());

  constructor() {
    super();
    eachTick(this, () => {
      this.#row.x = (this.#row.x + PACE) % STEP;
    });
  }

  /** One more on either side comes in or goes out. */
  protected override resized(): void {
    const row = this.#row;
    const count = Math.ceil(this.width / STEP) + 2;
    while (row.children.length < count) row.add(new Sprite('ui/stripe'));
    row.children.forEach((stripe, at) => {
      stripe.x = (at - count / 2) * STEP;
    });
  }
}
