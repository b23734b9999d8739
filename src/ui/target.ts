import type { Node, Point } from '../engine/node.ts';
import { type Tween, tween } from '../engine/tween.ts';

/** The counter or button that things fly to. */
export class Target {
  readonly #node: Node | undefined;
  readonly #size: number;
  readonly place: () => Point;
  #beat: Tween<Node> | undefined;
  #done: (() => void) | undefined;

  /** Without a node nothing beats: what flies there just leaves. */
  constructor(place: () => Point, node?: Node) {
    this.place = place;
    this.#node = node;
    this.#size = node?.scale ?? 1;
  }

  /** It beats once, then something is done; at once if the next thing lands before that. */
  land(done: () => void): void {
    this.#finish();
    if (!this.#node) {
      done();
      return;
    }
    this.#done = done;
    this.#node.scale = this.#size;
    this.#beat = tween(this.#node)
      .to(0.15, { scale: 1.2 * this.#size })
      .to(0.05, { scale: this.#size })
      .call(() => this.#finish())
      .start();
  }

  #finish(): void {
    const done = this.#done;
    this.#beat?.stop();
    this.#done = undefined;
    done?.();
  }
}
