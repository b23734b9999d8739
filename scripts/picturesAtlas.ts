import { existsSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { MaxRectsPacker } from 'maxrects-packer/dist/maxrects-packer.mjs';
import sharp from 'sharp';
import type { Borders, Bundle, Picture } from '../art/bundle.ts';
import { START_BUNDLES } from '../src/core/startBundles.ts';
import type { AtlasData } from '../src/engine/atlas.ts';
import { hashOf } from './buildCache.ts';
import { type Bitmap, blank, paste, render, visiblePart } from './picturesBitmap.ts';

/** A picture and its place in the atlas. Several names can share it. */
interface Stamp {
  names: string[];
  picture: Picture;
  bitmap: Bitmap;
  part: Borders;
  /** Number of times that the border pixels are repeated on every side. */
  repeat: number;
  exact: boolean;
  x: number;
  y: number;
  width: number;
  height: number;
}

const PAGE = 2048;
const PADDING = 4;
/** Lossless, for pictures that are stretched or tiled: compression errors would be visible as streaks there. */
const EXACT = { lossless: true, effort: 5 };
const LOSSY = { quality: 84, alphaQuality: 90, smartSubsample: true, effort: 5 };
/** For the pages that have to load before the start button appears: small files are more important than quality. */
const AWAITED = { quality: 73, alphaQuality: 75, smartSubsample: true, effort: 6 };

/** Renders all pictures of a bundle. Identical pictures are rendered once. */
async function stampsOf(bundle: Bundle): Promise<Stamp[]> {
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
      const exact = Boolean(picture.tile || picture.borders);
      const part: Borders = exact ? [0, 0, bitmap.width, bitmap.height] : visiblePart(bitmap);
      const repeat = picture.tile ? 2 : 0;
      const [width, height] = [part[2] - part[0] + 2 * repeat, part[3] - part[1] + 2 * repeat];
      if (Math.max(width, height) > PAGE) throw new Error(`${names[0]} is larger than a page`);
      return { names, picture, bitmap, part, repeat, exact, x: 0, y: 0, width, height };
    }),
  );
}

interface Page {
  bitmap: Bitmap;
  stamps: Stamp[];
  format: typeof EXACT | typeof LOSSY | typeof AWAITED;
}

function pack(stamps: Stamp[], format: Page['format']): Page[] {
  const packer = new MaxRectsPacker<Stamp>(PAGE, PAGE, PADDING, { smart: true, pot: false, square: false });
  packer.addArray(stamps);
  return packer.bins.map((bin) => {
    const bitmap = blank(bin.width, bin.height);
    for (const { bitmap: picture, part, repeat, x, y } of bin.rects)
      paste(bitmap, picture, part, x + repeat, y + repeat, repeat);
    return { bitmap, stamps: bin.rects, format };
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

/** Writes the atlas of a bundle: its pages and their description. Returns the file names. */
export async function writeAtlas(name: string, bundle: Bundle, folder: string): Promise<string[]> {
  const stamps = await stampsOf(bundle);
  const part = (late: boolean, exact: boolean) =>
    pack(
      stamps.filter((stamp) => Boolean(stamp.picture.late) === late && stamp.exact === exact),
      exact ? EXACT : !late && START_BUNDLES.includes(name) ? AWAITED : LOSSY,
    );
  const first = [...part(false, true), ...part(false, false)];
  const pages = [...first, ...part(true, true), ...part(true, false)];

  const frames: AtlasData['frames'] = {};
  const slices: NonNullable<AtlasData['slices']> = {};
  for (const [index, page] of pages.entries()) {
    for (const { names, picture, bitmap, part, repeat, x, y } of page.stamps) {
      const [left, top, right, bottom] = part;
      const place = [index, x + repeat, y + repeat, right - left, bottom - top] as const;
      for (const each of names) {
        frames[each] = [...place, left, top, bitmap.width, bitmap.height, picture.density];
        if (picture.borders)
          slices[each] = picture.borders.map((border) => Math.round(border * picture.density)) as Borders;
      }
    }
  }

  mkdirSync(folder, { recursive: true });
  const files = await Promise.all(pages.map((page) => writePage(folder, name, page)));
  const exact = pages.flatMap(({ format }, index) => (format === EXACT ? index : []));
  const data: AtlasData = {
    pages: files,
    exact,
    ...(first.length < pages.length && { late: first.length }),
    frames,
    slices,
  };
  writeFileSync(`${folder}/${name}.json`, JSON.stringify(data));
  const current = [...files, `${name}.json`];
  for (const file of readdirSync(folder)) if (!current.includes(file)) rmSync(`${folder}/${file}`);
  return current;
}
