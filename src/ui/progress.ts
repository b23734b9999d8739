/*
 * Draws a bar whose share sets the width of a coloured fill over a trough; the text label is
 * created on first use.
 */
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { onColour } from './style.ts';

export type BarColour = 'green' | 'blue' | 'yellow' | 'red';

/** A trough that fills from the left, with an optional text on it. */
export class ProgressBar extends Node {
  readonly #fill: Sprite;
  #label: Label | undefined;
  #share = 0;

  constructor(width: number, height: number, colour: BarColour = 'green') {
    super();
    this.width = width;
    this.height = height;
    const trough = this.add(new Sprite('ui/bar'));
    trough.width = width;
    trough.height = height;
    this.#fill = this.add(new Sprite(`ui/bar-${colour}`));
    // Anchored at its left edge, the fill grows only to the right, starting 4 inside the trough.
    this.#fill.anchorX = 0;
    this.#fill.x = -width / 2 + 4;
    this.#fill.height = height - 8;
    // Matches the initial share of 0, for which the setter returns early.
    this.#fill.active = false;
  }

  get share(): number {
    return this.#share;
  }
  set share(value: number) {
    const share = Math.min(1, Math.max(0, value));
    if (share === this.#share) return;
    this.#share = share;
    // The width below never drops under `height - 8`, so an empty bar must hide its fill: at 200
    // by 30, a share of 0.05 gives 22, not 9.6.
    this.#fill.active = share > 0;
    // The round ends need their room.
    this.#fill.width = Math.max(this.height - 8, (this.width - 8) * share);
  }

  set text(text: string) {
    this.#label ??= this.add(new Label('', onColour(Math.min(28, this.height * 0.8))));
    this.#label.text = text;
  }
}
