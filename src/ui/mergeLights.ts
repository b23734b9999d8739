import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { type Tween, tween } from '../engine/tween.ts';
import type { PieceView } from './piece.ts';

const SECONDS = 0.35;
const STARS = 8;
const REACH = 92;

class MergeLight extends Node {
  readonly #flash = this.add(new Sprite('fx/flash'));
  readonly #ring = this.add(new Sprite('fx/ring'));
  readonly #stars = Array.from({ length: STARS }, () => this.add(new Sprite('fx/star')));
  #share = 0;

  /** Progress of the effect, from 0 to 1. */
  get share(): number {
    return this.#share;
  }
  set share(share: number) {
    this.#share = share;
    const out = 1 - (1 - share) ** 2;
    this.#flash.scale = 1.1 + 0.6 * out;
    this.#flash.opacity = 255 * Math.max(0, 1 - 1.4 * share);
    this.#ring.scale = 0.5 + 0.8 * out;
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

/** A layer for the light effect of merges: a white flash, a ring and small stars. */
export class MergeLights extends Node {
  readonly #pool = new Pool(() => new MergeLight());

  /** Shows a merged piece: it pops up in front of the light effect. */
  present(piece: PieceView): Tween<PieceView> {
    this.flash(0, 0, piece);
    // Start with the size that the piece had while the player held it.
    piece.scale = 1.15;
    return tween(piece).to(0.1, { scale: 1.4 }, 'quadOut').to(0.2, { scale: 1 }, 'sineInOut').start();
  }

  /** Shows the effect at a point of this layer, or behind all children of another node. */
  flash(x: number, y: number, on: Node = this): void {
    const light = on.add(this.#pool.get(on), 0);
    light.place(x, y);
    light.share = 0;
    tween(light)
      .to(SECONDS, { share: 1 })
      .call(() => this.#pool.put(light))
      .start();
  }
}
