/*
 * Draws the pictures of the tutorial: two figures of fixed size, and panels and frames that follow
 * the size the caller passes. Each function builds a new Drawing, asks it for gradients and hands
 * it the shapes that use them. Later shapes lie over earlier ones, so the order of the arguments
 * is the order of depth.
 */
import { box, circle, Drawing, ellipse, pair, path, star } from './drawing.ts';
import { INK, PAINT } from './palette.ts';

const GLOVE = ['#FFFFFF', '#F4F0FF', '#B9B2DC'];

/** The speaker of the tutorial: a cannonball with crown, beard and cape, 240 x 260. */
export function king(): Drawing {
  const d = new Drawing(240, 260);
  const fur = d.vertical('#FFFFFF', '#FFF6DC', '#E3CFA6');
  const beard = d.vertical('#FFFFFF', '#F1ECFF', '#BDB3E0');
  // The eye and the moustache are drawn only on the right half and handed to pair with the centre
  // line x = 120. The cape runs from the middle red to the dark one and back, so it is darkest
  // behind the ball. White gleams pass line width 0 because they bring their own stroke.
  d.add(
    ellipse(120, 244, 86, 13, INK, 0, 'opacity=".28"'),
    // cape
    path(
      'M54 132Q18 176 12 238Q66 252 120 246Q174 252 228 238Q222 176 186 132Z',
      d.horizontal(...PAINT.red.slice(1), PAINT.red[1]),
      5,
    ),
    path('M42 176Q34 206 32 236M198 176Q206 206 208 236', 'none', 3.5, 'opacity=".5"'),
    // the ball
    circle(120, 146, 78, d.radial(0.32, 0.2, '#9C8BE0', '#57479E', '#2F2468', '#201748'), 5),
    path('M62 112Q74 84 104 76', 'none', 0, 'stroke="#fff" stroke-width="9" stroke-linecap="round" opacity=".4"'),
    // face
    pair(
      ellipse(146, 130, 18, 21, '#fff', 4) +
        circle(142, 134, 10, INK) +
        circle(138, 129, 4, '#fff') +
        path('M128 104Q148 92 168 106', 'none', 0, 'stroke="#fff" stroke-width="9" stroke-linecap="round"'),
      120,
    ),
    path('M62 156Q58 214 120 232Q182 214 178 156Q150 178 120 170Q90 178 62 156Z', beard, 5),
    path('M96 192Q104 204 106 214M144 192Q136 204 134 214M120 196V218', 'none', 3, 'opacity=".3"'),
    path('M106 184Q120 196 134 184Q130 200 120 200Q110 200 106 184Z', PAINT.red[2], 3.5),
    pair(path('M120 162Q150 148 168 160Q182 170 194 158Q192 188 162 188Q134 188 120 172Z', fur, 4.5), 120),
    ellipse(120, 160, 14, 10, d.radial(0.4, 0.3, ...PAINT.honey), 4),
    // crown
    path('M66 84L54 26L90 52L120 10L150 52L186 26L174 84Q120 66 66 84Z', d.vertical(...PAINT.gold), 5),
    path('M68 84Q120 66 172 84L170 98Q120 80 70 98Z', d.vertical('#FFE37A', '#E39A1C'), 4.5),
    ...[
      [54, 26],
      [120, 10],
      [186, 26],
    ].map(([x, y]) => circle(x, y + 1, 8.5, d.radial(0.35, 0.3, ...PAINT.red), 4)),
    path(star(120, 60, 13, 13 * 0.72, 2), d.vertical(...PAINT.ice), 3.5),
    path('M72 58L78 70', 'none', 0, 'stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".8"'),
  );
  return d;
}

/** The pointing hand of the tutorial, 112 x 128. It turns around its fingertip at (46, 12). */
export function hand(): Drawing {
  const d = new Drawing(112, 128);
  const skin = d.horizontal(...GLOVE);
  // The gold band comes last and hides the wrist, where the glove overlaps the cuff. If the index
  // finger moves, the turning point (46, 12) just inside its tip no longer fits.
  d.add(
    path('M34 96L38 122H86L92 96Z', d.horizontal(...PAINT.red.slice(0, 2), PAINT.red[2]), 5),
    path(
      `M35 66V20Q35 8 46 8Q57 8 57 20V50Q60 43 68 45Q74 47 75 54Q79 48 86 51Q92 54 92 61Q97 58 101 62Q105 66 104 74Q103 94 92 102Q64 110 36 102Q26 92 12 74Q6 65 13 60Q20 56 27 63Z`,
      skin,
      5,
    ),
    path('M75 54V66M92 61V70', 'none', 4),
    path('M42 20V56', 'none', 0, 'stroke="#fff" stroke-width="5" stroke-linecap="round"'),
    box(30, 96, 66, 15, 7, d.vertical(...PAINT.gold), 4.5),
  );
  return d;
}

/** The king's speech bubble. Its tail starts at x = `tail` and points to him, up and to the left. */
export function bubble(width: number, height: number, tail = 320): Drawing {
  const d = new Drawing(width, height);
  // The margins hold what leaves the body: 50 above for the tail, whose tip is at y = 5, and 16
  // below for the copy drawn 9 lower.
  const [left, right, top, bottom] = [4, width - 4, 50, height - 16];
  // For tail = 320 the tail's base spans 290 to 350 and its tip is at 262. The base has to fit
  // between the round corners, so tail must lie between 64 and width - 64.
  const outline =
    `M34 ${top}H${tail - 30}Q${tail - 32} 22 ${tail - 58} 5Q${tail} 12 ${tail + 30} ${top}H${right - 30}Q${right} ${top} ${right} ${top + 30}` +
    `V${bottom - 30}Q${right} ${bottom} ${right - 30} ${bottom}H34Q${left} ${bottom} ${left} ${bottom - 30}V${top + 30}Q${left} ${top} 34 ${top}Z`;
  // The first copy shows below the second as a thick edge. The inner frame is height - 88 high, so
  // the bubble must be higher than that.
  return d.add(
    path(outline, PAINT.gold[2], 5, 'transform="translate(0 9)"'),
    path(outline, d.vertical('#FFFFFF', [0.6, '#FFFDF6'], '#FFF1CF'), 5),
    box(
      15,
      top + 11,
      width - 30,
      bottom - top - 22,
      20,
      'none',
      0,
      `stroke="${PAINT.gold[1]}" stroke-width="4" opacity=".8"`,
    ),
  );
}

/** A speech bubble above a button near the right edge of the screen. Its tail points down at the button. */
export function callout(width: number, height: number, tail = width / 2 + 14): Drawing {
  const d = new Drawing(width, height);
  const [right, bottom] = [width - 4, height - 24];
  // Runs clockwise, so the tail is reached from the right: for tail = 164 the edge leaves at 180,
  // dips to the tip at 168 and returns at 150.
  const outline =
    `M26 4H${right - 22}Q${right} 4 ${right} 26V${bottom - 22}Q${right} ${bottom} ${right - 22} ${bottom}` +
    `H${tail + 16}L${tail + 4} ${bottom + 17}L${tail - 14} ${bottom}H26Q4 ${bottom} 4 ${bottom - 22}V26Q4 4 26 4Z`;
  return d.add(
    path(outline, PAINT.gold[2], 4.5, 'transform="translate(0 4)"'),
    path(outline, d.vertical('#FFFFFF', [0.6, '#FFFDF6'], '#FFF1CF'), 4.5),
  );
}

/** The dark box for the instruction of a tutorial step. */
export function instruction(width: number, height = 84): Drawing {
  const d = new Drawing(width, height);
  // The inner frame is 5 units further in and its radius is 5 smaller, which keeps the corners
  // parallel.
  return d.add(
    box(3, 3, width - 6, height - 6, 24, '#1B1A44', 5),
    box(8, 8, width - 16, height - 16, 19, 'none', 0, `stroke="${PAINT.gold[1]}" stroke-width="4"`),
  );
}

/** The bright frame around the control that a tutorial step waits for. */
export function spotlight(width: number, height: number): Drawing {
  const d = new Drawing(width + 60, height + 60);
  // The control's corner is at (30, 30), so the drawing belongs 30 units to the left of and above
  // the control.
  const ring = (grow: number, colour: string, line: number, opacity: number) =>
    box(
      30 - grow,
      30 - grow,
      width + grow * 2,
      height + grow * 2,
      34 + grow,
      'none',
      0,
      `stroke="${colour}" stroke-width="${line}" opacity="${opacity}"`,
    );
  // The glow gets stronger inwards, with opacities 0.14, 0.26 and 0.38. Its widest ring reaches 18
  // + 6 = 24 units out, within the border of 30. The yellow line on the dark one leaves (13 - 7) /
  // 2 = 3 units of dark on both sides.
  return d.add(
    ...[18, 13, 8].map((grow, i) => ring(grow, PAINT.yellow[1], 12, 0.14 + i * 0.12)),
    ring(2, INK, 13, 1),
    ring(2, PAINT.yellow[0], 7, 1),
  );
}
