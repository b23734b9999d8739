/*
 * Lays out background, cannon and caption once for a given size; `show` then only swaps their
 * contents, so a cell can be refilled.
 */
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { PieceView } from './pieceView.ts';
import { onColour } from './style.ts';

/** An ordinary cannon with a short text below it: its name, or the level that it is missing. */
export class OrdinaryCannonCell extends Node {
  protected readonly background = this.add(new Sprite('ui/cell-1'));
  protected readonly cannon = this.add(new PieceView());
  readonly #text: Label;

  constructor(width = 142, height = 122) {
    super();
    this.width = width;
    this.height = height;
    this.background.width = width;
    this.background.height = height;
    // Pictures are 128 high; 36 units stay free, so height 122 gives 86 / 128, about 0.67.
    this.cannon.scale = (height - 36) / 128;
    this.cannon.y = 14;
    this.#text = this.add(new Label('', onColour(24), { fitWidth: width - 14 }));
    this.#text.y = 20 - height / 2;
  }

  show(type: 1 | 2, lv: number, text: string): void {
    this.cannon.show({ type, lv, star: 0, d: undefined });
    // Moves the badge from the lower to the upper right, away from the text, in the cannon's
    // scaled units.
    this.cannon.badge.place(70, 48);
    this.#text.text = text;
  }
}
