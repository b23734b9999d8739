import type { Sprite as PixiSprite, Texture } from 'pixi.js';
import { display } from './display.ts';
import { Node } from './node.ts';
import { measure, paint, widthOf } from './painter.ts';
import type { TextStyle } from './textStyle.ts';

const LETTERS = '0123456789abcdefghijklmnopqrstuvwxyz+-.:/%∞';

/** Letters are looked up by their code; the one that lies beyond Latin takes the last place. */
const placeOf = (text: string, at: number): number => Math.min(text.charCodeAt(at), 127);

/** Units are smaller than digits, or an "l" would read as a 1. */
const UNIT_SIZE = 0.82;

/** All letters of a style. */
interface Sheet {
  advance: number[];
  textures: Texture[];
  /** Nothing, but from the same picture: another source would make the whole group of the screen rebuild. */
  blank: Texture | undefined;
  pad: number;
}

const sheets = new Map<string, Sheet>();

/** Painted once, side by side. */
function sheetOf(style: TextStyle): Sheet {
  const key = JSON.stringify(style);
  const known = sheets.get(key);
  if (known) return known;
  const { pad, height } = measure([[{ text: '0', style }]], style);
  const sheet: Sheet = { advance: new Array(128).fill(0), textures: [], blank: undefined, pad };
  sheets.set(key, sheet);
  const small = { ...style, size: style.size * UNIT_SIZE };
  const runs = [...LETTERS].map((text) => ({ text, style: text >= 'a' && text <= 'z' ? small : style }));
  // All digits are equally wide: a running number stands still.
  const digit = widthOf('0', style);
  const widths = runs.map((run) => (run.text >= '0' && run.text <= '9' ? digit : widthOf(run.text, run.style)));
  widths.forEach((width, i) => {
    sheet.advance[placeOf(LETTERS, i)] = width;
  });
  if (!display) return sheet;
  const { density } = display;
  const pictures = runs.map((run, i) => paint(measure([[run]], style), widths[i], 'center', density));
  const gap = 2;
  const canvas = new OffscreenCanvas(
    pictures.reduce((sum, picture) => sum + picture.width + gap, gap),
    Math.ceil((height + pad * 2) * density),
  );
  const context = canvas.getContext('2d')!;
  const whole = display.painted(canvas, density);
  let x = gap;
  pictures.forEach((picture, i) => {
    context.drawImage(picture, x, 0);
    sheet.textures[placeOf(LETTERS, i)] = display!.part(whole, x, picture.width, density);
    x += picture.width + gap;
  });
  sheet.blank = display.part(whole, 0, 1, density);
  return sheet;
}

/**
 * Numbers that change many times a second: a sprite a letter, whose textures are swapped. Paint them white to tint
 * them later.
 */
export class Digits extends Node {
  #text = '';
  #sheet: Sheet;
  #size: number;
  #glyphs: PixiSprite[] = [];
  #shown = 0;
  #tint = 0xffffff;

  constructor(text: string | number, style: TextStyle, anchorX = 0.5) {
    super();
    this.#sheet = sheetOf(style);
    this.#size = style.size * (style.line ?? 1.25);
    this.height = this.#size;
    this.anchorX = anchorX;
    this.text = text;
  }

  get text(): string {
    return this.#text;
  }
  set text(value: string | number) {
    const text = typeof value === 'string' ? value : String(value);
    if (text === this.#text) return;
    this.#text = text;
    const { advance } = this.#sheet;
    let width = 0;
    for (let i = 0; i < text.length; i++) width += advance[placeOf(text, i)];
    if (width !== this.width) this.width = width;
    else if (this.view) this.#swap();
  }

  /** Other letters in the same places. */
  #swap(): void {
    const { textures, blank } = this.#sheet;
    for (let i = 0; i < this.#text.length; i++) {
      this.#glyph(i).texture = textures[placeOf(this.#text, i)] ?? blank!;
    }
  }

  get tint(): number {
    return this.#tint;
  }
  set tint(colour: number) {
    if (colour === this.#tint) return;
    this.#tint = colour;
    for (const glyph of this.#glyphs) glyph.tint = colour;
  }

  #glyph(at: number): PixiSprite {
    let glyph = this.#glyphs[at];
    if (!glyph) {
      glyph = display!.sprite();
      glyph.tint = this.#tint;
      this.#glyphs.push(glyph);
      this.view!.addChild(glyph);
    }
    return glyph;
  }

  protected override resized(): void {
    if (!this.view) return;
    const text = this.#text;
    const { advance, pad, blank } = this.#sheet;
    let x = -this.anchorX * this.width - pad;
    const y = (this.anchorY - 1) * this.#size - pad;
    for (let i = 0; i < text.length; i++) {
      this.#glyph(i).position.set(x, y);
      x += advance[placeOf(text, i)];
    }
    this.#swap();
    // Letters that are left over stay in the tree: taking them out would rebuild the whole group.
    for (let i = text.length; i < this.#shown; i++) this.#glyphs[i].texture = blank!;
    this.#shown = text.length;
  }
}
