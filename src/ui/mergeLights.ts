import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';

const SECONDS = 0.35;
const STARS = 8;
const REACH = 92;

class MergeLight extends Node {
  readonly #flash = this.add(new Sprite('fx/flash'));
  readonly #ring = this.add(new Sprite('fx/ring'));
  readonly #stars = Array.from({ length: STARS }, () => this.add(new Sprite('fx/star')));
  #share = 0;

  /** How much of its time has passed. */
  get share(): number {
    return this.#share;
  }
  set share(share: number) {
    this.#share = share;
    const out = 1 - (1 - share) ** 2;
    this.#flash.scale = 0.7 + 0.6 * out;
    this.#flash.opacity = 255 * Math.max(0, 1 - 1.8 * share);
    this.#ring.scale = 0.3 + 0.9 * out;
    this.#ring.opacity = 255 * (1 - share ** 2);
    for (let i = 0; i < STARS; i++) {
      const star = this.#stars[i];
      const turn = ((i + 0.5) / STARS) * 2 * Math.PI;
      star.place(Math.cos(turn) * REACH * out, Math.sin(turn) * REACH * out);
      star.angle = 120 * share;
      star.scale = 0.62 * (1 - share ** 3);
    }
  }
}

/** A layer for the light of merges: a white flash, a ring and small stars. */
export class MergeLights extends Node {
  readonly #pool = new Pool(() => new MergeLight());

  /**
   * In the layer's own coordinates, or in those of a node that takes the light along; `size` 1 fits a cell of the field
   * at its full size.
   */
  flash(x: number, y: number, size = 1, on: Node = this): void {
    const light = this.#pool.get(on);
    light.place(x, y);
    light.scale = size;
    light.share = 0;
    tween(light)
      .to(SECONDS, { share: 1 })
      .call(() => this.#pool.put(light))
      .start();
  }
}
