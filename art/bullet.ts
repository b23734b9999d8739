import { box, circle, Drawing, ellipse, path, star } from './drawing.ts';
import { PAINT, type Paint, type PaintName } from './palette.ts';

type Shape = (d: Drawing, paint: Paint) => string;

const ball = (d: Drawing, x: number, y: number, r: number, paint: Paint) =>
  circle(x, y, r, d.radial(0.4, 0.3, '#fff', ...paint), 3.5);

/** Shapes of the shots, centred on the origin and pointing to the right. */
const SHAPES = {
  ball: (d, paint) => ball(d, 0, 0, 11, paint),
  twin: (d, paint) => ball(d, 0, -7.5, 8, paint) + ball(d, 0, 7.5, 8, paint),
  triple: (d, paint) => ball(d, -8, -9, 7, paint) + ball(d, -8, 9, 7, paint) + ball(d, 5, 0, 8, paint),
  shell: (d, paint) =>
    path('M-16 -9H-1Q10 -8 15 0Q10 8 -1 9H-16Z', d.vertical(...paint), 3.5) +
    box(-12, -9, 5, 18, 1, d.vertical(...PAINT.gold), 2.5),
  bomb: (d, paint) => ball(d, 0, 0, 15, paint) + ellipse(-4, -7, 6, 3, '#fff', 0, 'opacity=".7"'),
  spiked: (d, paint) =>
    path(star(0, 0, 16, 9.5, 8), d.radial(0.4, 0.3, '#fff', ...paint), 3.5) +
    circle(0, 0, 4, '#fff', 0, 'opacity=".8"'),
  rocket: (d, paint) =>
    path('M-17 -12L-5 -7H-16V7H-5L-17 12Z', PAINT.red[1], 3.5) +
    path('M-14 -7.5H2Q13 -6 17 0Q13 6 2 7.5H-14Z', d.vertical(...paint), 3.5) +
    path('M5 -6.5Q14 -5 17 0Q14 5 5 6.5Z', PAINT.red[1], 2.5),
  spark: (d, paint) => path(star(0, 0, 17, 6, 4), d.radial(0.5, 0.5, '#fff', ...paint), 3.5),
  star: (d, paint) =>
    `<g transform="rotate(90)">${path(star(0, 0, 16, 8, 5), d.radial(0.5, 0.4, '#fff', ...paint), 3.5)}</g>`,
  drop: (d, paint) =>
    path('M-23 0Q-8 -3 -4 -9A12.5 12.5 0 1 1 -4 9Q-8 3 -23 0Z', d.radial(0.7, 0.3, '#fff', ...paint), 3.5) +
    circle(9, -5, 3, '#fff', 0, 'opacity=".8"'),
  shard: (d, paint) =>
    path('M18 0L4 -9L-17 -5L-12 0L-17 5L4 9Z', d.vertical('#fff', ...paint), 3.5) +
    path('M15 0L4 -6L-8 0Z', '#fff', 0, 'opacity=".7"'),
  ring: (_, paint) =>
    ellipse(0, 0, 9, 14, 'none', 11) +
    ellipse(0, 0, 9, 14, 'none', 0, `stroke="${paint[1]}" stroke-width="5"`) +
    path('M-7 -8Q-3 -14 2 -13', 'none', 0, 'stroke="#fff" stroke-width="2.5" stroke-linecap="round"'),
  bolt: (d, paint) => path('M20 2L0 -15L3 -5L-20 -9L-1 11L-3 2Z', d.vertical('#fff', ...paint), 3),
  flame: (d, paint) =>
    path(
      'M14 0Q12 13 0 13Q-8 13 -20 8Q-12 7 -11 4Q-16 3 -20 -2Q-13 -1 -10 -4Q-13 -8 -16 -11Q-5 -13 2 -12Q13 -10 14 0Z',
      d.radial(0.75, 0.5, '#FFFBD0', PAINT.yellow[1], paint[1], paint[2]),
      3.5,
    ),
  blade: (d, paint) =>
    path('M18 0L8 -7H-8V7H8Z', d.vertical(...paint), 3.5) +
    box(-10, -12, 5, 24, 2, PAINT.gold[1], 3) +
    box(-18, -3, 8, 6, 2, PAINT.honey[2], 3),
  feather: (d, paint) =>
    path('M17 -1Q4 -14 -16 -9L-12 -4L-19 -1L-12 3L-15 8Q6 12 17 -1Z', d.vertical('#fff', ...paint), 3.5) +
    path('M12 0L-14 0', 'none', 2),
  wave: (d, paint) =>
    path('M4 -16Q18 -8 18 0Q18 8 4 16Q10 8 9 0Q10 -8 4 -16Z', d.vertical('#fff', ...paint), 3.5) +
    path('M-9 -11Q1 -5 1 0Q1 5 -9 11Q-5 5 -5 0Q-5 -5 -9 -11Z', d.vertical('#fff', ...paint), 3),
  petal: (d, paint) =>
    path('M17 0Q6 -13 -8 -10Q-16 -6 -16 0Q-16 6 -8 10Q6 13 17 0Z', d.vertical(...PAINT.pink), 3.5) +
    circle(-6, 0, 5, paint[1], 2.5),
  heart: (d, paint) =>
    path(
      'M17 0Q6 14 -5 14Q-15 13 -14 5Q-13 1 -9 0Q-13 -1 -14 -5Q-15 -13 -5 -14Q6 -14 17 0Z',
      d.radial(0.4, 0.3, '#fff', ...paint),
      3.5,
    ),
  claw: (d, paint) =>
    path('M20 3Q4 -17 -19 -12Q-10 -5 -10 2Q-11 9 -18 14Q6 16 20 3Z', d.vertical('#fff', ...paint), 3.5) +
    path('M10 -2Q0 -8 -10 -8', 'none', 0, 'stroke="#fff" stroke-width="3" stroke-linecap="round"'),
  arrow: (d, paint) =>
    box(-20, -2.5, 24, 5, 2, PAINT.honey[2], 3) +
    path('M18 0L0 -11L4 0L0 11Z', d.vertical('#fff', ...paint), 3.5) +
    path('M-20 -8L-11 -2V2L-20 8Z', paint[1], 3),
  holy: (d, paint) =>
    path(
      'M2 -4Q-8 -18 -20 -14Q-14 -11 -15 -7Q-20 -7 -22 -4Q-14 0 -8 0Q-14 0 -22 4Q-20 7 -15 7Q-14 11 -20 14Q-8 18 2 4Z',
      d.horizontal('#fff', PAINT.gold[1]),
      3,
    ) + ball(d, 4, 0, 11.5, paint),
  cursed: (d, paint) =>
    path(
      'M12 -10Q2 -18 -18 -15L-10 -9L-22 -6L-13 0L-22 6L-10 9L-18 15Q2 18 12 10Z',
      d.horizontal(PAINT.blood[2], PAINT.blood[1]),
      3.5,
    ) + ball(d, 4, 0, 11, paint),
} satisfies Record<string, Shape>;

/** Shape and colour of each cannon's shot. They match the look of the cannon. */
export const SHOTS: Record<string, [keyof typeof SHAPES, PaintName]> = {
  101: ['ball', 'green'],
  102: ['shell', 'yellow'],
  103: ['twin', 'blue'],
  104: ['shell', 'red'],
  105: ['twin', 'pink'],
  106: ['bomb', 'honey'],
  107: ['triple', 'teal'],
  108: ['drop', 'lime'],
  109: ['spiked', 'red'],
  110: ['bomb', 'steel'],
  111: ['rocket', 'blue'],
  112: ['star', 'gold'],
  113: ['drop', 'teal'],
  114: ['shard', 'ice'],
  115: ['wave', 'blue'],
  116: ['blade', 'steel'],
  117: ['star', 'yellow'],
  118: ['petal', 'green'],
  121: ['flame', 'teal'],
  122: ['bomb', 'night'],
  131: ['holy', 'honey'],
  132: ['holy', 'red'],
  133: ['holy', 'steel'],
  134: ['holy', 'teal'],
  135: ['holy', 'lime'],
  136: ['holy', 'yellow'],
  201: ['ball', 'teal'],
  202: ['spark', 'yellow'],
  203: ['arrow', 'blue'],
  204: ['shard', 'violet'],
  205: ['ring', 'pink'],
  206: ['flame', 'honey'],
  207: ['claw', 'green'],
  208: ['ring', 'ice'],
  209: ['bolt', 'yellow'],
  210: ['triple', 'pink'],
  211: ['spiked', 'lime'],
  212: ['arrow', 'red'],
  213: ['flame', 'red'],
  214: ['feather', 'ice'],
  215: ['bolt', 'honey'],
  216: ['spark', 'gold'],
  217: ['ball', 'blood'],
  218: ['heart', 'pink'],
  221: ['feather', 'red'],
  222: ['claw', 'steel'],
  231: ['cursed', 'violet'],
  232: ['cursed', 'ice'],
  233: ['cursed', 'red'],
  234: ['cursed', 'blue'],
  235: ['cursed', 'pink'],
  236: ['cursed', 'honey'],
};

/** A shot with its trail, 100 x 40, flying to the right; its head is at (80, 18). */
export function bullet(id: string): Drawing {
  const d = new Drawing(100, 40);
  const [shape, paintName] = SHOTS[id];
  const paint = PAINT[paintName];
  return d.add(
    path('M80 8V28L4 19V17Z', d.horizontal([0, paint[0], 0], [1, paint[1], 0.9])),
    circle(80, 18, 18, d.glow(paint[1], 0.8)),
    `<g transform="translate(80 18)">${SHAPES[shape](d, paint)}</g>`,
  );
}
