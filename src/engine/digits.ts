import type { Container, Sprite as PixiSprite, Texture } from 'pixi.js';
import { display } from './display.ts';
import { Node } from './node.ts';
import { measure, paint, widthOf } from './painter.ts';
import type { TextStyle } from './textStyle.ts';

const LETTERS = '0123456789abcdefghijklmnopqrstuvwxyz+-.:/%x∞';

interface Sheet {
  textures: Map<string, Texture>;
  advance: Map<string, number>;
  pad: number;
}

const sheets = new Map<string, Sheet>();

/** All letters of a style, painted once side by side. */
function sheetOf(style: TextStyle): Sheet {
  const key = JSON.stringify(style);
  let sheet = sheets.get(key);
  if (sheet) return sheet;
  const advance = new Map([...LETTERS].map((letter) => [letter, widthOf(letter, style)]));
  const textures = new Map<string, Texture>();
  const { pad, height } = measure([[{ text: '0', style }]], style);
  if (display) {
    const { density } = display;
    const cells = [...LETTERS].map((letter) => {
      const block = measure([[{ text: letter, style }]], style);
      return { letter, picture: paint(block, block.width, 'left', density) };
    });
    const canvas = new OffscreenCanvas(
      cells.reduce((sum, { picture }) => sum + picture.width + 2, 0),
      Math.ceil((height + pad * 2) * density),
    );
    const context = canvas.getContext('2d')!;
    const whole = display.painted(canvas, density);
    let x = 0;
    for (const { letter, picture } of cells) {
      context.drawImage(picture, x, 0);
      textures.set(letter, display.part(whole, x, picture.width, density));
      x += picture.width + 2;
    }
  }
  sheet = { textures, advance, pad };
  sheets.set(key, sheet);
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
    let width = 0;
    for (let i = 0; i < text.length; i++) width += this.#sheet.advance.get(text[i]!) ?? 0;
    this.width = width;
    this.#draw();
  }

  get tint(): number {
    return this.#tint;
  }
  set tint(colour: number) {
    if (colour === this.#tint) return;
    this.#tint = colour;
    for (const glyph of this.#glyphs) glyph.tint = colour;
  }

  protected override resized(): void {
    this.#draw();
  }

  #draw(): void {
    const view = this.view as Container | undefined;
    if (!view || !display) return;
    const { textures, advance, pad } = this.#sheet;
    let x = -this.anchorX * this.width - pad;
    const y = (this.anchorY - 1) * this.#size - pad;
    for (let i = 0; i < this.#text.length; i++) {
      let glyph = this.#glyphs[i];
      if (!glyph) {
        glyph = display.sprite();
        glyph.tint = this.#tint;
        this.#glyphs.push(glyph);
        view.addChild(glyph);
      }
      const letter = this.#text[i]!;
      const texture = textures.get(letter) ?? display.empty;
      if (glyph.texture !== texture) glyph.texture = texture;
      glyph.position.set(x, y);
      x += advance.get(letter) ?? 0;
    }
    // Hidden letters stay in the tree with an empty picture: taking them out would rebuild the whole group.
    for (let i = this.#text.length; i < this.#glyphs.length; i++) this.#glyphs[i]!.texture = display.empty;
  }
}

/** The shadows and outlines of the letters belong to a screen; a new screen paints them anew. */
export function forgetDigits(): void {
  sheets.clear();
}
