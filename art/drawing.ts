import { INK, type Stop } from './palette.ts';

/** Collects shapes and their gradients. `toString` returns them as an SVG picture. */
export class Drawing {
  readonly width: number;
  readonly height: number;
  #defs = '';
  #body = '';
  static #count = 0;

  constructor(width: number, height: number) {
    this.width = width;
    this.height = height;
  }

  add(...shapes: string[]): this {
    this.#body += shapes.join('');
    return this;
  }

  #define(tag: string, attributes: string, stops: readonly Stop[]): string {
    const id = `d${++Drawing.#count}`;
    const content = stops
      .map((stop, i): readonly [number, string, number?] =>
        typeof stop === 'string' ? [i / (stops.length - 1), stop] : stop,
      )
      .map(([at, colour, opacity = 1]) => `<stop offset="${at}" stop-color="${colour}" stop-opacity="${opacity}"/>`);
    this.#defs += `<${tag} id="${id}" ${attributes}>${content.join('')}</${tag}>`;
    return `url(#${id})`;
  }

  /** A gradient from the top to the bottom of a shape. */
  vertical(...colours: Stop[]): string {
    return this.#define('linearGradient', 'x1="0" y1="0" x2="0" y2="1"', colours);
  }

  /** A gradient from the left to the right of a shape. */
  horizontal(...colours: Stop[]): string {
    return this.#define('linearGradient', 'x1="0" y1="0" x2="1" y2="0"', colours);
  }

  /** A gradient between two heights of the picture. Several shapes can share it without a break. */
  verticalBetween(top: number, bottom: number, ...colours: Stop[]): string {
    return this.#define(
      'linearGradient',
      `gradientUnits="userSpaceOnUse" x1="0" y1="${top}" x2="0" y2="${bottom}"`,
      colours,
    );
  }

  /** A gradient from a point outwards, for round shapes. `x` and `y` are fractions of the shape's size. */
  radial(x: number, y: number, ...colours: Stop[]): string {
    return this.#define('radialGradient', `cx="${x}" cy="${y}" r=".78"`, colours);
  }

  /** A gradient that fades out around the middle of a shape. */
  glow(colour: string, strength = 0.9): string {
    return this.#define('radialGradient', 'cx=".5" cy=".5" r=".5"', [
      [0, colour, strength],
      [0.45, colour, strength * 0.55],
      [1, colour, 0],
    ]);
  }

  /** A gradient from a point of the picture outwards, for beams of light. It doesn't depend on the shape. */
  radialAt(x: number, y: number, reach: number, ...colours: Stop[]): string {
    return this.#define('radialGradient', `gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="${reach}"`, colours);
  }

  /** Returns the content as a group, to place it in another drawing. */
  group(transform = ''): string {
    return `<g transform="${transform}"><defs>${this.#defs}</defs>${this.#body}</g>`;
  }

  toString(): string {
    return renumbered(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${this.width}" height="${this.height}" ` +
        `viewBox="0 0 ${this.width} ${this.height}"><defs>${this.#defs}</defs>${this.#body}</svg>`,
    );
  }
}

/** Renumbers the gradient ids of a picture. Equal pictures then have equal texts, whatever was drawn before them. */
function renumbered(svg: string): string {
  const names = new Map<string, string>();
  return svg.replace(/(\bid="|url\(#)([^")]+)/g, (_, before: string, name: string) => {
    const short = names.get(name) ?? `i${names.size}`;
    names.set(name, short);
    return before + short;
  });
}

const outlineAttributes = (width: number) =>
  width ? ` stroke="${INK}" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="round"` : '';

/** Basic shapes as SVG texts. `outline` is the width of the dark outline, `extra` adds attributes. */
export const circle = (x: number, y: number, r: number, fill: string, outline = 0, extra = '') =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"${outlineAttributes(outline)} ${extra}/>`;
export const ellipse = (x: number, y: number, rx: number, ry: number, fill: string, outline = 0, extra = '') =>
  `<ellipse cx="${x}" cy="${y}" rx="${rx}" ry="${ry}" fill="${fill}"${outlineAttributes(outline)} ${extra}/>`;
export const box = (x: number, y: number, w: number, h: number, r: number, fill: string, outline = 0, extra = '') =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${fill}"${outlineAttributes(outline)} ${extra}/>`;
export const path = (d: string, fill: string, outline = 0, extra = '') =>
  `<path d="${d}" fill="${fill}"${outlineAttributes(outline)} ${extra}/>`;
/** An open line without an outline. */
export const stroke = (d: string, colour: string, width: number, opacity = 1) =>
  path(d, 'none', 0, `stroke="${colour}" stroke-width="${width}" stroke-linecap="round" opacity="${opacity}"`);
/** A frame without a fill. */
export const frame = (
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
  colour: string,
  width: number,
  opacity = 1,
) => box(x, y, w, h, r, 'none', 0, `stroke="${colour}" stroke-width="${width}" stroke-opacity="${opacity}"`);

/** Returns the path of a star whose first point is at the top. With equal radii it is a regular polygon. */
export function star(x: number, y: number, outer: number, inner: number, points: number): string {
  const corners = Array.from({ length: points * 2 }, (_, i) => {
    const angle = (i * Math.PI) / points - Math.PI / 2;
    const r = i % 2 ? inner : outer;
    return `${(x + r * Math.cos(angle)).toFixed(1)} ${(y + r * Math.sin(angle)).toFixed(1)}`;
  });
  return `M${corners.join('L')}Z`;
}

/** Mirrors a shape at a vertical axis. */
export const mirrored = (shape: string, axis = 64) =>
  `<g transform="translate(${axis * 2} 0) scale(-1 1)">${shape}</g>`;
/** Returns a shape together with its mirror image. */
export const pair = (shape: string, axis = 64) => shape + mirrored(shape, axis);
