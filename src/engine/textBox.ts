import { Component } from './component.ts';
import { display } from './display.ts';
import { Label } from './label.ts';
import { Node } from './node.ts';
import type { TextStyle } from './textStyle.ts';

/**
 * A text field. While the player types, a real input element covers it, so that Chinese input methods, the clipboard
 * and on-screen keyboards work.
 */
export class TextBox extends Node {
  maxLength = 20;
  onChange: ((text: string) => void) | undefined;
  /** Checks the text when the player has finished. If it returns false, the previous text is restored. */
  accepts: (text: string) => boolean = () => true;
  #previousText = '';
  #text = '';
  #input: HTMLInputElement | undefined;
  readonly #hint: string;
  readonly #label: Label;

  /** `hint` is shown while the field is empty. */
  constructor(width: number, height: number, style: TextStyle, hint = '') {
    super();
    this.width = width;
    this.height = height;
    this.#hint = hint;
    this.#label = this.add(new Label('', style, { fitWidth: width - 20 }));
    this.text = '';
    this.touch = { end: () => this.open() };
    this.addComponent(new CloseWhenHidden());
  }

  get text(): string {
    return this.#text;
  }
  set text(text: string) {
    this.#text = text;
    this.#label.text = text || this.#hint;
    this.#label.opacity = text ? 255 : 130;
  }

  /** Lays an input element over the text box. */
  open(): void {
    const canvas = display?.canvas;
    if (!canvas || this.#input) return;
    this.#previousText = this.text;
    const input = document.createElement('input');
    input.value = this.text;
    input.maxLength = this.maxLength;
    const box = canvas.getBoundingClientRect();
    const centre = this.toWorld();
    const { scale } = display!;
    Object.assign(input.style, {
      position: 'fixed',
      left: `${box.left + box.width / 2 + (centre.x - this.width / 2) * scale}px`,
      top: `${box.top + box.height / 2 - (centre.y + this.height / 2) * scale}px`,
      width: `${this.width * scale}px`,
      height: `${this.height * scale}px`,
      font: `${Math.max(16, this.height * scale * 0.5)}px sans-serif`,
      textAlign: 'center',
      boxSizing: 'border-box',
      borderRadius: '10px',
      border: '2px solid #D9B87C',
      zIndex: '10',
    });
    input.addEventListener('input', () => this.#changeText(input.value));
    input.addEventListener('blur', () => this.close());
    input.addEventListener('keydown', (event) => {
      if (event.key === 'Enter' && !event.isComposing) this.close();
    });
    document.body.append(input);
    this.#input = input;
    input.focus();
  }

  #changeText(text: string): void {
    this.text = text.slice(0, this.maxLength);
    this.onChange?.(this.text);
  }

  close(): void {
    const input = this.#input;
    if (!input) return;
    this.#input = undefined;
    input.remove();
    if (!this.accepts(this.text)) this.text = this.#previousText;
  }
}

/** Removes the input element when the text box is hidden or destroyed. */
class CloseWhenHidden extends Component<TextBox> {
  protected override disable(): void {
    this.node.close();
  }
}
