import { box, circle, Drawing, ellipse, pair, path } from './drawing.ts';
import { INK, PAINT } from './palette.ts';

export const CELL = 124;

/** The five tile skins: the plate under the field and the two tiles of the checker. */
export const TILE_SKINS = [
  { plate: '#145A64', tiles: ['#9BDB72', '#86CB60'] },
  { plate: '#DCA146', tiles: ['#FFE7A6', '#F7D686'] },
  { plate: '#C88D32', tiles: ['#F3C877', '#E8B862'] },
  { plate: '#57C6FF', tiles: ['#DDF5FF', '#C3EAFB'] },
  { plate: '#875A32', tiles: ['#C99A6A', '#BB8A5A'] },
];

/** A floor tile; odd cells (x + y odd) take the darker one. */
export function tile(odd: boolean, skin = 0): Drawing {
  const d = new Drawing(CELL, CELL);
  d.add(
    box(0, 0, CELL, CELL, 0, TILE_SKINS[skin].tiles[odd ? 1 : 0]),
    path(`M0 0H${CELL}V3H3V${CELL}H0Z`, '#fff', 0, 'opacity=".22"'),
    path(`M${CELL} ${CELL}H0V${CELL - 3}H${CELL - 3}V0H${CELL}Z`, INK, 0, 'opacity=".07"'),
  );
  const tuft = (x: number, y: number) =>
    path(`M${x} ${y}q2 -9 5 -11q0 6 1 9q3 -5 7 -6q-3 4 -3 8Z`, INK, 0, 'opacity=".13"');
  if (skin === 0) d.add(odd ? tuft(20, 38) + tuft(86, 100) : tuft(80, 34));
  return d;
}

/** The plate that carries the field: a dark rim with a lit upper edge and a side wall. */
export function plate(width: number, height: number, skin = 0): Drawing {
  const d = new Drawing(width, height);
  const colour = TILE_SKINS[skin].plate;
  d.add(
    box(3, 10, width - 6, height - 13, 26, INK),
    box(3, 3, width - 6, height - 16, 26, colour, 5),
    box(9, 8, width - 18, height - 27, 21, 'none', 0, 'stroke="#fff" stroke-opacity=".28" stroke-width="3"'),
  );
  return d;
}

/** Obstacles: 0 a boulder with moss, 1 a pair of pointed rocks. */
export function stone(kind: number): Drawing {
  const d = new Drawing(CELL, CELL);
  const rock = d.ball(0.3, 0.2, '#E6ECF5', '#A4B0C8', '#66718F');
  const moss = d.down('#C0EA6E', '#5CA83A');
  d.add(ellipse(66, 98, 50, 16, INK, 0, 'opacity=".25"'));
  if (kind === 0) {
    d.add(
      path('M18 88Q10 60 34 40Q56 18 84 30Q112 44 108 78Q106 102 64 102Q24 102 18 88Z', rock, 4.5),
      path('M34 40Q56 18 84 30Q98 37 104 50Q94 56 86 48Q78 60 66 48Q52 60 44 48Q32 56 28 48Z', moss, 4),
      path('M46 76L58 70L66 82M84 74L92 80', 'none', 3.5, 'opacity=".55"'),
    );
  } else {
    d.add(
      path('M58 98L66 44L86 26L106 60L108 92Q100 102 58 98Z', rock, 4.5),
      path('M86 26L84 62L94 92', 'none', 3.5, 'opacity=".5"'),
      path('M14 92L24 54L42 36L62 66L68 96Q40 104 14 92Z', rock, 4.5),
      path('M42 36L40 68L48 94', 'none', 3.5, 'opacity=".5"'),
      path('M10 100Q16 84 26 92Q34 82 42 94Q48 90 52 102Z', moss, 4),
    );
  }
  return d;
}

/** Where the monsters come out; its swirl may turn as a picture of its own. */
export function portal(part: 'whole' | 'ring' | 'swirl' = 'whole'): Drawing {
  const d = new Drawing(CELL, CELL);
  const arm = (turn: number) =>
    `<path d="M62 62Q78 48 70 30Q92 44 84 68Q76 84 62 62Z" fill="#F3D3FF" opacity=".85" transform="rotate(${turn} 62 62)"/>`;
  if (part !== 'swirl') {
    d.add(
      circle(62, 62, 61, d.glow('#C063FF', 0.9)),
      circle(62, 66, 43, PAINT.night[2], 4),
      circle(62, 62, 43, d.ball(0.3, 0.2, ...PAINT.violet), 4),
      circle(62, 62, 33, d.ball(0.5, 0.5, '#FFFFFF', '#D58BFF', '#6A2BC0', '#2A1163'), 3.5),
    );
  }
  return part === 'ring' ? d : d.add(...[0, 90, 180, 270].map(arm));
}

/** What the cannons defend: a small castle gate with two towers. */
export function gate(): Drawing {
  const d = new Drawing(CELL, CELL);
  const wall = d.across('#FFF6E2', '#E9D3AC', '#B99468');
  const roof = d.across('#8FD4FF', '#3F93EE', '#1D57B0');
  d.add(
    ellipse(64, 106, 52, 14, INK, 0, 'opacity=".28"'),
    path('M30 48H38V40H50V48H56V40H68V48H74V40H86V48H94V106H30Z', wall, 4.5),
    pair(box(12, 46, 26, 62, 4, wall, 4.5) + path('M6 48L25 12L44 48Z', roof, 4.5) + box(21, 60, 8, 15, 4, INK), 62),
    path('M42 108V80Q42 60 62 60Q82 60 82 80V108Z', d.down('#C9803F', '#7A4218'), 4.5),
    path('M62 62V106M44 84H80', 'none', 3),
    circle(69, 92, 3.2, PAINT.gold[1], 2),
    path('M62 40V12', 'none', 4),
    path('M62 10L86 18L62 27Z', d.down(...PAINT.red), 3.5),
  );
  return d;
}
