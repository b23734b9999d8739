import { box, circle, Drawing, ellipse, path } from './drawing.ts';
import { INK, PAINT, type PaintName } from './palette.ts';

/** A treasure chest of a metal of PAINT: honey (wood), steel (silver) or gold. */
export function chest(metal: PaintName): Drawing {
  const d = new Drawing(128, 128);
  const [light, mid, dark] = PAINT[metal];
  const band = metal === 'gold' ? PAINT.red : PAINT.gold;
  d.add(
    ellipse(64, 112, 54, 11, INK, 0, 'opacity=".25"'),
    box(12, 58, 104, 52, 9, d.vertical(mid, dark), 5),
    path('M12 62V46Q12 18 40 18H88Q116 18 116 46V62Z', d.vertical(light, mid), 5),
    path('M24 44Q24 29 40 28H70', 'none', 0, 'stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".6"'),
    ...[26, 88].map((x) => path(`M${x} 19H${x + 14}V109H${x}Z`, d.vertical(...band), 4)),
    path('M12 62H116', 'none', 5),
    box(50, 50, 28, 32, 8, d.vertical(...band), 5),
    circle(64, 63, 4.5, INK),
    path('M64 64V72', 'none', 5),
  );
  return d;
}

/** A cut crystal: the crystal currency (teal) and the equipment crystals (violet, blue, red, green). */
export function crystal(paint: PaintName): Drawing {
  const d = new Drawing(128, 128);
  const [light, mid, dark] = PAINT[paint];
  d.add(
    circle(64, 64, 62, d.glow(mid, 0.45)),
    path('M64 8L98 40L90 98L64 120L38 98L30 40Z', d.horizontal(light, mid, dark), 5),
    path('M64 8L76 46L64 120L52 46Z', light, 0, 'opacity=".85"'),
    path('M30 40L52 46L64 8Z', '#fff', 0, 'opacity=".6"'),
    path('M30 40L52 46L76 46L98 40M52 46L64 120L76 46', 'none', 2.5, 'opacity=".55"'),
  );
  return d;
}

/** An open chest full of gold, 240 x 220, as the big picture of a reward. */
export function openChest(metal: PaintName): Drawing {
  const d = new Drawing(240, 220);
  const [light, mid, dark] = PAINT[metal];
  const band = metal === 'gold' ? PAINT.red : PAINT.gold;
  const coin = (x: number, y: number, turn: number) =>
    `<g transform="rotate(${turn} ${x} ${y})">${ellipse(x, y + 4, 23, 15, PAINT.gold[2], 4)}${ellipse(x, y, 23, 15, d.radial(0.35, 0.25, ...PAINT.gold), 4)}` +
    `${ellipse(x, y, 13, 8, 'none', 0, `stroke="${PAINT.gold[2]}" stroke-width="3" opacity=".7"`)}</g>`;
  d.add(
    ellipse(120, 202, 104, 15, INK, 0, 'opacity=".3"'),
    path('M26 104L12 52Q10 22 44 16Q120 2 196 16Q230 22 228 52L214 104Z', d.vertical(light, mid, dark), 6),
    path('M40 100L30 56Q28 38 50 34Q120 22 190 34Q212 38 210 56L200 100Z', d.vertical('#5E2A0C', '#3A1530'), 5),
    ...[52, 164].map((x) => path(`M${x} 17L${x + 24} 13V34H${x}Z`, d.vertical(...band), 5)),
    circle(120, 84, 104, d.glow('#FFE37A', 0.95)),
    coin(64, 98, -14),
    coin(178, 98, 12),
    coin(96, 82, -6),
    coin(146, 80, 8),
    coin(120, 66, 0),
    coin(84, 104, 6),
    coin(158, 106, -8),
    coin(120, 96, 3),
    box(22, 108, 196, 90, 13, d.vertical(mid, dark), 6),
    box(32, 115, 176, 11, 5.5, '#fff', 0, 'opacity=".4"'),
    ...[46, 168].map((x) => box(x, 106, 26, 93, 5, d.vertical(...band), 5)),
    box(96, 100, 48, 50, 12, d.vertical(...band), 6),
    circle(120, 120, 7, INK),
    path('M120 122V134', 'none', 7),
  );
  return d;
}
