import { after, type Cancel } from '../../engine/clock.ts';
import { Node } from '../../engine/node.ts';
import { dimming } from '../../ui/dimming.ts';
import { loadingIndicator } from '../../ui/loadingIndicator.ts';

/** Seconds until the indicator appears. Shorter waits don't need one. */
const SHOW_DELAY = 0.3;

/** Loading indicator for windows whose pictures or code are still loading. It blocks taps from the first moment. */
export class LoadingIndicator {
  readonly #node = new Node('loadingIndicator');
  readonly #content = this.#node.add(new Node());
  #pending = 0;
  #cancelShow: Cancel | undefined;

  constructor(layer: Node) {
    this.#node.order = 1;
    this.#node.active = false;
    this.#node.touch = {};
    this.#node.touchPad = Number.POSITIVE_INFINITY;
    this.#content.add(dimming(110));
    this.#content.add(loadingIndicator());
    layer.add(this.#node);
  }

  begin(): void {
    if (this.#pending++ > 0) return;
    this.#node.active = true;
    this.#content.active = false;
    this.#cancelShow = after(SHOW_DELAY, () => {
      this.#content.active = true;
    });
  }

  end(): void {
    if (--this.#pending > 0) return;
    this.#cancelShow?.();
    this.#node.active = false;
  }
}
