import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { showRedDot } from './redDot.ts';
import { onColour } from './style.ts';
import { onTap } from './tap.ts';

export type RoundColour = 'blue' | 'yellow' | 'green' | 'red' | 'grey';

export interface RoundOptions {
  size?: number;
  colour?: RoundColour;
  caption?: string;
  sound?: string | null;
}

/** A round button for the sides of a page, with an icon and a caption across its lower edge. */
export class RoundButton extends Node {
  tapped: () => void = () => {};
  readonly #face: Sprite;
  readonly #icon: Sprite;
  readonly #caption: Label;
  readonly #badge = new Node('badge');

  constructor(icon: string, { size = 86, colour = 'blue', caption = '', sound }: RoundOptions = {}) {
    super();
    this.#face = this.add(new Sprite(`ui/round-${colour}`));
    this.#icon = this.add(new Sprite(icon));
    this.#caption = this.add(new Label(caption, onColour(21)));
    this.add(this.#badge);
    this.size = size;
    onTap(this, () => this.tapped(), { sound });
  }

  /** The caption keeps its font size, so that it stays readable on small buttons. */
  set size(size: number) {
    this.width = size;
    this.height = size;
    this.#face.width = size;
    this.#face.height = size;
    this.#icon.scale = (size * 0.7) / (this.#icon.width || 1);
    this.#icon.y = this.#caption.text ? 6 : 1;
    this.#caption.y = -0.43 * size;
    this.#badge.y = -size / 2 - 22;
  }

  /** Place for more content below the caption, such as a countdown. */
  get badge(): Node {
    return this.#badge;
  }

  get caption(): string {
    return this.#caption.text;
  }
  set caption(text: string) {
    this.#caption.text = text;
  }

  set icon(picture: string) {
    this.#icon.picture = picture;
  }

  set colour(colour: RoundColour) {
    this.#face.picture = `ui/round-${colour}`;
  }

  set redDot(shown: boolean) {
    showRedDot(this, shown, this.width * 0.36, this.height * 0.36);
  }
}
