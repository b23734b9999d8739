import { box, circle, Drawing, ellipse, pair, path, star } from './drawing.ts';
import { INK, PAINT } from './palette.ts';

const PAINTS = { base: 'steel', poison: 'lime', wind: 'ice', fire: 'red', light: 'yellow' } as const;
type TowerKind = keyof typeof PAINTS;
export const TOWERS = Object.keys(PAINTS) as TowerKind[];

/** Draws the part above the platform, around (64, 30). It shows the kind of tower. */
function head(d: Drawing, kind: TowerKind): string {
  const paint = PAINT[PAINTS[kind]];
  const lit = d.vertical('#fff', ...paint);
  const halo = circle(64, 28, 32, d.glow(paint[1], 0.85));
  switch (kind) {
    case 'poison':
      return (
        halo +
        path('M57 6H71V18Q88 26 88 40Q88 56 64 56Q40 56 40 40Q40 26 57 18Z', d.vertical('#F6FFD0', ...paint), 4) +
        box(54, 2, 20, 8, 4, PAINT.honey[2], 3.5) +
        circle(57, 40, 5, '#fff', 0, 'opacity=".75"') +
        circle(72, 46, 3.5, '#fff', 0, 'opacity=".6"')
      );
    case 'wind':
      return (
        halo +
        [0, 90, 180, 270]
          .map((turn) => `<g transform="rotate(${turn} 64 30)">${path('M64 30Q52 14 64 2Q84 6 64 30Z', lit, 3.5)}</g>`)
          .join('') +
        circle(64, 30, 6, PAINT.gold[1], 3.5)
      );
    case 'fire':
      return (
        halo +
        path(
          'M64 0Q90 24 84 42Q78 58 64 58Q50 58 44 42Q42 30 52 21Q56 31 62 29Q57 12 64 0Z',
          d.vertical(PAINT.yellow[0], PAINT.yellow[1], paint[1], paint[2]),
          4,
        )
      );
    case 'light':
      return halo + path(star(64, 30, 29, 12, 4), lit, 4) + circle(64, 30, 6, '#fff');
    default:
      return path('M46 58V26H55V36H73V26H82V58Z', lit, 4);
  }
}

/** A tower of a grade (1-3). Towers never turn. */
export function tower(kind: TowerKind, grade: number): Drawing {
  const d = new Drawing(128, 128);
  const paint = PAINT[PAINTS[kind]];
  const wall = d.horizontal('#F4F1FF', '#B8B5DA', '#6D6A9C');
  const trim = d.horizontal(...(grade === 3 ? PAINT.gold : paint));
  const wide = 18 + grade * 4;
  d.add(ellipse(66, 112, 44 + grade * 3, 12, INK, 0, 'opacity=".28"'));
  if (grade === 3) d.add(pair(path('M90 72L107 42L124 72Z', trim, 4) + box(96, 74, 22, 38, 3, wall, 4)));
  if (grade >= 2)
    d.add(
      pair(
        path(
          `M${64 + wide - 4} 72H${64 + wide + 14}V98L${64 + wide + 5} 92L${64 + wide - 4} 98Z`,
          d.vertical(...paint),
          4,
        ),
      ),
    );
  d.add(
    path(`M${64 - wide + 3} 62H${64 + wide - 3}L${64 + wide + 4} 116H${64 - wide - 4}Z`, wall, 4),
    path('M56 116V98Q56 90 64 90Q72 90 72 98V116Z', INK),
    box(64 - wide - 5, 54, wide * 2 + 10, 15, 6, trim, 4),
  );
  d.add(
    ...Array.from({ length: grade }, (_, i) =>
      path(star(64 + (i - (grade - 1) / 2) * 13, 80, 6.5, 3.2, 5), PAINT.gold[1], 2),
    ),
  );
  return d.add(head(d, kind));
}
