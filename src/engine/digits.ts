import type { Sprite as PixiSprite, Texture } from 'pixi.js';
import { after } from './clock.ts';
import { display } from './display.ts';
import { Node } from './node.ts';
import { type Block, drawBlock, measureBlock } from './painter.ts';
import type { Run, TextStyle } from './textStyle.ts';

const CHARACTERS = '0123456789abcdefghijklmnopqrstuvwxyz+-.:/%∞';

/**
 * Returns the index of a character in the look-up tables: its character code. "∞" is the only one beyond ASCII and uses
 * the last index.
 */
const tableIndex = (text: string, position: number): number => Math.min(text.charCodeAt(position), 127);

/** Size of letters relative to digits. At full size, an "l" would look like a 1. */
const LETTER_SCALE = 0.82;

/** The measured characters of one text style. */
interface Sheet {
  /** In the order of `CHARACTERS`. */
  blocks: Block[];
  /** Width of each character, by `tableIndex`. */
  advance: number[];
  /** Space around each character for outline and shadow. */
  pad: number;
  /** Painted when the first number in this style is shown. */
  glyphs: Glyphs | undefined;
}

interface Glyphs {
  /** By `tableIndex`. */
  textures: Texture[];
  /** An empty texture from the same source. One from another source would make PixiJS rebuild the render group. */
  blank: Texture;
}

const sheets = new Map<string, Sheet>();

const runsOf = (style: TextStyle): Run[] => {
  const small = { ...style, size: style.size * LETTER_SCALE };
  return [...CHARACTERS].map((text) => ({ text, style: text >= 'a' && text <= 'z' ? small : style }));
};

function sheetOf(style: TextStyle): Sheet {
  const key = JSON.stringify(style);
  const known = sheets.get(key);
  if (known) return known;
  const blocks = runsOf(style).map((run) => measureBlock([[run]], style));
  const advance = new Array(128).fill(0);
  blocks.forEach(({ width }, i) => {
    // All digits are as wide as the 0, so that a changing number does not jitter.
    advance[tableIndex(CHARACTERS, i)] = CHARACTERS[i] <= '9' && CHARACTERS[i] >= '0' ? blocks[0].width : width;
  });
  const sheet: Sheet = { blocks, advance, pad: blocks[0].pad, glyphs: undefined };
  sheets.set(key, sheet);
  return sheet;
}

/** Pixels between two characters, so that they don't bleed into each other. */
const GAP = 2;

/** Paints all characters of a style side by side and cuts the result into textures. */
function paintGlyphs({ blocks, advance, pad }: Sheet): Glyphs {
  const { density } = display!;
  const widths = blocks.map((_, i) => Math.ceil((advance[tableIndex(CHARACTERS, i)] + pad * 2) * density));
  const canvas = new OffscreenCanvas(
    widths.reduce((sum, width) => sum + width + GAP, GAP),
    Math.ceil((blocks[0].height + pad * 2) * density),
  );
  const context = canvas.getContext('2d')!;
  const whole = display!.canvasTexture(canvas, density);
  const textures: Texture[] = [];
  let x = GAP;
  blocks.forEach((block, i) => {
    const index = tableIndex(CHARACTERS, i);
    context.setTransform(density, 0, 0, density, x, 0);
    drawBlock(context, block, advance[index], 'center');
    textures[index] = display!.subTexture(whole, x, widths[i], density);
    x += widths[i] + GAP;
  });
  return { textures, blank: display!.subTexture(whole, 0, 1, density) };
}

function glyphsOf(sheet: Sheet): Glyphs {
  sheet.glyphs ??= paintGlyphs(sheet);
  return sheet.glyphs;
}

/** Delay between two styles, in seconds, so that the painting causes no visible stutter. */
const PREPARE_INTERVAL = 0.5;

/** Paints the characters of styles that will be needed soon, one style after the other. */
export function prepareDigits(styles: readonly TextStyle[]): void {
  if (!display) return;
  for (const [index, style] of styles.entries()) after(PREPARE_INTERVAL * (index + 1), () => glyphsOf(sheetOf(style)));
}

/**
 * A number that may change many times a second: one sprite per character, and only their textures are swapped. Choose a
 * white style if the number will be tinted.
 */
export class Digits extends Node {
  #text = '';
  #sheet: Sheet;
  #lineHeight: number;
  #sprites: PixiSprite[] = [];
  #visibleCount = 0;
  #tint = 0xffffff;

  constructor(text: string | number, style: TextStyle, anchorX = 0.5) {
    super();
    this.#sheet = sheetOf(style);
    this.#lineHeight = style.size * (style.lineHeight ?? 1.25);
    this.height = this.#lineHeight;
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
    for (let i = 0; i < text.length; i++) width += advance[tableIndex(text, i)];
    if (width !== this.width) this.width = width;
    else if (this.view) this.#updateTextures();
  }

  /** Replaces the textures; all characters keep their positions. */
  #updateTextures(): void {
    if (!this.#text) return;
    const { textures, blank } = glyphsOf(this.#sheet);
    for (let i = 0; i < this.#text.length; i++) {
      this.#spriteAt(i).texture = textures[tableIndex(this.#text, i)] ?? blank;
    }
  }

  get tint(): number {
    return this.#tint;
  }
  set tint(colour: number) {
    if (colour === this.#tint) return;
    this.#tint = colour;
    for (const sprite of this.#sprites) sprite.tint = colour;
  }

  /** Returns the sprite of a character, and creates it when the text gets longer. */
  #spriteAt(index: number): PixiSprite {
    let sprite = this.#sprites[index];
    if (!sprite) {
      sprite = display!.createSprite();
      sprite.tint = this.#tint;
      this.#sprites.push(sprite);
      this.view!.addChild(sprite);
    }
    return sprite;
  }

  protected override resized(): void {
    if (!this.view) return;
    const text = this.#text;
    const { advance, pad } = this.#sheet;
    let x = -this.anchorX * this.width - pad;
    const y = (this.anchorY - 1) * this.#lineHeight - pad;
    for (let i = 0; i < text.length; i++) {
      this.#spriteAt(i).position.set(x, y);
      x += advance[tableIndex(text, i)];
    }
    this.#updateTextures();
    // Blank the unused characters instead of removing them, which would rebuild the whole render group.
    for (let i = text.length; i < this.#visibleCount; i++) this.#sprites[i].texture = glyphsOf(this.#sheet).blank;
    this.#visibleCount = text.length;
  }
}
