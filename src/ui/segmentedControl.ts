import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { COLOUR, onColour, onPaper } from './style.ts';
import { onTap } from './tap.ts';

const FONT_SIZE = 31;

/** A caption, with or without an icon before it. */
type Segment = string | { caption: string; icon: string };

/** A few options side by side, such as the filters of a list. A yellow highlight slides to the chosen one. */
export class SegmentedControl extends Node {
  chosen = 0;
  /** Called before another option is chosen. Return false to prevent that. */
  onChoose: (index: number) => unknown = () => true;
  readonly #highlight = new Sprite('ui/button-yellow');
  readonly #labels: readonly Label[];
  readonly #step: number;

  constructor(segments: readonly Segment[], width: number, height = 84) {
    super();
    this.width = width;
    this.height = height;
    this.#step = width / segments.length;
    const background = this.add(new Sprite('ui/counter'));
    background.width = width + 8;
    background.height = height;
    this.add(this.#highlight);
    this.#highlight.width = this.#step;
    this.#highlight.height = height - 4;
    this.#labels = segments.map((segment, index) => {
      const { caption, icon } = typeof segment === 'string' ? { caption: segment, icon: '' } : segment;
      const area = this.add(new Node());
      area.width = this.#step;
      area.height = height;
      area.x = this.#placeOf(index);
      onTap(area, () => this.choose(index), { pressed: () => {} });
      const label = area.add(new Label(caption, onColour(FONT_SIZE), { fitWidth: this.#step - (icon ? 60 : 20) }));
      label.place(icon ? 16 : 0, 3);
      if (icon) area.add(new Sprite(icon)).place(-label.width / 2 - 4, 3);
      return label;
    });
    this.mark(0);
  }

  #placeOf(index: number): number {
    return (index + 0.5) * this.#step - this.width / 2;
  }

  choose(index: number): void {
    if (index !== this.chosen && this.onChoose(index) !== false) this.mark(index);
  }

  /** Chooses an option without calling `onChoose`. */
  mark(index: number): void {
    this.chosen = index;
    tween(this.#highlight)
      .to(0.12, { x: this.#placeOf(index) }, 'quadOut')
      .start();
    this.#labels.forEach((label, labelIndex) => {
      label.style = labelIndex === index ? onPaper(FONT_SIZE + 1, COLOUR.chosenTab) : onColour(FONT_SIZE);
    });
  }
}
