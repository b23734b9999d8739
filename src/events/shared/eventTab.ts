import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { showRedDot } from '../../ui/redDot.ts';
import { COLOUR, onColour, onPaper } from '../../ui/style.ts';
import { onTap } from '../../ui/tap.ts';

export const TAB = { width: 124, height: 126 } as const;
const PICTURE_SCALE = 0.74;

export interface TabContent {
  picture: string;
  title: string;
  chosen?: boolean;
  redDot?: boolean;
}

/** A tab with a picture: an event in the strip above the event page, or a page of an event window. */
export class EventTab extends Node {
  tapped: () => void = () => {};
  readonly #background = this.add(new Sprite());
  readonly #picture: Sprite;
  readonly #title: Label;

  constructor(picture = '', title = '', width: number = TAB.width) {
    super();
    this.width = width;
    this.height = TAB.height;
    this.#background.width = width;
    this.#background.height = TAB.height;
    this.#picture = this.add(new Sprite());
    this.#picture.scale = PICTURE_SCALE;
    this.#picture.y = 19;
    this.#title = this.add(new Label('', onColour(24), { fitWidth: width - 10 }));
    this.#title.y = -35;
    this.show({ picture, title });
    onTap(this, () => this.tapped(), { pressed: () => {} });
  }

  show({ picture, title, chosen = false, redDot = false }: TabContent): void {
    this.#picture.picture = picture;
    this.#title.text = title;
    this.chosen = chosen;
    this.redDot = redDot;
  }

  set chosen(chosen: boolean) {
    this.#background.picture = chosen ? 'ui/tab-dark-on' : 'ui/tab-dark';
    this.#title.style = chosen ? onPaper(25, COLOUR.chosenTab) : onColour(24);
  }

  set redDot(shown: boolean) {
    showRedDot(this, shown, this.width / 2 - 12, TAB.height / 2 - 14);
  }
}
