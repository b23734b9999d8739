import { box, circle, Drawing, ellipse, path, star, stroke } from './drawing.ts';
import { INK, PAINT, type PaintName } from './palette.ts';
import { picture } from './picture.ts';

/** The impact of a shot in four frames, 120 x 120: it flares up, bursts and flies apart. */
export function hit(frame: number, paint: PaintName): Drawing {
  const d = new Drawing(120, 120);
  const [light, mid] = PAINT[paint];
  const burst = (outer: number, inner: number, core: number) =>
    path(star(60, 60, outer, inner, 9), d.radial(0.5, 0.5, '#fff', light, mid), 4.5) +
    path(star(60, 60, core, core * 0.55, 8), '#fff', 0, 'opacity=".9"');
  const opened = `${star(60, 60, 56, 36, 9)}${star(60, 60, 34, 22, 9)}`;
  const sparks = Array.from({ length: 9 }, (_, i) => {
    const spark = ellipse(60, 16, i % 2 ? 4.5 : 5.5, i % 2 ? 7 : 10, i % 2 ? light : mid, 3.5);
    return `<g transform="rotate(${i * 40} 60 60)">${spark}</g>`;
  });
  const frames = [
    () => burst(34, 19, 17),
    () => burst(50, 27, 26),
    () => path(opened, d.radial(0.5, 0.5, '#fff', light, mid), 4, 'fill-rule="evenodd"'),
    () => sparks.join(''),
  ];
  return d.add(circle(60, 60, 58, d.glow(mid, [0.9, 0.8, 0.5, 0.25][frame])), frames[frame]());
}

/** Fire and smoke in front of a barrel, 200 x 130. The muzzle is at the middle of the lower edge. */
export function muzzleFlash(): Drawing {
  const d = new Drawing(200, 130);
  const puff = (x: number, y: number, r: number) =>
    circle(x, y, r, d.radial(0.35, 0.25, '#FFFFFF', '#FFF3D6', '#F2C98A'), 4);
  return d.add(
    circle(100, 74, 56, d.glow(PAINT.gold[1], 0.9)),
    puff(50, 92, 23),
    puff(150, 92, 23),
    path(star(100, 66, 60, 27, 9), d.radial(0.5, 0.6, '#fff', PAINT.yellow[0], PAINT.honey[1]), 5),
    puff(74, 106, 18),
    puff(126, 106, 18),
  );
}

/** A shot with its trail that flies upwards, 60 wide. The centre of the ball is at (30, 30). */
export function shot(length: number, paint: PaintName): Drawing {
  const d = new Drawing(60, length);
  const [light, mid, dark] = PAINT[paint];
  return d.add(
    path(`M19 30H41L32 ${length}H28Z`, d.vertical([0, mid, 0.95], [1, light, 0])),
    circle(30, 30, 28, d.glow(mid, 0.9)),
    circle(30, 30, 13, d.radial(0.4, 0.3, '#fff', light, mid, dark), 4),
  );
}

/**
 * A lightning bolt from the middle of the lower edge to the middle of the upper one, 500 long. The game stretches it to
 * its target.
 */
export function lightning(frame: number): Drawing {
  const d = new Drawing(110, 500);
  const bends = [
    [-22, 18, -30, 26, -14, 20],
    [26, -16, 24, -28, 22, -18],
    [-12, 30, -20, -26, 14, -24],
  ][frame];
  const corners = bends.map((bend, i) => `L${55 + bend} ${428 - i * 71}`).join('');
  const course = `M55 500${corners}L55 0`;
  const branch = (at: number, way: number) =>
    `M${55 + bends[at]} ${428 - at * 71}l${way * 18} -34l${way * -2} -20l${way * 14} -26`;
  const branches = branch(1, bends[1] > 0 ? 1 : -1) + branch(4, bends[4] > 0 ? 1 : -1);
  return d.add(
    stroke(course, PAINT.violet[1], 34, 0.16),
    stroke(course, PAINT.blue[1], 22, 0.3),
    stroke(branches, PAINT.blue[1], 10, 0.55),
    stroke(course, PAINT.blue[1], 16, 0.9),
    stroke(branches, '#E9F8FF', 4.5),
    stroke(course, '#fff', 8),
  );
}

/** A laser beam that points upwards, 100 wide. The game stretches it to its length. It fades out at the far end. */
export function laser(frame: number): Drawing {
  const d = new Drawing(100, 120);
  const wide = [30, 36][frame];
  const [light, mid] = PAINT.pink;
  const beam = (half: number, ...stops: [number, string, number][]) =>
    box(50 - half, 0, half * 2, 120, 0, d.horizontal(...stops));
  return d.add(
    `<mask id="end">${box(0, 0, 100, 120, 0, d.vertical([0, '#fff', 0], [0.22, '#fff'], [1, '#fff']))}</mask>`,
    '<g mask="url(#end)">',
    beam(50, [0, mid, 0], [0.5, mid, 0.75], [1, mid, 0]),
    beam(
      wide,
      [0, PAINT.violet[1], 0.7],
      [0.3, light, 1],
      [0.5, '#fff', 1],
      [0.7, light, 1],
      [1, PAINT.violet[1], 0.7],
    ),
    '</g>',
  );
}

/** The animals in the magic orbs that circle a star cannon: 0-5 light, 6-11 shadow. */
export const ORBS: Record<string, [beast: string, paint: PaintName]> = {
  0: ['fox', 'honey'],
  1: ['dragon-face', 'teal'],
  2: ['unicorn', 'green'],
  3: ['spouting-whale', 'blue'],
  4: ['black-cat', 'yellow'],
  5: ['horse-face', 'red'],
  6: ['swan', 'ice'],
  7: ['tiger-face', 'steel'],
  8: ['snake', 'lime'],
  9: ['phoenix-bird', 'pink'],
  10: ['gorilla', 'honey'],
  11: ['wolf', 'violet'],
};

export function orb(kind: string): Drawing {
  const d = new Drawing(72, 72);
  const [beast, paintName] = ORBS[kind];
  const paint = PAINT[paintName];
  const inside =
    Number(kind) < 6 ? d.radial(0.5, 0.4, '#FFFFFF', paint[0], paint[1]) : d.radial(0.5, 0.35, ...PAINT.night);
  return d.add(
    circle(36, 36, 35, d.glow(paint[1], 0.9)),
    circle(36, 36, 24, d.vertical(...paint), 4),
    circle(36, 36, 19.5, inside),
    picture(beast, 36, 37, 29, { outline: 1.5 }),
    stroke('M20 30Q22 20 32 16', '#fff', 4.5, 0.85),
  );
}

/* Small pictures for particle effects. The white ones can be tinted. */

/** A cloud. Three of them hide a dying monster. */
export function puff(): Drawing {
  const d = new Drawing(96, 88);
  const cloud = 'M22 74Q5 72 7 55Q9 41 23 40Q24 20 44 17Q61 13 70 30Q88 31 89 49Q89 64 77 67Q70 80 55 75Q38 84 22 74Z';
  return d.add(
    path(cloud, d.radial(0.35, 0.2, '#FFFFFF', '#FFFFFF', '#D6E4F4'), 4),
    path('M24 58Q26 50 34 50M58 40Q66 38 70 45', 'none', 3.5, 'opacity=".25"'),
  );
}

export function smoke(): Drawing {
  const d = new Drawing(64, 64);
  return d.add(circle(32, 32, 30, d.radial(0.5, 0.5, [0, '#fff', 0.85], [0.4, '#fff', 0.5], [0.64, '#fff', 0])));
}

export function flash(): Drawing {
  const d = new Drawing(160, 160);
  return d.add(
    circle(
      80,
      80,
      80,
      d.radialAt(80, 80, 80, [0, '#fff', 1], [0.3, '#fff', 0.8], [0.65, '#fff', 0.25], [1, '#fff', 0]),
    ),
  );
}

export function ring(): Drawing {
  const d = new Drawing(160, 160);
  return d.add(
    circle(
      80,
      80,
      79,
      d.radialAt(80, 80, 79, [0.62, '#fff', 0], [0.86, '#fff', 0.9], [0.92, '#fff', 1], [1, '#fff', 0]),
    ),
  );
}

export function smallStar(): Drawing {
  const d = new Drawing(48, 48);
  return d.add(path(star(24, 25, 20, 10, 5), d.radial(0.4, 0.3, '#FFFFFF', ...PAINT.gold.slice(0, 2)), 4));
}

export function spark(): Drawing {
  const d = new Drawing(56, 56);
  return d.add(circle(28, 28, 20, d.glow('#fff', 0.6)), path(star(28, 28, 27, 5, 4), '#fff'));
}

export const CONFETTI = {
  1: (d: Drawing) => box(8, 12, 24, 16, 3, d.vertical(...PAINT.red.slice(0, 2)), 3),
  2: (d: Drawing) =>
    path('M6 30Q10 8 18 18Q26 30 34 10L36 18Q28 40 17 27Q12 20 12 32Z', d.vertical(...PAINT.blue.slice(0, 2)), 3),
  3: (d: Drawing) => path(star(20, 21, 15, 7.5, 5), d.vertical(...PAINT.yellow.slice(0, 2)), 3),
  4: (d: Drawing) => path('M20 6L34 30H6Z', d.vertical(...PAINT.green.slice(0, 2)), 3),
};
export function confetti(shape: (d: Drawing) => string): Drawing {
  const d = new Drawing(40, 40);
  return d.add(shape(d));
}

/** The soft shadow below monsters and other things. */
export function groundShadow(): Drawing {
  return new Drawing(80, 24).add(ellipse(40, 12, 39, 11, INK, 0, 'opacity=".3"'));
}
