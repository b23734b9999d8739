import type { Container, Sprite as PixiSprite, Texture } from 'pixi.js';
import { display } from './display.ts';
import { guarded } from './failures.ts';
import { Node } from './node.ts';
import { type Align, type Block, measure, paint, wrap } from './painter.ts';
import { readMarks, type TextStyle } from './textStyle.ts';

interface Painted {
  texture: Texture;
  users: number;
}

/** Equal texts share their picture. */
const painted = new Map<string, Painted>();

const waiting = new Set<Label>();

/** What the last frame may still have drawn: it goes with the next one. */
const worn: Texture[] = [];

/** Those that are awake, and how often new letters have come. */
const awake = new Set<Label>();
let letters = 0;

/** More fonts have come. */
export function readAnew(): void {
  letters++;
  for (const label of awake) label.refresh();
}

/** So many texts are painted in every frame, however long it takes: none shall wait for many frames. */
const LEAST = 16;

/**
 * Paints what has changed since the last frame and can be seen. After `patience` ms the others wait for the next frame:
 * a window full of texts appears without holding up the game.
 */
export function paintLabels(patience = Number.POSITIVE_INFINITY): void {
  for (const texture of worn) texture.destroy(true);
  worn.length = 0;
  const end = performance.now() + patience;
  let count = 0;
  for (const label of waiting) {
    waiting.delete(label);
    guarded(() => label.paint());
    if (++count >= LEAST && performance.now() > end) return;
  }
}

/**
 * A text. Its size follows the letters, unless `maxWidth` breaks it into lines or `fit` shrinks it. Numbers that
 * change many times a second are better off as `Digits`.
 */
export class Label extends Node {
  #text = '';
  #style: TextStyle;
  #align: Align = 'center';
  #maxWidth = 0;
  #fit = 0;
  #marked: boolean;
  #block: Block | undefined;
  #key = '';
  #factor = 1;
  #stale = false;
  #letters = letters;

  constructor(
    text: string | number,
    style: TextStyle,
    options: Partial<Pick<Label, 'align' | 'maxWidth' | 'fit'>> & { marked?: boolean } = {},
  ) {
    super();
    this.#style = style;
    this.#marked = options.marked ?? false;
    this.#align = options.align ?? 'center';
    this.#maxWidth = options.maxWidth ?? 0;
    this.#fit = options.fit ?? 0;
    if (this.#align !== 'center') this.anchorX = this.#align === 'left' ? 0 : 1;
    this.text = String(text);
  }

  protected override makeView(): Container | undefined {
    return display?.sprite();
  }

  get text(): string {
    return this.#text;
  }
  set text(value: string | number) {
    const text = String(value);
    if (text === this.#text) return;
    this.#text = text;
    this.refresh();
  }

  get style(): TextStyle {
    return this.#style;
  }
  set style(style: TextStyle) {
    this.#style = style;
    this.refresh();
  }

  get colour(): string {
    return this.#style.colour;
  }
  set colour(colour: string) {
    if (colour !== this.#style.colour) this.style = { ...this.#style, colour };
  }

  get align(): Align {
    return this.#align;
  }

  /** Lines break at this width. */
  get maxWidth(): number {
    return this.#maxWidth;
  }

  /** A longer text shrinks to this width. */
  get fit(): number {
    return this.#fit;
  }
  set fit(width: number) {
    if (width === this.#fit) return;
    this.#fit = width;
    this.refresh();
  }

  refresh(): void {
    this.#letters = letters;
    const lines = this.#marked
      ? readMarks(this.#text, this.#style)
      : this.#text.split('\n').map((text) => (text ? [{ text, style: this.#style }] : []));
    this.#block = measure(wrap(lines, this.#maxWidth), this.#style);
    this.#factor = this.#fit > 0 && this.#block.width > this.#fit ? this.#fit / this.#block.width : 1;
    this.width = this.#block.width * this.#factor;
    this.height = this.#block.height * this.#factor;
    this.#stale = true;
    if (this.live) this.awakened(true);
  }

  /** Hidden texts are painted when they show. */
  protected override awakened(live: boolean): void {
    if (!live) {
      awake.delete(this);
      waiting.delete(this);
      return;
    }
    awake.add(this);
    if (this.#letters !== letters) this.refresh();
    else if (this.#stale && this.view) waiting.add(this);
  }

  paint(): void {
    if (!this.view) return;
    this.#stale = false;
    const block = this.#block!;
    const { density } = display!;
    const key = `${letters}|${density}|${this.#align}|${this.#maxWidth}|${this.#marked}|${JSON.stringify(this.#style)}|${this.#text}`;
    if (key !== this.#key) {
      this.#drop();
      this.#key = key;
      let one = painted.get(key);
      if (!one) {
        const texture = this.#text
          ? display!.painted(paint(block, block.width, this.#align, density), density)
          : display!.empty;
        one = { texture, users: 0 };
        painted.set(key, one);
      }
      one.users++;
      const view = this.view as PixiSprite;
      view.texture = one.texture;
      // A picture that is drawn beside this label anyway would leave the old one among those of the next frames.
      if (view.parentRenderGroup) view.parentRenderGroup.structureDidChange = true;
    }
    this.resized();
  }

  #drop(): void {
    const one = painted.get(this.#key);
    if (!one || --one.users > 0) return;
    painted.delete(this.#key);
    if (one.texture !== display?.empty) worn.push(one.texture);
  }

  protected override resized(): void {
    if (!this.view || !this.#block) return;
    // The picture is larger than the letters by the room for their outline.
    const { width, height, pad } = this.#block;
    (this.view as PixiSprite).anchor.set(
      (this.anchorX * width + pad) / (width + pad * 2),
      ((1 - this.anchorY) * height + pad) / (height + pad * 2),
    );
    this.showScale();
  }

  protected override showScale(): void {
    this.view?.scale.set(this.scaleX * this.#factor, this.scaleY * this.#factor);
  }

  override destroy(): void {
    if (this.destroyed) return;
    waiting.delete(this);
    super.destroy();
    this.#drop();
  }
}
