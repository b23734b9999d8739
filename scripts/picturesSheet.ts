import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { Resvg } from '@resvg/resvg-js';
import sharp from 'sharp';
import subsetFont from 'subset-font';
import type { AtlasData } from '../src/engine/atlas.ts';

const BACKGROUNDS = ['#9BDB72', '#F7DDA0', '#2C3A78'];
const WIDTH = 1500;
const LABEL_FONT = 'node_modules/@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2';

/**
 * Writes overviews of all pictures, grouped by the first part of their names. Each picture is shown at full size on
 * blue, and at half size on grass, sand and blue.
 */
export async function writeSheets(bundles: string, folder: string): Promise<void> {
  mkdirSync(folder, { recursive: true });
  const letters = Array.from({ length: 95 }, (_, i) => String.fromCharCode(32 + i)).join('');
  const font = `${folder}/label.ttf`;
  writeFileSync(font, await subsetFont(readFileSync(LABEL_FONT), letters, { targetFormat: 'truetype' }));

  for (const bundle of readdirSync(bundles)) {
    const atlas: AtlasData = JSON.parse(readFileSync(`${bundles}/${bundle}/${bundle}.json`, 'utf8'));
    const pages = await Promise.all(
      atlas.pages.map((page) =>
        sharp(`${bundles}/${bundle}/${page}`).ensureAlpha().raw().toBuffer({ resolveWithObject: true }),
      ),
    );
    const groups = new Map<string, string[]>();
    for (const name of Object.keys(atlas.frames)) {
      const group = /^\d/.test(name) ? 'cannons' : name.split('/')[0];
      groups.set(group, [...(groups.get(group) ?? []), name]);
    }
    for (const [group, names] of groups) {
      let [x, y, lineHeight] = [0, 0, 0];
      const shapes: string[] = [];
      for (const name of names.sort()) {
        const [page, left, top, width, height, , , fullWidth, fullHeight, density] = atlas.frames[name];
        const { data, info } = pages[page];
        const raw = { width: info.width, height: info.height, channels: 4 as const };
        const png = await sharp(data, { raw }).extract({ left, top, width, height }).png().toBuffer();
        const shrink = Math.min(1, 300 / Math.max(fullWidth / density, fullHeight / density));
        const [w, h] = [(width / density) * shrink, (height / density) * shrink];
        const cell = { width: Math.max(w + w / 2, 70) + 24, height: Math.max(h, (h / 2 + 6) * 3) + 30 };
        if (x + cell.width > WIDTH) [x, y, lineHeight] = [0, y + lineHeight, 0];
        const image = (atX: number, atY: number, scale: number) =>
          `<image x="${atX}" y="${atY}" width="${w * scale}" height="${h * scale}" href="data:image/png;base64,${png.toString('base64')}"/>`;
        shapes.push(
          `<text x="${x + 8}" y="${y + 18}" font-size="13" fill="#fff">${name}</text>`,
          image(x + 8, y + 24, 1),
          ...BACKGROUNDS.map((colour, i) => {
            const top = y + 24 + i * (h / 2 + 6);
            return `<rect x="${x + w + 12}" y="${top}" width="${w / 2 + 6}" height="${h / 2 + 6}" fill="${colour}"/>${image(x + w + 15, top + 3, 0.5)}`;
          }),
        );
        x += cell.width;
        lineHeight = Math.max(lineHeight, cell.height);
      }
      const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${y + lineHeight}"><rect width="100%" height="100%" fill="#4A5BA8"/>${shapes.join('')}</svg>`;
      const png = new Resvg(svg, {
        font: { fontFiles: [font], loadSystemFonts: false, defaultFontFamily: 'Lilita One' },
      })
        .render()
        .asPng();
      writeFileSync(`${folder}/${bundle}-${group}.png`, png);
    }
  }
}
