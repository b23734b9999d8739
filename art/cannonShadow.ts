/*
 * Builds the SVG shapes of a pointed cannon around the axis x = 64. Blades go in first, then the
 * glowing head, then the hull, which covers the inner ends of both, and last the diamond on its
 * front. The helpers return text that refers to gradients stored in the drawing they were given,
 * so it only works inside that drawing.
 */
import type { Focus, ShadowLook } from './cannonLooks.ts';
import { box, circle, type Drawing, ellipse, pair, path, star, stroke } from './drawing.ts';
import { INK, PAINT, type Paint } from './palette.ts';

/**
 * The glow reaches 1.8 times the radius and lies behind the ball: r = 15 gives a glow of 27.
 */
export function orb(d: Drawing, x: number, y: number, r: number, paint: Paint): string {
  return circle(x, y, r * 1.8, d.glow(paint[1], 0.85)) + circle(x, y, r, d.radial(0.5, 0.3, '#fff', ...paint), 3.5);
}

/** A tube: a coloured line on a wider dark one. */
const tube = (curve: string, colour: string, width: number) =>
  path(curve, 'none', width + 7) + stroke(curve, colour, width);

/** Draws the glowing head that shadow cannons have instead of a barrel. */
export function focusHead(d: Drawing, kind: Focus, paint: Paint): string {
  const hull = d.horizontal(PAINT.night[2], PAINT.night[0], PAINT.night[2]);
  const lit = d.vertical('#fff', ...paint);
  const halo = circle(64, 30, 30, d.glow(paint[1], 0.8));
  const prong = path('M78 62Q104 48 96 6Q84 20 81 36Q79 48 70 56Z', hull, 4);
  // There is no default because each kind of `Focus` has its case. A kind added there needs one
  // here, or the result is undefined.
  switch (kind) {
    case 'rod':
      return box(58, 30, 12, 34, 4, hull, 4) + orb(d, 64, 28, 15, paint);
    case 'spark':
      return box(58, 34, 12, 30, 4, hull, 4) + halo + path(star(64, 29, 27, 9.5, 4), lit, 4);
    case 'fork':
      return pair(prong) + orb(d, 64, 30, 14, paint);
    case 'crystal':
      return halo + path('M64 2L80 22L74 58H54L48 22Z', lit, 4) + path('M64 8L70 24L64 54Z', '#fff', 0, 'opacity=".6"');
    case 'coil':
      // The discs go from the lowest and widest to the highest, so each overlaps the one below,
      // and the orb closes the top.
      return (
        halo +
        [
          [53, 24],
          [40, 19],
          [28, 14],
        ]
          .map(([y, r]) => ellipse(64, y, r, 8, lit, 3.5))
          .join('') +
        orb(d, 64, 14, 10, paint)
      );
    case 'flame':
      return (
        halo +
        pair(prong) +
        path('M64 1Q88 24 81 42Q76 58 64 58Q52 58 47 42Q45 30 54 21Q57 31 62 29Q57 13 64 1Z', lit, 4)
      );
    case 'dragon':
      return (
        halo +
        pair(path('M76 44Q100 36 98 8Q86 20 73 26Z', d.vertical(...PAINT.gold), 3.5)) +
        path('M64 3Q78 5 80 24L88 44Q82 64 64 64Q46 64 40 44L48 24Q50 5 64 3Z', lit, 4) +
        pair(path('M70 36L83 31L79 44Z', INK) + circle(69, 13, 2.4, INK))
      );
    // The 8 wide coloured ring on the 15 wide dark one leaves 3.5 of edge on both sides. Its
    // outline stays 0 because `extra` already sets the stroke attributes.
    case 'ring':
      return (
        halo +
        circle(64, 30, 20, 'none', 15) +
        circle(64, 30, 20, 'none', 0, `stroke="${paint[1]}" stroke-width="8"`) +
        orb(d, 64, 30, 8, paint)
      );
    case 'bolt':
      return halo + path('M76 0L40 36H57L48 64L90 24H70Z', lit, 4);
    case 'trident':
      return (
        pair(tube('M66 62Q102 60 100 26', PAINT.night[0], 6) + orb(d, 100, 22, 10, paint)) +
        box(58, 22, 12, 40, 4, hull, 4) +
        orb(d, 64, 15, 12, paint)
      );
    case 'claws':
      return orb(d, 64, 31, 20, paint) + pair(path('M74 64Q108 52 102 18Q99 6 82 3Q94 22 87 36Q82 48 70 56Z', hull, 4));
    case 'bow':
      return halo + path('M4 58Q14 16 64 12Q114 16 124 58Q98 32 64 32Q30 32 4 58Z', lit, 4) + orb(d, 64, 24, 13, paint);
  }
}

/** Draws one to three blades on each side. */
export function blades(d: Drawing, count: number, paint: Paint): string {
  // The gradient spans each blade separately, from dark at the hull to bright at the tip.
  // Mirroring flips it too, so both sides match.
  const fill = d.horizontal(PAINT.night[1], paint[2], paint[1]);
  const shapes = ['M80 70L121 50L100 90Z', 'M82 80L123 82L94 102Z', 'M78 90L110 114L72 110Z'];
  return pair(
    shapes
      .slice(0, count)
      .map((shape) => path(shape, fill, 4))
      .join(''),
  );
}

/**
 * Without `wings` the count is 0, `slice` yields no shapes and the cannon has no blades.
 */
export function shadowTurret(d: Drawing, { paint, focus: head, wings = 0 }: ShadowLook): void {
  const colours = PAINT[paint];
  d.add(
    blades(d, wings, colours),
    focusHead(d, head, colours),
    path('M64 50L89 66L82 94L64 112L46 94L39 66Z', d.radial(0.5, 0.2, ...PAINT.night), 4),
    path('M64 54L84 66L64 72L44 66Z', '#fff', 0, 'opacity=".25"'),
    path(star(64, 86, 18, 10, 2), d.vertical('#fff', colours[0], colours[1]), 3.5),
  );
}
