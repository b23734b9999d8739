import type { Container, Sprite as PixiSprite, Texture } from 'pixi.js';
import { display } from './display.ts';
import { runSafely } from './failures.ts';
import { Node } from './node.ts';
import { type Align, type Block, measureBlock, paintBlock, wrap } from './painter.ts';
import { parseMarkup, type TextStyle } from './textStyle.ts';

interface Painted {
  texture: Texture;
  users: number;
}

/** Painted texts. Labels with the same text and style share one texture. */
const paintedTexts = new Map<string, Painted>();

/** Visible labels that must be painted. */
const labelsToPaint = new Set<Label>();

/** Unused textures. They are destroyed before the next frame, because the current one may still refer to them. */
const unusedTextures: Texture[] = [];

/** All labels in the running scene. */
const liveLabels = new Set<Label>();

/** Counts how often new fonts have arrived. Texts of an earlier version must be measured and painted again. */
let fontVersion = 0;

/** Measures and paints all texts again, after new fonts have arrived. */
export function refreshLabels(): void {
  fontVersion++;
  for (const label of liveLabels) label.refresh();
}

/** Number of texts that are painted in every frame, even if the time is used up, so that no text waits for long. */
const MIN_PER_FRAME = 16;

/**
 * Paints the visible labels that have changed since the last frame. After `budget` ms the others wait for the next
 * frame, so that a window full of texts causes no stutter.
 */
export function paintLabels(budget = Number.POSITIVE_INFINITY): void {
  for (const texture of unusedTextures) texture.destroy(true);
  unusedTextures.length = 0;
  const end = performance.now() + budget;
  let count = 0;
  for (const label of labelsToPaint) {
    labelsToPaint.delete(label);
    runSafely(() => label.paint());
    if (++count >= MIN_PER_FRAME && performance.now() > end) return;
  }
}

export interface LabelOptions {
  align?: Align;
  /** Width at which lines break. */
  maxWidth?: number;
  /** Width to which a longer text is shrunk. */
  fitWidth?: number;
  /** The text contains markup; see `parseMarkup`. */
  marked?: boolean;
}

/**
 * A text. The node is as large as the text, unless `maxWidth` breaks it into lines or `fitWidth` shrinks it. For
 * numbers that change many times a second, use `Digits`.
 */
export class Label extends Node {
  #text = '';
  #style: TextStyle;
  readonly #align: Align;
  readonly #maxWidth: number;
  #fitWidth: number;
  readonly #hasMarkup: boolean;
  #block: Block | undefined;
  #textureKey = '';
  #shrinkFactor = 1;
  #needsPaint = false;
  /** Value of the global `fontVersion` when the text was last measured. */
  #fontVersion = fontVersion;

  constructor(text: string | number, style: TextStyle, options: LabelOptions = {}) {
    super();
    this.#style = style;
    this.#hasMarkup = options.marked ?? false;
    this.#align = options.align ?? 'center';
    this.#maxWidth = options.maxWidth ?? 0;
    this.#fitWidth = options.fitWidth ?? 0;
    if (this.#align !== 'center') this.anchorX = this.#align === 'left' ? 0 : 1;
    this.text = String(text);
  }

  protected override makeView(): Container | undefined {
    return display?.createSprite();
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

  /** Width to which a longer text is shrunk; 0 for no limit. */
  set fitWidth(width: number) {
    if (width === this.#fitWidth) return;
    this.#fitWidth = width;
    this.refresh();
  }

  /** Measures the text again and, if it is visible, has it painted before the next frame. */
  refresh(): void {
    this.#fontVersion = fontVersion;
    const lines = this.#hasMarkup
      ? parseMarkup(this.#text, this.#style)
      : this.#text.split('\n').map((text) => (text ? [{ text, style: this.#style }] : []));
    this.#block = measureBlock(wrap(lines, this.#maxWidth), this.#style);
    this.#shrinkFactor =
      this.#fitWidth > 0 && this.#block.width > this.#fitWidth ? this.#fitWidth / this.#block.width : 1;
    this.width = this.#block.width * this.#shrinkFactor;
    this.height = this.#block.height * this.#shrinkFactor;
    this.#needsPaint = true;
    if (this.live) this.liveChanged(true);
  }

  /** Hidden texts are painted when they become visible. */
  protected override liveChanged(live: boolean): void {
    if (!live) {
      liveLabels.delete(this);
      labelsToPaint.delete(this);
      return;
    }
    liveLabels.add(this);
    if (this.#fontVersion !== fontVersion) this.refresh();
    else if (this.#needsPaint && this.view) labelsToPaint.add(this);
  }

  paint(): void {
    if (!this.view) return;
    this.#needsPaint = false;
    const block = this.#block!;
    const { density } = display!;
    const key = `${fontVersion}|${density}|${this.#align}|${this.#maxWidth}|${this.#hasMarkup}|${JSON.stringify(this.#style)}|${this.#text}`;
    if (key !== this.#textureKey) {
      this.#releaseTexture();
      this.#textureKey = key;
      let entry = paintedTexts.get(key);
      if (!entry) {
        const texture = this.#text
          ? display!.canvasTexture(paintBlock(block, block.width, this.#align, density), density)
          : display!.emptyTexture;
        entry = { texture, users: 0 };
        paintedTexts.set(key, entry);
      }
      entry.users++;
      const view = this.view as PixiSprite;
      view.texture = entry.texture;
      // Make PixiJS rebuild its batches: if the new texture is already in the current batch, it would otherwise keep
      // the old one there after it is destroyed.
      if (view.parentRenderGroup) view.parentRenderGroup.structureDidChange = true;
    }
    this.resized();
  }

  #releaseTexture(): void {
    const entry = paintedTexts.get(this.#textureKey);
    if (!entry || --entry.users > 0) return;
    paintedTexts.delete(this.#textureKey);
    if (entry.texture !== display?.emptyTexture) unusedTextures.push(entry.texture);
  }

  protected override resized(): void {
    if (!this.view || !this.#block) return;
    // The texture is larger than the text: `pad` leaves space for the outline.
    const { width, height, pad } = this.#block;
    (this.view as PixiSprite).anchor.set(
      (this.anchorX * width + pad) / (width + pad * 2),
      ((1 - this.anchorY) * height + pad) / (height + pad * 2),
    );
    this.updateScale();
  }

  protected override updateScale(): void {
    this.view?.scale.set(this.scaleX * this.#shrinkFactor, this.scaleY * this.#shrinkFactor);
  }

  override destroy(): void {
    if (this.destroyed) return;
    labelsToPaint.delete(this);
    super.destroy();
    this.#releaseTexture();
  }
}
