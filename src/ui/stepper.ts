import { Digits } from '../engine/digits.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { onHold } from './hold.ts';
import { RoundButton } from './roundButton.ts';
import { onColour } from './style.ts';

const BUTTON = 70;
const HEIGHT = 58;

/** A number between a minus and a plus button, which repeat while they are held. */
export class Stepper extends Node {
  /** Called by the minus and the plus button. Return false at the limit to stop the repetition. */
  less: () => unknown = () => false;
  more: () => unknown = () => false;
  readonly #count = new Digits(1, onColour(36));

  constructor(width = 280) {
    super();
    this.width = width;
    this.height = BUTTON;
    const trough = this.add(new Sprite('ui/counter'));
    trough.width = width - BUTTON;
    trough.height = HEIGHT;
    this.add(this.#count);
    const button = (icon: string, side: number, step: () => unknown) => {
      const face = this.add(new RoundButton(icon, { size: BUTTON }));
      face.x = (side * (width - BUTTON)) / 2;
      onHold(face, () => step() !== false);
    };
    button('icon/minus', -1, () => this.less());
    button('icon/plus', 1, () => this.more());
  }

  set count(count: number) {
    this.#count.text = count;
  }
}
