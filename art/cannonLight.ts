/*
 * Builds the SVG shapes of a round cannon around the axis x = 64 from a look and a tier. The
 * helpers return shapes as text but write their gradients into the drawing they are given, so the
 * text must be added to that same drawing. Later shapes cover earlier ones: side parts, barrels,
 * dome, highlight, then the cap.
 */
import type { Barrels, LightLook, Muzzle, Side } from './cannonLooks.ts';
import { box, circle, type Drawing, ellipse, pair, path, star } from './drawing.ts';
import { INK, PAINT, type Paint } from './palette.ts';

/** x of the axis, y of the top, and width of a barrel. */
type Place = [number, number, number];

/** Draws a barrel. `rings` are the heights of the rings around it. */
export function barrel(
  d: Drawing,
  [x, top, width]: Place,
  muzzle: Muzzle | undefined,
  paint: Paint,
  rings: number[] = [],
): string {
  const [light, mid, dark] = paint;
  const tube = d.horizontal(dark, [0.22, mid], [0.46, light], [0.6, mid], [1, dark]);
  const left = x - width / 2;
  // The height makes up for the top, so a shaft ends at y = 72: top 10 gives a box from 14 with
  // height 58. The top must stay below 68.
  const shaft = box(left, top + 4, width, 68 - top, 5, tube, 4);
  const bands = rings.map((y) => box(left - 3, y, width + 6, 8, 3, tube, 3)).join('');
  // The half-height never drops below 3. With no muzzle, width 22 gives w = 16, and 16 / 7 = 2.3
  // is raised to 3.
  const bore = (w: number) => ellipse(x, top + 4, w / 2, Math.max(3, w / 7), INK);
  // Rings appear only with 'flare', 'brake' or no muzzle. 'blade' and 'crystal' also leave out the
  // shaft and draw their own outline down to y = 70.
  switch (muzzle) {
    case 'flare':
      return (
        shaft +
        bands +
        path(`M${left - 9} ${top}H${left + width + 9}L${left + width} ${top + 18}H${left}Z`, tube, 4) +
        bore(width + 4)
      );
    case 'rim':
      return shaft + box(left - 5, top - 1, width + 10, 15, 7, tube, 4) + ellipse(x, top + 6, width / 2 - 2, 5, INK);
    case 'brake':
      return (
        shaft + box(left - 6, top, width + 12, 20, 4, tube, 4) + box(left - 1, top + 9, width + 2, 4, 2, INK) + bands
      );
    case 'rocket':
      return (
        shaft +
        path(
          `M${left} ${top + 20}C${left} ${top + 6} ${x - 5} ${top - 4} ${x} ${top - 6}C${x + 5} ${top - 4} ${left + width} ${top + 6} ${left + width} ${top + 20}Z`,
          d.horizontal(PAINT.red[2], [0.4, PAINT.red[0]], [0.55, PAINT.red[1]], PAINT.red[2]),
          4,
        )
      );
    case 'blade':
      return (
        path(`M${x} ${top - 1}L${left + width} ${top + 18}V70H${left}V${top + 18}Z`, tube, 4) +
        path(`M${x} ${top + 10}V66`, 'none', 3) +
        box(left - 12, 42, width + 24, 10, 4, d.vertical(...PAINT.gold), 3.5)
      );
    case 'crystal':
      return (
        path(
          `M${x} ${top - 2}L${left + width + 1} ${top + 18}L${left + width - 3} 70H${left + 3}L${left - 1} ${top + 18}Z`,
          tube,
          4,
        ) + path(`M${x} ${top + 4}L${x + width / 4} ${top + 20}L${x} 60Z`, '#fff', 0, 'opacity=".55"')
      );
    default:
      return shaft + bands + box(left - 4, top, width + 8, 12, 5, tube, 4) + bore(width - 6);
  }
}

/** Draws the parts on both sides of the body. They give each level a different silhouette. */
function sideParts(d: Drawing, kind: Side | undefined, paint: Paint): string {
  const metal = d.vertical(...PAINT.steel);
  const painted = d.vertical(...paint);
  switch (kind) {
    case 'pods':
      // Shapes are given for the right side; `pair` mirrors them at x = 64, so the pod at 100 gets
      // a twin at 28.
      return pair(circle(100, 76, 12, painted, 4) + circle(100, 72, 4, '#fff', 0, 'opacity=".6"'));
    case 'plates':
      return pair(path('M84 54H104Q112 54 112 62V88Q112 96 104 96H84Z', metal, 4));
    case 'tanks':
      return pair(box(91, 42, 22, 56, 11, painted, 4) + box(97, 50, 5, 24, 2.5, '#fff', 0, 'opacity=".6"'));
    case 'spikes':
      return pair(path('M86 52L116 44L103 66L121 78L102 84L108 106L84 96Z', metal, 4));
    case 'armour':
      return pair(path('M84 42L112 46L119 68L109 104L84 106Z', metal, 4) + path('M97 58L107 61', 'none', 3.5));
    case 'fins':
      return pair(path('M88 62L121 90V114L84 102Z', d.vertical(...PAINT.red), 4));
    case 'horns':
      return pair(path('M88 62Q112 60 117 32Q130 70 110 94Q100 106 84 102Z', d.vertical(...PAINT.gold), 4));
    default:
      return '';
  }
}

/** Draws the barrels of a cannon, with the outer pair behind the middle one. */
export function barrels(d: Drawing, { middle, outer, muzzle, rings }: Barrels, paint: Paint): string {
  // An outer of [23, 16, 19] gives barrels at x = 41 and 87, both with top 16 and width 19.
  const places: Place[] = outer ? [-1, 1].map((way) => [64 + way * outer[0], outer[1], outer[2]]) : [];
  if (middle) places.push([64, ...middle]);
  return places.map((place) => barrel(d, place, muzzle, paint, rings)).join('');
}

export function lightTurret(d: Drawing, look: LightLook, tier: number): void {
  const colours = PAINT[look.paint];
  d.add(
    sideParts(d, look.side, colours),
    barrels(d, look, colours),
    circle(64, 76, 29, d.radial(0.5, 0.22, ...colours), 4),
    path('M44 68Q49 53 64 52Q79 53 84 68Q64 58 44 68Z', '#fff', 0, 'opacity=".62"'),
  );
  // `tier` must be 0 to 3. The caps have 16, 4, 6 and 10 corners: nearly round, a diamond, a
  // hexagon and a five-pointed star.
  const cap = [star(64, 79, 11, 10.5, 8), star(64, 79, 13, 9, 2), star(64, 79, 13, 11.3, 3), star(64, 79, 15, 7.5, 5)][
    tier
  ];
  // Tier 0 counts as false here and gets steel, higher tiers gold.
  d.add(path(cap, d.vertical('#fff', tier ? PAINT.gold[1] : PAINT.steel[1]), 3));
}
