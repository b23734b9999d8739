import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { COLOUR, onColour } from './style.ts';

const HEIGHT = 46;
const GAP = 6;
const ICON_SIZE = 34;
const VALUE_STYLE = onColour(26, COLOUR.gold);
const MAIN_VALUE_STYLE = onColour(33, COLOUR.gold);

/** A labelled value such as "伤害：8.42b", with the part after the colon highlighted. Hidden while the text is empty. */
export class LabelledValue extends Node {
  readonly #background = this.add(new Sprite('ui/fact'));
  readonly #icon = this.add(new Sprite());
  readonly #name = this.add(new Label('', onColour(23, COLOUR.secondaryOnDark), { align: 'left' }));
  readonly #value = this.add(new Label('', VALUE_STYLE, { align: 'left' }));
  #text = '';

  constructor(icon: string, text = '') {
    super();
    this.height = HEIGHT;
    this.#icon.picture = icon;
    this.#icon.scale = ICON_SIZE / (this.#icon.width || 1);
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
    this.#value.style = main ? MAIN_VALUE_STYLE : VALUE_STYLE;
  }

  protected override resized(): void {
    this.#background.width = this.width;
    this.#background.height = this.height;
    const left = -this.width / 2;
    this.#icon.x = left + 26;
    this.#name.x = left + 48;
    this.#value.x = this.#name.x + (this.#name.text ? this.#name.width - 4 : 0);
    const maxWidth = this.width / 2 - 12 - this.#value.x;
    this.#value.scale = Math.min(1, maxWidth / (this.#value.width || 1));
  }
}

/**
 * Arranges the values that have a text in two columns, downwards from y = 0. If their number is odd, the first one gets
 * the full width.
 */
export function arrangeLabelledValues(values: readonly LabelledValue[], width: number): void {
  const visible = values.filter(({ text }) => text);
  const odd = visible.length % 2 === 1;
  visible.forEach((value, index) => {
    const alone = odd && index === 0;
    const cell = odd ? index + 1 : index;
    const y = -HEIGHT / 2 - Math.floor(cell / 2) * (HEIGHT + GAP);
    value.main = alone;
    value.width = alone ? width : (width - GAP) / 2;
    value.place(alone ? 0 : ((cell % 2) - 0.5) * ((width + GAP) / 2), y);
  });
}
