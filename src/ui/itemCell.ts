import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { TEXT } from './style.ts';

export type Grade = 0 | 1 | 2;

/** An item or reward in the frame of its grade, with its count. */
export class ItemCell extends Node {
  readonly #frame: Sprite;
  readonly #picture: Sprite;
  readonly #count: Label;

  constructor(picture = '', grade: Grade = 0, count = '', size = 96) {
    super();
    this.width = size;
    this.height = size;
    this.#frame = this.add(new Sprite(`ui/item-${grade}`));
    this.#frame.width = size;
    this.#frame.height = size;
    this.#picture = this.add(new Sprite());
    this.#count = this.add(new Label('', TEXT.caption, { align: 'right' }));
    this.#count.place(size / 2 - 9, -size / 2 + 17);
    this.show(picture, grade, count);
  }

  show(picture: string, grade: Grade = 0, count = ''): void {
    this.#frame.picture = `ui/item-${grade}`;
    this.#picture.picture = picture;
    // With its outline and margin a picture fills three quarters of its cell.
    const { width, height } = this.#picture;
    this.#picture.scale = (this.width * 0.76) / (Math.max(width, height) || 1);
    this.#count.text = count;
  }
}
