import type { Node, Point } from '../engine/node.ts';
import { type Tween, tween } from '../engine/tween.ts';

/** The counter or button that rewards fly to. */
export class Target {
  readonly place: () => Point;
  readonly #node: Node | undefined;
  readonly #size: number;
  #beat: Tween<Node> | undefined;

  /** Without `node` there is nothing to animate: things that fly there just disappear. */
  constructor(place: () => Point, node?: Node) {
    this.place = place;
    this.#node = node;
    this.#size = node?.scale ?? 1;
  }

  /** Pulses the node, because something has arrived. */
  beat(): void {
    if (!this.#node) return;
    this.#beat?.stop();
    this.#node.scale = this.#size;
    this.#beat = tween(this.#node)
      .to(0.15, { scale: 1.2 * this.#size })
      .to(0.05, { scale: this.#size })
      .start();
  }
}
