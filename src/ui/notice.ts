import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { type Tween, tween } from '../engine/tween.ts';
import { Global, Main } from '../singletons.ts';
import { COLOUR, onColour } from './style.ts';

const HEIGHT = 56;
const HORN = 52;

/** A short message on a background, with a horn icon. */
class NoticeView extends Node {
  readonly #ground = this.add(new Sprite('ui/tip'));
  readonly #horn = this.add(new Sprite('icon/horn'));
  readonly #label = this.add(new Label('', onColour(27, COLOUR.gold)));

  constructor() {
    super('notice');
    this.height = HEIGHT;
    this.#ground.height = HEIGHT;
    this.#horn.scale = 0.66;
    this.#label.x = HORN / 2;
  }

  set text(text: string) {
    this.#label.text = text;
    this.width = this.#label.width + HORN + 48;
    this.#ground.width = this.width;
    this.#horn.x = HORN / 2 + 12 - this.width / 2;
  }
}

export interface Message {
  msg: string;
  /** Limits the message to one edition: 0 is the pay edition, 1 the advertising edition. */
  type?: 0 | 1;
}

/** In units per second. */
const SPEED = 100;
/** Pause between two messages, in seconds. */
const PAUSE = 10;

/** A ticker: messages move across the screen one after the other, in a loop. Needs the bundle `shared`. */
export class Notice extends NoticeView {
  #list: readonly Message[] = [];
  #told = 0;
  #way: Tween<Node> | undefined;

  constructor() {
    super();
    this.active = false;
  }

  /**
   * Shows messages of the shop at the given height, or nothing if the game sells nothing. With `forced` the messages
   * show in any case, and the height stays as it is.
   */
  init(list: readonly Message[], height = 0, forced = false): void {
    if (!forced) {
      if (Global.cantPay) return;
      this.y = height;
    }
    const elsewhere = Global.payGame ? 1 : 0;
    this.#list = forced ? list : list.filter(({ type }) => type !== elsewhere);
    this.active = this.#list.length > 0;
    if (!this.#way?.running) this.#travel();
  }

  #travel(): void {
    const message = this.#list[this.#told++ % this.#list.length];
    if (!message) return;
    this.text = message.msg;
    const edge = (Main.node.width + Global.widthOffset + this.width) / 2;
    this.x = edge;
    this.#way = tween<Node>(this)
      .to((2 * edge) / SPEED, { x: -edge })
      .wait(PAUSE)
      .call(() => this.#travel())
      .start();
  }
}
