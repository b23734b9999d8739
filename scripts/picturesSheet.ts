import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { Resvg } from '@resvg/resvg-js';
import sharp from 'sharp';
import subsetFont from 'subset-font';
import type { AtlasData } from '../src/engine/atlas.ts';

const BACKGROUNDS = ['#9BDB72', '#F7DDA0', '#2C3A78'];
const WIDTH = 1500;
/** Larger pictures are scaled down. */
const MAX_PICTURE_SIZE = 300;
const LABEL_FONT = 'node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2';

interface SheetPicture {
  name: string;
  /** Size on the sheet. */
  width: number;
  height: number;
  /** The picture as a data URL. */
  image: string;
}

/** Cuts all pictures of a bundle out of its pages, and groups them by the first part of their names. */
async function readPictures(folder: string, bundle: string): Promise<Map<string, SheetPicture[]>> {
  const { pages, frames }: AtlasData = JSON.parse(readFileSync(`${folder}/${bundle}.json`, 'utf8'));
  const bitmaps = await Promise.all(
    pages.map((page) => sharp(`${folder}/${page}`).ensureAlpha().raw().toBuffer({ resolveWithObject: true })),
  );
  const groups = new Map<string, SheetPicture[]>();
  for (const name of Object.keys(frames).sort()) {
    const [page, left, top, width, height, , , fullWidth, fullHeight, density] = frames[name];
    const { data, info } = bitmaps[page];
    const raw = { width: info.width, height: info.height, channels: 4 as const };
    const png = await sharp(data, { raw }).extract({ left, top, width, height }).png().toBuffer();
    const scale = Math.min(1 / density, MAX_PICTURE_SIZE / Math.max(fullWidth, fullHeight));
    const group = /^\d/.test(name) ? 'cannons' : name.split('/')[0];
    const image = `data:image/png;base64,${png.toString('base64')}`;
    groups.set(group, [...(groups.get(group) ?? []), { name, width: width * scale, height: height * scale, image }]);
  }
  return groups;
}

/** Draws a picture with its name at (x, y): at full size, and at half size on each background. */
function drawPicture({ name, width, height, image }: SheetPicture, x: number, y: number): string {
  const draw = (left: number, top: number, scale: number) =>
    `<image x="${left}" y="${top}" width="${width * scale}" height="${height * scale}" href="${image}"/>`;
  const samples = BACKGROUNDS.map((colour, i) => {
    const top = y + 24 + i * (height / 2 + 6);
    return (
      `<rect x="${x + width + 12}" y="${top}" width="${width / 2 + 6}" height="${height / 2 + 6}" fill="${colour}"/>` +
      draw(x + width + 15, top + 3, 0.5)
    );
  });
  return `<text x="${x + 8}" y="${y + 18}" font-size="13" fill="#fff">${name}</text>${draw(x + 8, y + 24, 1)}${samples.join('')}`;
}

/** Returns a sheet with pictures in rows, as an SVG. */
function drawSheet(pictures: readonly SheetPicture[]): string {
  let [x, y, rowHeight] = [0, 0, 0];
  const shapes = pictures.map((picture) => {
    const { width, height } = picture;
    const cell = { width: Math.max(width * 1.5, 70) + 24, height: Math.max(height, (height / 2 + 6) * 3) + 30 };
    if (x + cell.width > WIDTH) [x, y, rowHeight] = [0, y + rowHeight, 0];
    const shape = drawPicture(picture, x, y);
    x += cell.width;
    rowHeight = Math.max(rowHeight, cell.height);
    return shape;
  });
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${y + rowHeight}"><rect width="100%" height="100%" fill="#4A5BA8"/>${shapes.join('')}</svg>`;
}

/**
 * Writes contact sheets of all pictures, grouped by the first part of their names. Each picture is shown at full size
 * on blue, and at half size on grass, sand and blue.
 */
export async function writeSheets(bundles: string, folder: string): Promise<void> {
  mkdirSync(folder, { recursive: true });
  const letters = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');
  const fontFile = `${folder}/label.ttf`;
  writeFileSync(fontFile, await subsetFont(readFileSync(LABEL_FONT), letters, { targetFormat: 'truetype' }));
  const font = { fontFiles: [fontFile], loadSystemFonts: false, defaultFontFamily: 'Lilita One' };
  for (const bundle of readdirSync(bundles)) {
    for (const [group, pictures] of await readPictures(`${bundles}/${bundle}`, bundle)) {
      writeFileSync(`${folder}/${bundle}-${group}.png`, new Resvg(drawSheet(pictures), { font }).render().asPng());
    }
  }
}
