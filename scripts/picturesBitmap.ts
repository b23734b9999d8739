import { renderAsync } from '@resvg/resvg-js';

/** An image with four bytes per pixel: red, green, blue and alpha. The colours aren't premultiplied by alpha. */
export interface Bitmap {
  width: number;
  height: number;
  data: Buffer;
}

/** Creates a transparent bitmap. */
export const blank = (width: number, height: number): Bitmap => ({
  width,
  height,
  data: Buffer.alloc(width * height * 4),
});

/** Renders an SVG picture. `density` is the number of pixels per unit. */
export async function render(svg: string, density: number): Promise<Bitmap> {
  const image = await renderAsync(svg, { font: { loadSystemFonts: false }, fitTo: { mode: 'zoom', value: density } });
  const data = image.pixels;
  // The renderer premultiplies the colours by alpha.
  for (let i = 0; i < data.length; i += 4) {
    const alpha = data[i + 3];
    if (alpha === 0 || alpha === 255) continue;
    for (let c = i; c < i + 3; c++) data[c] = Math.min(255, Math.round((data[c] * 255) / alpha));
  }
  return { width: image.width, height: image.height, data };
}

/** Returns the bounds of all pixels that aren't fully transparent: left, top, right, bottom. */
export function visiblePart({ width, height, data }: Bitmap): [number, number, number, number] {
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      if (data[(y * width + x) * 4 + 3] === 0) continue;
      if (x < left) left = x;
      if (x >= right) right = x + 1;
      if (y < top) top = y;
      bottom = y + 1;
    }
  }
  return right ? [left, top, right, bottom] : [0, 0, 1, 1];
}

/** Copies a part of a picture to (x, y) and repeats its border pixels `bleed` times on every side. */
export function copyPart(
  onto: Bitmap,
  from: Bitmap,
  [left, top, right, bottom]: [number, number, number, number],
  x: number,
  y: number,
  bleed = 0,
): void {
  const clamp = (value: number, low: number, high: number) => Math.min(high - 1, Math.max(low, value));
  for (let row = -bleed; row < bottom - top + bleed; row++) {
    const source = clamp(top + row, top, bottom) * from.width;
    const target = (y + row) * onto.width + x;
    from.data.copy(onto.data, target * 4, (source + left) * 4, (source + right) * 4);
    for (let i = 1; i <= bleed; i++) {
      from.data.copy(onto.data, (target - i) * 4, (source + left) * 4, (source + left + 1) * 4);
      from.data.copy(onto.data, (target + right - left - 1 + i) * 4, (source + right - 1) * 4, (source + right) * 4);
    }
  }
}
