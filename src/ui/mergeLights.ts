import { Node } from '../engine/node.ts';
import { Pool } from '../engine/pool.ts';
import { Sprite } from '../engine/sprite.ts';
import { type Tween, tween } from '../engine/tween.ts';
import type { PieceView } from './pieceView.ts';

const EFFECT_SECONDS = 0.35;
const STAR_COUNT = 8;
const STAR_DISTANCE = 92;

class MergeLight extends Node {
  readonly #flash = this.add(new Sprite('fx/flash'));
  readonly #ring = this.add(new Sprite('fx/ring'));
  readonly #stars = Array.from({ length: STAR_COUNT }, () => this.add(new Sprite('fx/star')));
  #share = 0;

  /** Progress of the effect, from 0 to 1. */
  get share(): number {
    return this.#share;
  }
  set share(share: number) {
    this.#share = share;
    const spread = 1 - (1 - share) ** 2;
    this.#flash.scale = 1.1 + 0.6 * spread;
    this.#flash.opacity = 255 * Math.max(0, 1 - 1.4 * share);
    this.#ring.scale = 0.5 + 0.8 * spread;
    this.#ring.opacity = 255 * (1 - share ** 2);
    for (let i = 0; i < STAR_COUNT; i++) {
      const star = this.#stars[i];
      const direction = ((i + 0.5) / STAR_COUNT) * 2 * Math.PI;
      star.place(Math.cos(direction) * STAR_DISTANCE * spread, Math.sin(direction) * STAR_DISTANCE * spread);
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
  flash(x: number, y: number, parent: Node = this): void {
    const light = parent.add(this.#pool.get(parent), 0);
    light.place(x, y);
    light.share = 0;
    tween(light)
      .to(EFFECT_SECONDS, { share: 1 })
      .call(() => this.#pool.put(light))
      .start();
  }
}
