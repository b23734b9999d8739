import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';

/** Distance between two stripes, and how far they move per tick. */
const STEP = 132;
const PACE = 1;

/** Pale stripes that fill the width of this node and move to the right. */
export class Stripes extends Node {
  readonly #row = this.add(new Node());

  constructor() {
    super();
    eachTick(this, () => {
      this.#row.x = (this.#row.x + PACE) % STEP;
    });
  }

  /** Creates as many stripes as fit, and one more on each side, because they move in and out there. */
  protected override resized(): void {
    const row = this.#row;
    const count = Math.ceil(this.width / STEP) + 2;
    while (row.children.length < count) row.add(new Sprite('ui/stripe'));
    row.children.forEach((stripe, at) => {
      stripe.x = (at - count / 2) * STEP;
    });
  }
}
