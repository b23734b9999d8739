import type { Node, Point } from '../engine/node.ts';
import { type Tween, tween } from '../engine/tween.ts';

/** The counter or button that rewards fly to. */
export class FlightTarget {
  readonly place: () => Point;
  readonly #node: Node | undefined;
  readonly #scale: number;
  #pulse: Tween<Node> | undefined;

  /** `node` pulses when something arrives. Without it, things that fly there just disappear. */
  constructor(place: () => Point, node?: Node) {
    this.place = place;
    this.#node = node;
    this.#scale = node?.scale ?? 1;
  }

  /** Pulses the node, because something has arrived. */
  pulse(): void {
    if (!this.#node) return;
    this.#pulse?.stop();
    this.#node.scale = this.#scale;
    this.#pulse = tween(this.#node)
      .to(0.15, { scale: 1.2 * this.#scale })
      .to(0.05, { scale: this.#scale })
      .start();
  }
}
