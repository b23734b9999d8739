import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { type Tween, tween } from '../engine/tween.ts';
import { Global, Main } from '../singletons.ts';
import { COLOUR, onColour } from './style.ts';

const HEIGHT = 56;
/** Space for the horn icon. */
const HORN_SPACE = 52;
/** In units per second. */
const SPEED = 100;
/** Pause between two messages, in seconds. */
const PAUSE = 10;

export interface Message {
  msg: string;
  /** Limits the message to one edition: 0 is the pay edition, 1 the video edition. */
  type?: 0 | 1;
}

/** A ticker: messages move across the screen one after the other, in a loop. Needs the bundle `shared`. */
export class Notice extends Node {
  readonly #background = this.add(new Sprite('ui/tip'));
  readonly #horn = this.add(new Sprite('icon/horn'));
  readonly #label = this.add(new Label('', onColour(27, COLOUR.gold)));
  #messages: readonly Message[] = [];
  /** Counts the messages that have been shown. */
  #count = 0;
  #movement: Tween<Node> | undefined;

  constructor() {
    super('notice');
    this.active = false;
    this.height = HEIGHT;
    this.#background.height = HEIGHT;
    this.#horn.scale = 0.66;
    this.#label.x = HORN_SPACE / 2;
  }

  /**
   * Shows messages of the shop at the given height, or nothing if the game sells nothing. With `forced` the messages
   * show in any case, and the height stays as it is.
   */
  init(messages: readonly Message[], height = 0, forced = false): void {
    if (!forced) {
      if (Global.cantPay) return;
      this.y = height;
    }
    const otherEdition = Global.payGame ? 1 : 0;
    this.#messages = forced ? messages : messages.filter(({ type }) => type !== otherEdition);
    this.active = this.#messages.length > 0;
    if (!this.#movement?.running) this.#showNext();
  }

  #showNext(): void {
    const message = this.#messages[this.#count++ % this.#messages.length];
    if (!message) return;
    this.#label.text = message.msg;
    this.width = this.#label.width + HORN_SPACE + 48;
    this.#background.width = this.width;
    this.#horn.x = HORN_SPACE / 2 + 12 - this.width / 2;
    const edge = (Main.node.width + Global.widthOffset + this.width) / 2;
    this.x = edge;
    this.#movement = tween<Node>(this)
      .to((2 * edge) / SPEED, { x: -edge })
      .wait(PAUSE)
      .call(() => this.#showNext())
      .start();
  }
}
