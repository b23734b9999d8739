import type { Node, Point } from '../../engine/node.ts';
import { Pool } from '../../engine/pool.ts';
import { tween } from '../../engine/tween.ts';
import { PieceView } from '../../ui/pieceView.ts';
import type { Piece } from '../rules/board.ts';
import { starsOf } from '../rules/merging.ts';
import { GRID_PICTURE_SCALE } from './gridCell.ts';

/** In units per second. */
const SPEED = 2500;

/** Lets pictures of pieces fly to tabs that aren't shown. The records are already in their lists. */
export class TabFlights {
  readonly #layer: Node;
  readonly #pool = new Pool(() => new PieceView());

  constructor(layer: Node) {
    this.#layer = layer;
  }

  #createPicture(piece: Piece, from: Point): PieceView {
    const figure = this.#pool.get(this.#layer);
    const { type, record } = piece;
    figure.show({ type, lv: record.lv, star: starsOf(piece), d: record.d });
    figure.place(from.x, from.y);
    figure.scale = GRID_PICTURE_SCALE;
    return figure;
  }

  /** Lets a piece fly to its tab from the place where it was. */
  send(piece: Piece, from: Point, to: Point): void {
    const figure = this.#createPicture(piece, from);
    tween(figure)
      .to(Math.hypot(to.x - from.x, to.y - from.y) / SPEED, { x: to.x, y: to.y }, 'quadInOut')
      .to(0.2, { scale: 0 })
      .call(() => this.#pool.put(figure))
      .start();
  }

  /** Shows a new piece for a moment before it flies to its tab. Several new pieces spread out a little. */
  present(piece: Piece, from: Point, to: Point): void {
    const figure = this.#createPicture(piece, from);
    tween(figure)
      .by(0.25, { x: 100 * Math.random() - 50, y: 150 + 30 * Math.random() }, 'backOut')
      .wait(0.3)
      .to(0.3, { x: to.x, y: to.y }, 'quadIn')
      .to(0.2, { scale: 0 })
      .call(() => this.#pool.put(figure))
      .start();
  }
}
