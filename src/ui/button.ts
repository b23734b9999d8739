import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import type { TextStyle } from '../engine/textStyle.ts';
import { showPoint } from './redPoint.ts';
import { TEXT } from './style.ts';
import { onTap } from './tap.ts';

/** Green is the main action, yellow a video or boost, blue leads somewhere, red gives up. */
export type ButtonColour = 'green' | 'yellow' | 'blue' | 'red' | 'grey';

export interface ButtonOptions {
  colour?: ButtonColour;
  width?: number;
  height?: number;
  icon?: string;
  style?: TextStyle;
  sound?: string | null;
}

/** How deep the face sinks onto its wall. */
const SINK = 5;

/** A push button with a text, an icon, or both. */
export class Button extends Node {
  tapped: () => void = () => {};
  #colour: ButtonColour;
  #enabled = true;
  #down = false;
  readonly #face: Sprite;
  readonly #content = new Node();
  readonly #label: Label;
  readonly #icon: Sprite | undefined;

  constructor(text: string, options: ButtonOptions = {}) {
    super();
    this.#colour = options.colour ?? 'green';
    this.width = options.width ?? 190;
    this.height = options.height ?? 92;
    this.#face = this.add(new Sprite());
    this.#face.width = this.width;
    this.#face.height = this.height;
    this.add(this.#content);
    this.#content.y = 4;
    if (options.icon) {
      this.#icon = this.#content.add(new Sprite(options.icon));
      this.#icon.scale = Math.min(1, (this.height * 0.56) / (this.#icon.height || 1));
    }
    this.#label = this.#content.add(new Label(text, options.style ?? TEXT.button, { fit: this.width - 36 }));
    this.#arrange();
    this.#draw();
    onTap(this, () => this.tapped(), {
      sound: options.sound,
      pressed: (down) => this.#press(down),
      when: () => this.#enabled,
    });
  }

  get text(): string {
    return this.#label.text;
  }
  set text(text: string) {
    this.#label.text = text;
    this.#arrange();
  }

  get colour(): ButtonColour {
    return this.#colour;
  }
  set colour(colour: ButtonColour) {
    this.#colour = colour;
    this.#draw();
  }

  /** A disabled button is grey and takes no taps. */
  get enabled(): boolean {
    return this.#enabled;
  }
  set enabled(enabled: boolean) {
    if (enabled === this.#enabled) return;
    this.#enabled = enabled;
    this.#draw();
  }

  #arrange(): void {
    const icon = this.#icon;
    if (!icon) return;
    const iconWidth = icon.width * icon.scale;
    const gap = this.#label.text ? 10 : 0;
    const whole = iconWidth + gap + this.#label.width;
    icon.x = (iconWidth - whole) / 2;
    this.#label.x = (whole - this.#label.width) / 2;
  }

  #press(down: boolean): void {
    if (!this.#enabled && down) return;
    this.#down = down;
    this.scale = down ? 0.96 : 1;
    this.#content.y = down ? 4 - SINK : 4;
    this.#draw();
  }

  #draw(): void {
    const colour = this.#enabled ? this.#colour : 'grey';
    this.#face.picture = `ui/button-${colour}${this.#down ? '-down' : ''}`;
  }

  /** A red point on the upper right edge. */
  set point(shown: boolean) {
    showPoint(this, shown);
  }
}
