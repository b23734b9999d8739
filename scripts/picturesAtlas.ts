import { existsSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { MaxRectsPacker } from 'maxrects-packer/dist/maxrects-packer.mjs';
import sharp from 'sharp';
import type { Borders, Bundle, Picture } from '../art/bundle.ts';
import { START_BUNDLES } from '../src/core/startBundles.ts';
import type { AtlasData } from '../src/engine/atlas.ts';
import { hashOf } from './buildCache.ts';
import { type Bitmap, blank, copyPart, render, visiblePart } from './picturesBitmap.ts';

/** A rendered picture and its place in the atlas. Several names can share it. */
interface PackedPicture {
  names: string[];
  picture: Picture;
  bitmap: Bitmap;
  /** The stored part of the bitmap. Transparent margins are left out, unless the picture is stretched or tiled. */
  part: Borders;
  /** Number of times that the border pixels are repeated on every side. */
  bleed: number;
  lossless: boolean;
  x: number;
  y: number;
  width: number;
  height: number;
}

const PAGE_SIZE = 2048;
const PADDING = 4;
/** For pictures that are stretched or tiled: compression errors would be visible as streaks there. */
const LOSSLESS = { lossless: true, effort: 5 };
const LOSSY = { quality: 84, alphaQuality: 90, smartSubsample: true, effort: 5 };
/** For the pages that have to load before the start button appears: small files are more important than quality. */
const SMALL = { quality: 73, alphaQuality: 75, smartSubsample: true, effort: 6 };

/** Renders all pictures of a bundle. Identical pictures are rendered once. */
async function renderPictures(bundle: Bundle): Promise<PackedPicture[]> {
  const byLook = new Map<string, { names: string[]; picture: Picture; svg: string }>();
  for (const [name, picture] of Object.entries(bundle)) {
    const svg = String(picture.drawing);
    const look = `${picture.density} ${picture.borders} ${picture.tile} ${picture.late} ${svg}`;
    const known = byLook.get(look);
    if (known) known.names.push(name);
    else byLook.set(look, { names: [name], picture, svg });
  }
  return Promise.all(
    [...byLook.values()].map(async ({ names, picture, svg }) => {
      const bitmap = await render(svg, picture.density);
      const lossless = Boolean(picture.tile || picture.borders);
      const part: Borders = lossless ? [0, 0, bitmap.width, bitmap.height] : visiblePart(bitmap);
      const bleed = picture.tile ? 2 : 0;
      const [width, height] = [part[2] - part[0] + 2 * bleed, part[3] - part[1] + 2 * bleed];
      if (Math.max(width, height) > PAGE_SIZE) throw new Error(`${names[0]} is larger than a page`);
      return { names, picture, bitmap, part, bleed, lossless, x: 0, y: 0, width, height };
    }),
  );
}

interface Page {
  bitmap: Bitmap;
  pictures: PackedPicture[];
  format: typeof LOSSLESS | typeof LOSSY | typeof SMALL;
}

/** Packs pictures into as few pages as possible. */
function pack(pictures: PackedPicture[], format: Page['format']): Page[] {
  const options = { smart: true, pot: false, square: false };
  const packer = new MaxRectsPacker<PackedPicture>(PAGE_SIZE, PAGE_SIZE, PADDING, options);
  packer.addArray(pictures);
  return packer.bins.map((bin) => {
    const page = blank(bin.width, bin.height);
    for (const { bitmap, part, bleed, x, y } of bin.rects) copyPart(page, bitmap, part, x + bleed, y + bleed, bleed);
    return { bitmap: page, pictures: bin.rects, format };
  });
}

async function writePage(folder: string, name: string, { bitmap, format }: Page): Promise<string> {
  const file = `${name}-${hashOf(bitmap.data, JSON.stringify(format))}.webp`;
  if (!existsSync(`${folder}/${file}`)) {
    const raw = { width: bitmap.width, height: bitmap.height, channels: 4 as const };
    writeFileSync(`${folder}/${file}`, await sharp(bitmap.data, { raw }).webp(format).toBuffer());
  }
  return file;
}

/** Describes where each picture is on the pages. */
function describePictures(pages: readonly Page[]): Pick<AtlasData, 'frames' | 'slices'> {
  const frames: AtlasData['frames'] = {};
  const slices: NonNullable<AtlasData['slices']> = {};
  for (const [index, { pictures }] of pages.entries()) {
    for (const { names, picture, bitmap, part, bleed, x, y } of pictures) {
      const { density, borders } = picture;
      const [left, top, right, bottom] = part;
      const place = [index, x + bleed, y + bleed, right - left, bottom - top] as const;
      for (const name of names) {
        frames[name] = [...place, left, top, bitmap.width, bitmap.height, density];
        if (borders) slices[name] = borders.map((border) => Math.round(border * density)) as Borders;
      }
    }
  }
  return { frames, slices };
}

/** Writes the atlas of a bundle: its pages and their description. Returns the file names. */
export async function writeAtlas(name: string, bundle: Bundle, folder: string): Promise<string[]> {
  const pictures = await renderPictures(bundle);
  const pagesOf = (late: boolean) => {
    const select = (isLossless: boolean) =>
      pictures.filter(({ picture, lossless }) => Boolean(picture.late) === late && lossless === isLossless);
    const lossy = !late && START_BUNDLES.includes(name) ? SMALL : LOSSY;
    return [...pack(select(true), LOSSLESS), ...pack(select(false), lossy)];
  };
  const firstPages = pagesOf(false);
  const pages = [...firstPages, ...pagesOf(true)];

  mkdirSync(folder, { recursive: true });
  const files = await Promise.all(pages.map((page) => writePage(folder, name, page)));
  const data: AtlasData = {
    pages: files,
    exact: pages.flatMap(({ format }, index) => (format === LOSSLESS ? index : [])),
    ...(firstPages.length < pages.length && { late: firstPages.length }),
    ...describePictures(pages),
  };
  writeFileSync(`${folder}/${name}.json`, JSON.stringify(data));
  const current = [...files, `${name}.json`];
  for (const file of readdirSync(folder)) if (!current.includes(file)) rmSync(`${folder}/${file}`);
  return current;
}
