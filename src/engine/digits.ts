import type { Sprite as PixiSprite, Texture } from 'pixi.js';
import { after } from './clock.ts';
import { display } from './display.ts';
import { Node } from './node.ts';
import { type Block, measure, write } from './painter.ts';
import type { Run, TextStyle } from './textStyle.ts';

const LETTERS = '0123456789abcdefghijklmnopqrstuvwxyz+-.:/%∞';

/**
 * Index of a character in the look-up tables: its character code. "∞" is the only one beyond ASCII and uses the last
 * index.
 */
const placeOf = (text: string, at: number): number => Math.min(text.charCodeAt(at), 127);

/** Size of letters relative to digits. At full size, an "l" would look like a 1. */
const UNIT_SIZE = 0.82;

/** The measured characters of one text style. */
interface Sheet {
  /** Width of each character, by `placeOf`. */
  blocks: Block[];
  advance: number[];
  pad: number;
  /** Their textures, painted when the first number in this style is shown. */
  letters: Letters | undefined;
}

interface Letters {
  textures: Texture[];
  /**
   * An empty texture from the same source. One from another source would make PixiJS rebuild the whole render group.
   */
  blank: Texture;
}

const sheets = new Map<string, Sheet>();

const runsOf = (style: TextStyle): Run[] => {
  const small = { ...style, size: style.size * UNIT_SIZE };
  return [...LETTERS].map((text) => ({ text, style: text >= 'a' && text <= 'z' ? small : style }));
};

function sheetOf(style: TextStyle): Sheet {
  const key = JSON.stringify(style);
  const known = sheets.get(key);
  if (known) return known;
  const blocks = runsOf(style).map((run) => measure([[run]], style));
  const advance = new Array(128).fill(0);
  blocks.forEach(({ width }, i) => {
    // All digits are as wide as the 0, so that a changing number does not jitter.
    advance[placeOf(LETTERS, i)] = LETTERS[i] <= '9' && LETTERS[i] >= '0' ? blocks[0].width : width;
  });
  const sheet: Sheet = { blocks, advance, pad: blocks[0].pad, letters: undefined };
  sheets.set(key, sheet);
  return sheet;
}

const GAP = 2;

/** Paints all characters of a style side by side and cuts the result into textures. */
function paintLetters({ blocks, advance, pad }: Sheet): Letters {
  const { density } = display!;
  const widths = blocks.map((_, i) => Math.ceil((advance[placeOf(LETTERS, i)] + pad * 2) * density));
  const canvas = new OffscreenCanvas(
    widths.reduce((sum, width) => sum + width + GAP, GAP),
    Math.ceil((blocks[0].height + pad * 2) * density),
  );
  const context = canvas.getContext('2d')!;
  const whole = display!.painted(canvas, density);
  const textures: Texture[] = [];
  let x = GAP;
  blocks.forEach((block, i) => {
    const place = placeOf(LETTERS, i);
    context.setTransform(density, 0, 0, density, x, 0);
    write(context, block, advance[place], 'center');
    textures[place] = display!.part(whole, x, widths[i], density);
    x += widths[i] + GAP;
  });
  return { textures, blank: display!.part(whole, 0, 1, density) };
}

function lettersOf(sheet: Sheet): Letters {
  sheet.letters ??= paintLetters(sheet);
  return sheet.letters;
}

/** Delay between two styles, in seconds, so that the painting causes no visible stutter. */
const APART = 0.5;

/** Paints the characters of styles that will be needed soon, one style after the other. */
export function prepareDigits(styles: readonly TextStyle[]): void {
  if (!display) return;
  for (const [at, style] of styles.entries()) after(APART * (at + 1), () => lettersOf(sheetOf(style)));
}

/**
 * A number that may change many times a second: one sprite per character, and only their textures are swapped. Choose a
 * white style if the number will be tinted.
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

  /** Replaces the textures; all characters keep their positions. */
  #swap(): void {
    if (!this.#text) return;
    const { textures, blank } = lettersOf(this.#sheet);
    for (let i = 0; i < this.#text.length; i++) {
      this.#glyph(i).texture = textures[placeOf(this.#text, i)] ?? blank;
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
    const { advance, pad } = this.#sheet;
    let x = -this.anchorX * this.width - pad;
    const y = (this.anchorY - 1) * this.#size - pad;
    for (let i = 0; i < text.length; i++) {
      this.#glyph(i).position.set(x, y);
      x += advance[placeOf(text, i)];
    }
    this.#swap();
    // Blank the unused characters instead of removing them, which would rebuild the whole render group.
    for (let i = text.length; i < this.#shown; i++) this.#glyphs[i].texture = lettersOf(this.#sheet).blank;
    this.#shown = text.length;
  }
}
