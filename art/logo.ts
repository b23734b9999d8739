/*
 * Builds the title from letter outlines: silhouettes of the whole title are stacked from wide to
 * narrow, then the glossy letters go on top. One table places the letters, and the silhouettes and
 * faces use the same transform from it, so they stay aligned when an entry changes.
 */
import { box, Drawing, path, star } from './drawing.ts';
import { INK, PAINT, type PaintName } from './palette.ts';

/** Outlines of the title's letters on a square of 100, taken from ZCOOL KuaiLe; the baseline is y = 0. */
const LETTER = {
  嘟: 'M57.2-62.1L47.9-62.7L46.3-49.8L46.7-49.8L54.6-60.6L62.2-55L59-50.7L60.6-50.8L61.2-41.4L51.8-40.7L45.3-31.8L58.5-33.6L63.8-28.9L63 .1L58.6 4.7L36.2 6.2L31.1 1.7L30.8-9.1L30.4-11.3L23.7-2.1L16.1-7.8L39.5-39.9L27.1-39.1L26.5-48.5L36.8-49.2L38.4-63.3L30.5-63.8L31.1-73.3L39.5-72.7L40.2-78.1L49.6-77L49-72.1L57.7-71.5ZM67.1 5L63.5-71.5L68.6-76.4L89.8-74.4L93.8-68.3L83.7-38L90.7-13.9L88.1-8.3L80.6-5L77-13.8L80.5-15.3L74.6-35.5L76.5 4.6ZM73.1-66.5L74.3-39.9L83-65.6ZM9.5-15.8L3.8-19.8L-1.8-57.8L2.5-63.1L19.5-64.8L24.6-60L23.7-22.4L20-17.9ZM8.3-54.3L12.5-26L14.3-26.4L15.1-54.9ZM39.8-21.6L40-15.4L51.2-17.4L52.8-8L40.4-5.9L40.5-3.5L53.7-4.4L54.2-23.6Z',
  守: 'M9-44.7L6.1-58.7L10.5-64.4L41.7-66L37.9-74.1L46.4-78.1L51.8-66.6L81-68.1L85.9-62.7L83.5-46.2L74.2-47.6L75.7-58.5L16.5-55.2L18.2-46.6ZM80.4-29.4L67.9-29.7L67 1.8L61.1 6.1L38.2 .1L40.6-9L57.7-4.5L58.4-30L13.1-31.4L13.4-40.7L58.7-39.5L59.1-52.4L68.6-52L68.2-39.2L80.6-38.9ZM25.1-3.4L18.2-23.9L27.2-26.9L34.1-6.4Z',
  殿: 'M10.9 5.6L1.4 4.8L8.4-76.5L17.8-75.7L17.5-72.6L42.3-79L48.3-74L46.4-51.4L41.9-47L15.3-45.9ZM52.2-42.5L47.5-50.9L53.5-54.1L53.3-72.7L58.7-77.5L80.8-74.9L85-70L84.4-56.5L89.2-57.2L90.7-47.9L80.2-46.2L74.8-51.1L75.3-66L62.9-67.4L63-51.2L60.5-47.1ZM38.3-68.1L16.7-62.6L16.1-55.4L37.3-56.2ZM48.8-29.4L44.2-29.7L43-22.2L47.2-22.6L48-13.1L39.8-12.3L50.4 1.1L42.9 7L31.5-7.6L37.4-12.1L31.7-11.6L23.4 7.1L14.7 3.3L20.9-10.7L14.9-10.2L14.2-19.7L20.4-20.2L20.4-31.1L16.7-31.4L17.2-40.9L20.4-40.7L20.4-45.2L29.9-45.2L29.9-40.1L36.1-39.7L36.8-44.4L46.2-43L45.6-39.1L49.4-38.9ZM58.2 6.6L50.7 .6L61.1-12.5L51.4-21.9L57.9-28.7L67-19.9L75.5-30.6L56-34L57.7-43.4L85.2-38.6L88-31L74-13.3L86.4-1.6L79.9 5.3L68.1-5.9ZM29.9-30.5L29.9-21.1L33.3-21.4L34.6-30.2Z',
};

/** The title's letters: [letter, left edge, baseline, scale, turn, paint, added weight]. */
type Part = [keyof typeof LETTER, number, number, number, number, PaintName, number];
/**
 * The added weight is a stroke width in the letter's own units, so the scale multiplies it: 4 x
 * 2.65 = 10.6 for 守, which is 5.3 on each side.
 */
const TITLE: Part[] = [
  ['嘟', 104, 196, 1.95, -8, 'yellow', 0.6],
  ['嘟', 304, 184, 1.95, 6, 'yellow', 0.6],
  ['守', 60, 424, 2.65, -4, 'white', 4],
  ['殿', 304, 416, 2.65, 4, 'white', 1.5],
];

/**
 * SVG applies the last transform first: the letter is scaled, then turned around its origin on the
 * baseline, then moved to (x, y).
 */
const place = ([, x, y, scale, turn]: Part) => `translate(${x} ${y}) rotate(${turn}) scale(${scale})`;
const grown = (outline: string, colour: string, width: number, drop = 0) =>
  `<path d="${outline}" fill="${colour}" stroke="${colour}" stroke-width="${width}" stroke-linejoin="round" transform="translate(0 ${drop})"/>`;

/** All letters in one colour, grown by half of `width` on every side and moved down by `drop`. */
const silhouette = (colour: string, width: number, drop = 0) =>
  TITLE.map(
    (part) => `<g transform="${place(part)}">${grown(LETTER[part[0]], colour, width / part[3], drop / part[3])}</g>`,
  ).join('');

/** Draws a letter on a dark background, with a dark side and a glossy face. */
function letter(d: Drawing, part: Part): string {
  const [character, , , , , paint, weight] = part;
  const [light, mid, dark] = PAINT[paint];
  // The gradient spans -78 to 6 because the letters stand above the baseline, where y is negative.
  const face =
    paint === 'white'
      ? d.verticalBetween(-78, 6, '#FFFFFF', [0.5, '#FFF9E8'], '#FFD071')
      : d.verticalBetween(-78, 6, '#FFFBD0', light, [0.55, mid], '#F58A1C');
  // The ink box closes gaps in the middle of the letter. The dark copy, 2.6 letter units lower,
  // has to come before the face, or it would cover it.
  return (
    `<g transform="${place(part)}">${box(18, -60, 56, 56, 8, INK)}` +
    `${grown(LETTER[character], dark, weight, 2.6)}${grown(LETTER[character], face, weight)}</g>`
  );
}

/** The game's title, 620 x 500. */
export function logo(): Drawing {
  const d = new Drawing(620, 500);
  const gleam = (x: number, y: number, r: number) => path(star(x, y, r, r * 0.22, 4), '#fff');
  // Each narrower silhouette leaves a rim of the one before: 47 on 57 shows (57 - 47) / 2 = 5
  // units. In the reverse order the wide ones would hide the rest. The copies moved down by 14 and
  // 9 give the plate its thickness. Each layer holds all the letters, so their outlines merge
  // instead of one letter's rims cutting across its neighbour.
  d.add(
    silhouette(INK, 69, 14),
    silhouette(PAINT.honey[2], 57, 9),
    silhouette(PAINT.honey[1], 57),
    silhouette(PAINT.gold[0], 47),
    silhouette(PAINT.honey[1], 40, 1),
    silhouette(INK, 32, 4),
    silhouette(INK, 32),
    ...TITLE.map((part) => letter(d, part)),
    gleam(96, 60, 26),
    gleam(560, 262, 30),
  );
  return d;
}
