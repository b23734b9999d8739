import { Digits } from '../engine/digits.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { onHold } from './hold.ts';
import { RoundButton } from './roundButton.ts';
import { onColour } from './style.ts';

const BUTTON_SIZE = 70;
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
    this.height = BUTTON_SIZE;
    const background = this.add(new Sprite('ui/counter'));
    background.width = width - BUTTON_SIZE;
    background.height = HEIGHT;
    this.add(this.#count);
    const addButton = (icon: string, side: number, step: () => unknown) => {
      const face = this.add(new RoundButton(icon, { size: BUTTON_SIZE }));
      face.x = (side * (width - BUTTON_SIZE)) / 2;
      onHold(face, () => step() !== false);
    };
    addButton('icon/minus', -1, () => this.less());
    addButton('icon/plus', 1, () => this.more());
  }

  set count(count: number) {
    this.#count.text = count;
  }
}
