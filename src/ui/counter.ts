import { Digits } from '../engine/digits.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { onColour } from './style.ts';

/** The amount of a currency on a dark pill, with the icon on its left end. */
export class Counter extends Node {
  readonly icon: Sprite;
  readonly #amount: Digits;

  constructor(icon: string, colour: string, width = 176) {
    super();
    const background = this.add(new Sprite('ui/counter'));
    background.width = width;
    background.height = 50;
    this.width = width;
    this.height = 50;
    this.icon = this.add(new Sprite(icon));
    this.icon.scale = 0.84;
    this.icon.x = -width / 2 + 24;
    this.#amount = this.add(new Digits('0', onColour(30, colour)));
    this.#amount.x = 17;
  }

  get text(): string {
    return this.#amount.text;
  }
  set text(text: string) {
    this.#amount.text = text;
    this.#amount.scale = Math.min(1, (this.width - 70) / (this.#amount.width || 1));
  }
}
