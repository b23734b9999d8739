import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { COLOUR, onColour } from './style.ts';
import { PALE } from './tones.ts';

const HEIGHT = 46;
const GAP = 6;
const ICON = 34;
const SOFT = PALE;
const VALUE = onColour(26, COLOUR.gold);
const MAIN = onColour(33, COLOUR.gold);

/** A labelled value such as "伤害：8.42b", with the part after the colon highlighted. Hidden while the text is empty. */
export class LabelledValue extends Node {
  readonly #ground = this.add(new Sprite('ui/fact'));
  readonly #icon = this.add(new Sprite());
  readonly #name = this.add(new Label('', onColour(23, SOFT), { align: 'left' }));
  readonly #value = this.add(new Label('', VALUE, { align: 'left' }));
  #text = '';

  constructor(icon: string, text = '') {
    super();
    this.height = HEIGHT;
    this.#icon.picture = icon;
    this.#icon.scale = ICON / (this.#icon.width || 1);
    this.active = false;
    this.text = text;
  }

  get text(): string {
    return this.#text;
  }
  set text(text: string) {
    this.#text = text;
    const end = text.indexOf('：') + 1;
    this.#name.text = text.slice(0, end);
    this.#value.text = text.slice(end);
    this.active = text !== '';
    this.resized();
  }

  /** Shows the value in a larger font, for the most important one. */
  set main(main: boolean) {
    this.#value.style = main ? MAIN : VALUE;
  }

  protected override resized(): void {
    this.#ground.width = this.width;
    this.#ground.height = this.height;
    const left = -this.width / 2;
    this.#icon.x = left + 26;
    this.#name.x = left + 48;
    this.#value.x = this.#name.x + (this.#name.text ? this.#name.width - 4 : 0);
    const room = this.width / 2 - 12 - this.#value.x;
    this.#value.scale = Math.min(1, room / (this.#value.width || 1));
  }
}

/**
 * Arranges the facts that have a text in two columns, downwards from y = 0. If their number is odd, the first one gets
 * the full width.
 */
export function arrangeFacts(facts: readonly LabelledValue[], width: number): void {
  const shown = facts.filter(({ text }) => text);
  const odd = shown.length % 2;
  shown.forEach((fact, index) => {
    const place = index + odd;
    const alone = odd === 1 && index === 0;
    fact.main = alone;
    fact.width = alone ? width : (width - GAP) / 2;
    const row = Math.floor(place / 2);
    fact.place(alone ? 0 : ((place % 2) - 0.5) * ((width + GAP) / 2), -HEIGHT / 2 - row * (HEIGHT + GAP));
  });
}
