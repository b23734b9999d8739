import { box, circle, Drawing, ellipse, path } from './drawing.ts';
import { INK, PAINT, type Stop, SURFACE } from './palette.ts';

/** Rays of light around (x, y). They fade out at the distance `reach`, by default at the farthest corner. */
export function rays(
  width: number,
  height: number,
  { x = width / 2, y = height / 2, reach = 0, count = 16, colour = '#fff', strength = 0.5 } = {},
): Drawing {
  const d = new Drawing(width, height);
  reach ||= Math.hypot(Math.max(x, width - x), Math.max(y, height - y));
  const fade = d.radialAt(x, y, reach, [0, colour, strength], [0.55, colour, strength * 0.55], [1, colour, 0]);
  const at = (angle: number) =>
    `${(x + reach * Math.sin(angle)).toFixed(1)} ${(y - reach * Math.cos(angle)).toFixed(1)}`;
  const step = (2 * Math.PI) / count;
  return d.add(
    ...Array.from({ length: count }, (_, i) =>
      path(`M${x} ${y}L${at((i - 0.25) * step)}L${at((i + 0.25) * step)}Z`, fade),
    ),
  );
}

/** The light behind a prize on a dimmed page: a warm halo and pale rays. */
export function prizeLight(size = 900): Drawing {
  const d = new Drawing(size, size);
  const c = size / 2;
  const halo = d.radialAt(
    c,
    c,
    c,
    [0, '#FFE37A', 1],
    [0.35, '#FFB02E', 0.85],
    [0.7, '#C2571A', 0.4],
    [1, '#7A2A4A', 0],
  );
  const beams = rays(size, size, { reach: c, count: 18, colour: '#FFF3C4', strength: 0.75 });
  return d.add(circle(c, c, c, halo), beams.group());
}

const CLOUDS = [
  'M30 78Q6 78 8 58Q12 42 32 44Q36 14 68 16Q86 -2 112 10Q130 18 132 34Q160 26 172 46Q196 46 194 64Q192 78 172 78Z',
  'M24 78Q4 76 6 60Q9 46 27 47Q34 30 54 34Q66 12 96 14Q124 16 130 40Q146 34 156 48Q182 46 184 63Q184 78 164 78Z',
  'M26 78Q6 77 8 62Q12 49 28 51Q34 38 50 42Q60 30 76 38Q92 10 122 16Q146 22 148 44Q166 40 174 54Q194 56 192 68Q190 78 174 78Z',
];
export function cloud(shape: number): Drawing {
  const d = new Drawing(200, 90);
  return d.add(path(CLOUDS[shape], d.vertical('#FFFFFF', '#FFFFFF', '#CDEBF7')));
}

/** A sky with these colours from top to bottom. */
export function sky(width: number, height: number, colours: readonly Stop[]): Drawing {
  const d = new Drawing(width, height);
  return d.add(box(0, 0, width, height, 0, d.vertical(...colours)));
}

/** Returns a winding road in perspective. `course` lists [x, y, half width] from far to near. */
function roadInPerspective(course: [number, number, number][], grow: number): string {
  const side = (way: number) => course.map(([x, y, half]) => [x + way * half * grow, y]);
  const curve = (points: number[][]) =>
    points
      .slice(1)
      .map(([x, y], i) => `C${points[i][0]} ${(points[i][1] + y) / 2} ${x} ${(points[i][1] + y) / 2} ${x} ${y}`)
      .join('');
  const left = side(-1);
  const right = side(1).reverse();
  return `M${left[0].join(' ')}${curve(left)}L${right[0].join(' ')}${curve(right)}Z`;
}

/** The land in front of the palace, 460 high, with the monsters' road in the middle. */
export function land(width: number): Drawing {
  const d = new Drawing(width, 460);
  const c = width / 2;
  const hill = (x: number, y: number, rx: number, ry: number, ...colours: Stop[]) =>
    ellipse(c + x, y, rx, ry, d.vertical(...colours));
  const road: [number, number, number][] = [
    [c + 96, 70, 13],
    [c - 70, 150, 30],
    [c + 60, 262, 58],
    [c, 460, 112],
  ];
  return d.add(
    hill(-330, 150, 230, 120, '#8ADBD6', '#4FB7B0'),
    hill(320, 160, 260, 134, '#8ADBD6', '#4FB7B0'),
    hill(-20, 170, 260, 92, '#A9E8C0', '#63C08A'),
    path(
      `M0 150Q${c * 0.5} 60 ${c} 68Q${c * 1.5} 60 ${width} 140V460H0Z`,
      d.vertical('#C4F08A', [0.4, '#9BDB72'], '#6DB84E'),
    ),
    path(roadInPerspective(road, 1.26), '#8A5A2B'),
    path(roadInPerspective(road, 1.16), '#D9A55C'),
    path(roadInPerspective(road, 1), d.vertical('#FFF0C4', '#F7DDA0')),
  );
}

/**
 * The palace wall: battlements, the walkway for the cannons, and the front, where the buttons of the start screen are.
 */
export function rampart(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  const c = width / 2;
  const merlon = d.vertical('#FFF6E2', '#EBD6AE');
  const count = Math.ceil(c / 84);
  const places = Array.from({ length: count * 2 + 1 }, (_, i) => c + (i - count) * 84);
  const bricks = Array.from({ length: Math.ceil((height - 190) / 44) }, (_, line) =>
    places.map((x) => box(x - 38 + (line % 2) * 42, 186 + line * 44, 78, 38, 9, '#8FA2F0', 0, 'opacity=".1"')).join(''),
  );
  return d.add(
    ...places.map((x) => box(x - 27, 4, 54, 70, 9, merlon, 5) + box(x - 20, 10, 40, 8, 4, '#fff', 0, 'opacity=".8"')),
    box(-10, 48, width + 20, 100, 0, d.vertical('#C9AE84', '#E9D5AE'), 5),
    box(-10, 172, width + 20, height, 0, d.vertical(SURFACE.cellDeep, [0.3, SURFACE.panel], SURFACE.panelDeep), 5),
    ...bricks,
    box(-10, 174, width + 20, 22, 0, INK, 0, 'opacity=".28"'),
    box(-10, 140, width + 20, 34, 0, d.vertical('#FFF9EA', '#E6CD9C'), 5),
  );
}

/** The palace door in the wall. The main button of the start screen is in front of it. */
export function doorway(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  const arch = (inset: number) =>
    `M${inset} ${height}V${height * 0.52}Q${inset} ${inset} ${width / 2} ${inset}Q${width - inset} ${inset} ${width - inset} ${height * 0.52}V${height}Z`;
  const planks = Array.from({ length: 7 }, (_, i) =>
    path(`M${(width * (i + 1)) / 8} ${i === 3 ? 28 : 40}V${height}`, 'none', i === 3 ? 5 : 3, 'opacity=".55"'),
  );
  return d.add(
    path(arch(4), d.vertical('#FFF6E2', '#D9BC8C'), 5),
    path(arch(26), d.vertical('#C9803F', '#7A4218'), 5),
    ...planks,
    path(`M28 ${height * 0.62}H${width - 28}`, 'none', 20),
    path(`M28 ${height * 0.62}H${width - 28}`, 'none', 0, `stroke="${PAINT.gold[1]}" stroke-width="11"`),
  );
}

/** A round palace tower with a flag, 190 x 640. The wall hides its lower end. */
export function palaceTower(): Drawing {
  const d = new Drawing(190, 640);
  const wall = d.horizontal('#FFF6E2', '#F0DCB6', '#B99468');
  const roof = d.horizontal('#A9E2FF', '#3F93EE', '#1D57B0');
  return d.add(
    path('M95 44V8', 'none', 6),
    path('M96 8Q120 2 146 18Q124 22 96 36Z', d.vertical(...PAINT.red), 4.5),
    box(34, 196, 122, 440, 0, wall, 5),
    box(22, 178, 146, 44, 12, wall, 5),
    path('M95 34Q116 106 182 176Q95 204 8 176Q74 106 95 34Z', roof, 5),
    path('M90 62Q74 116 38 164', 'none', 0, 'stroke="#fff" stroke-width="8" stroke-linecap="round" opacity=".55"'),
    path('M74 300V268Q74 246 95 246Q116 246 116 268V300Z', INK),
    path(
      'M81 296V268Q81 254 95 254',
      'none',
      0,
      `stroke="${PAINT.yellow[1]}" stroke-width="5" stroke-linecap="round" opacity=".8"`,
    ),
  );
}
