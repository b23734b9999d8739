import { after, type Cancel } from '../../engine/clock.ts';
import { Node } from '../../engine/node.ts';
import { dimming } from '../../ui/dimming.ts';
import { portal } from '../../ui/portal.ts';

/** Seconds until the indicator appears. Shorter waits don't need one. */
const SOON = 0.3;

/** Loading indicator for windows whose pictures or code are still loading. It blocks taps from the first moment. */
export class LoadingIndicator {
  readonly #node = new Node('patience');
  readonly #look = this.#node.add(new Node());
  #waits = 0;
  #word: Cancel | undefined;

  constructor(layer: Node) {
    this.#node.order = 1;
    this.#node.active = false;
    this.#node.touch = {};
    this.#node.touchPad = Number.POSITIVE_INFINITY;
    this.#look.add(dimming(110));
    this.#look.add(portal());
    layer.add(this.#node);
  }

  begin(): void {
    if (this.#waits++ > 0) return;
    this.#node.active = true;
    this.#look.active = false;
    this.#word = after(SOON, () => {
      this.#look.active = true;
    });
  }

  end(): void {
    if (--this.#waits > 0) return;
    this.#word?.();
    this.#node.active = false;
  }
}
