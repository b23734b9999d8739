import { createRequire } from 'node:module';
import { Drawing } from './drawing.ts';
import { INK } from './palette.ts';

interface IconSet {
  icons: Record<string, { body: string } | undefined>;
  aliases?: Record<string, { parent: string } | undefined>;
}

const set: IconSet = createRequire(import.meta.url)('@iconify-json/fluent-emoji/icons.json');
let nextId = 0;

/** Returns the content of an icon from the icon set, which is 32 x 32. Its gradient ids become unique. */
function iconBody(name: string): string {
  const icon = set.icons[name] ?? set.icons[set.aliases?.[name]?.parent ?? ''];
  if (!icon) throw new Error(`no picture named ${name}`);
  const prefix = `p${++nextId}`;
  return icon.body.replace(/id="([^"]+)"/g, `id="${prefix}$1"`).replace(/url\(#([^)]+)\)/g, `url(#${prefix}$1)`);
}

/**
 * Returns a filter that draws an outline: it blurs the silhouette and cuts it off at a low opacity, so that the line is
 * round and even.
 */
function outlineFilter(id: string, outline: number, scale: number): string {
  const slope = 8.4 * outline; // one soft pixel when rendered at 2 pixels per unit
  const intercept = 0.5 - 0.079 * slope;
  return (
    `<filter id="${id}" x="-20%" y="-20%" width="140%" height="140%" color-interpolation-filters="sRGB">` +
    `<feGaussianBlur in="SourceAlpha" stdDeviation="${((outline * 0.62) / scale).toFixed(2)}"/>` +
    `<feComponentTransfer result="edge"><feFuncA type="linear" slope="${slope}" intercept="${intercept}"/></feComponentTransfer>` +
    `<feFlood flood-color="${INK}"/><feComposite in2="edge" operator="in"/>` +
    '<feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>'
  );
}

/** Returns an icon with the dark outline of the game, centred on (x, y). `flip` mirrors it. */
export function picture(name: string, x: number, y: number, size: number, { outline = 3, flip = false } = {}): string {
  const scale = size / 32;
  const id = `o${++nextId}`;
  const turn = flip ? `translate(${size} 0) scale(-1 1) ` : '';
  return (
    `<g transform="translate(${x - size / 2} ${y - size / 2}) ${turn}scale(${scale})">${outlineFilter(id, outline, scale)}` +
    `<g filter="url(#${id})"><rect width="32" height="32" fill="none"/>${iconBody(name)}</g></g>`
  );
}

/** Returns an icon as a drawing of its own. `size` doesn't include the outline. */
export function icon(name: string, size = 54, outline = 2.5): Drawing {
  const box = size + outline * 4;
  return new Drawing(box, box).add(picture(name, box / 2, box / 2, size, { outline }));
}
