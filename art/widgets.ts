import { box, circle, Drawing, ellipse, path, star } from './drawing.ts';
import { CELL_GROUND, GRADE, PAINT, STAR_BAND, SURFACE } from './palette.ts';

/** Colours of buttons: [top, bottom, rim]. */
export const BUTTON = {
  green: ['#A6EE5A', '#4DB92E', '#2C7D22'], // the main action
  yellow: ['#FFE46B', '#FDB022', '#B86A0A'], // watch a video, take a reward
  blue: ['#7FD4FF', '#2F93EC', '#1A5CA6'], // go somewhere, neutral
  red: ['#FF9B86', '#EE4A3E', '#9E2230'], // give up, delete
  grey: ['#D3D6E0', '#9DA3B5', '#6B7086'], // disabled
} as const;
export type ButtonColour = keyof typeof BUTTON;

/** A button without its text. When it is pressed, its face is lower and hides most of the rim. */
export function button(width: number, height: number, colour: ButtonColour = 'green', pressed = false): Drawing {
  const d = new Drawing(width, height);
  const [top, bottom, wall] = BUTTON[colour];
  const r = Math.min(26, height / 3);
  const lip = 8;
  const y = pressed ? lip - 1 : 3;
  d.add(
    box(3, y, width - 6, height - 6 - (pressed ? lip - 4 : 0), r, wall, 5),
    box(6, y + 3, width - 12, height - 12 - lip, r - 3, d.vertical(top, bottom)),
    box(
      13,
      y + 7,
      width - 26,
      (height - lip) * 0.3,
      (height - lip) * 0.15,
      '#fff',
      0,
      `opacity="${pressed ? 0.18 : 0.42}"`,
    ),
  );
  return d;
}

/** A round button for the sides of a page; its icon is drawn on top. */
export function roundButton(size: number, colour: ButtonColour = 'blue'): Drawing {
  const d = new Drawing(size, size);
  const [top, bottom, wall] = BUTTON[colour];
  const c = size / 2;
  const r = c - 6;
  d.add(
    circle(c, c + 3, r, wall, 5),
    circle(c, c - 1, r - 2, d.vertical(top, bottom)),
    ellipse(c, c - r * 0.52, r * 0.62, r * 0.26, '#fff', 0, 'opacity=".45"'),
  );
  return d;
}

export function closeButton(size = 72): Drawing {
  const d = roundButton(size, 'red');
  const a = size * 0.35;
  const b = size * 0.65;
  const cross = `M${a} ${a - 2}L${b} ${b - 2}M${b} ${a - 2}L${a} ${b - 2}`;
  return d.add(
    path(cross, 'none', size * 0.2),
    path(cross, 'none', 0, `stroke="#fff" stroke-width="${size * 0.11}" stroke-linecap="round"`),
  );
}

/** Popup panel: warm paper in an orange frame. */
export function panel(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  d.add(
    box(4, 12, width - 8, height - 16, 38, '#9C4F12', 5),
    box(4, 4, width - 8, height - 18, 38, d.vertical('#FFC65C', '#F08A24'), 5),
    box(12, 10, width - 24, height - 34, 31, 'none', 0, 'stroke="#fff" stroke-opacity=".5" stroke-width="3"'),
    box(19, 19, width - 38, height - 48, 25, SURFACE.paper, 4),
  );
  return d;
}

/** A row or box on the paper of a popup. */
export function row(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  return d.add(
    box(2, 2, width - 4, height - 4, 20, SURFACE.paperDeep, 0, `stroke="${SURFACE.paperLine}" stroke-width="3"`),
    box(7, 6, width - 14, 10, 5, '#fff', 0, 'opacity=".45"'),
  );
}

/** A paper card on a dark background, such as a row of a full page. */
export function card(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  return d.add(
    box(3, 6, width - 6, height - 9, 24, '#8E6A3A', 5),
    box(3, 3, width - 6, height - 13, 24, d.vertical('#FFF9EA', SURFACE.paper, SURFACE.paperDeep), 5),
    box(16, 8, width - 32, 8, 4, '#fff', 0, 'opacity=".9"'),
  );
}

/** The navigation bar with the five pages. */
export function pageBar(width: number): Drawing {
  const d = new Drawing(width, 122);
  return d.add(
    box(-10, 4, width + 20, 150, 0, d.vertical('#5063BC', '#2C3A82'), 5),
    box(0, 9, width, 4, 0, '#fff', 0, 'opacity=".25"'),
  );
}

/** A stripe that moves along the navigation bar. It fades out towards the bottom. */
export function barStripe(): Drawing {
  const d = new Drawing(88, 104);
  return d.add(path('M50 0H88L38 104H0Z', d.vertical([0, '#fff', 0.2], [1, '#fff', 0])));
}

/** The highlight behind the icon of the current page. */
export function pageLight(): Drawing {
  const d = new Drawing(140, 128);
  return d.add(
    path('M6 140V34Q6 6 34 6H106Q134 6 134 34V140Z', d.vertical('#FFE88F', '#FFBE3B', '#F08A24'), 5),
    box(24, 13, 92, 8, 4, '#fff', 0, 'opacity=".7"'),
  );
}

/** The title ribbon of a popup. Its ends hang behind the frame. */
export function ribbon(width: number, height = 92): Drawing {
  const d = new Drawing(width, height);
  const [light, mid, dark] = PAINT.red;
  const end = `M8 26H74V${height - 5}H8L26 ${(height + 21) / 2}Z`;
  d.add(
    path(end, dark, 5),
    `<g transform="translate(${width} 0) scale(-1 1)">${path(end, dark, 5)}</g>`,
    path(
      `M44 8Q${width / 2} -2 ${width - 44} 8V${height - 18}Q${width / 2} ${height - 28} 44 ${height - 18}Z`,
      d.vertical(light, [0.3, mid], mid, dark),
      5,
    ),
    path(
      `M58 17Q${width / 2} 7 ${width - 58} 17`,
      'none',
      0,
      'stroke="#fff" stroke-width="5" stroke-opacity=".5" stroke-linecap="round"',
    ),
  );
  return d;
}

/** A tab on the upper edge of a panel. The chosen one is higher and brighter. */
export function tab(width: number, height: number, chosen: boolean, dark = false): Drawing {
  const d = new Drawing(width, height);
  const top = chosen ? 3 : 9;
  const face = chosen
    ? d.vertical('#FFE88F', '#FFBE3B')
    : dark
      ? d.vertical('#5B6CC0', '#3D4C9A')
      : d.vertical('#E9C486', '#CF9C55');
  d.add(
    path(
      `M3 ${height + 4}V${top + 20}Q3 ${top} 23 ${top}H${width - 23}Q${width - 3} ${top} ${width - 3} ${top + 20}V${height + 4}Z`,
      face,
      5,
    ),
    box(16, top + 5, width - 32, 6, 3, '#fff', 0, `opacity="${chosen ? 0.7 : 0.3}"`),
  );
  return d;
}

/** The empty progress bar. */
export const barTrough = (width: number, height: number): Drawing =>
  new Drawing(width, height).add(box(2, 2, width - 4, height - 4, height / 2 - 2, '#3A2F5E', 4));

/** The frame of an item, by grade from 0 to 2. The picture and the count go on top. */
export function itemCell(size: number, grade: number): Drawing {
  const d = new Drawing(size, size);
  const { frame, ground } = GRADE[grade];
  d.add(
    box(3, 3, size - 6, size - 6, 20, frame, 4.5),
    box(10, 10, size - 20, size - 20, 13, d.radial(0.4, 0.3, '#fff', ...ground)),
    path(
      `M17 27Q17 17 27 17H${size * 0.5}`,
      'none',
      0,
      'stroke="#fff" stroke-width="4" stroke-linecap="round" opacity=".8"',
    ),
  );
  return d;
}

/** A cell of the merge grid; `ground` is an index of CELL_GROUND. */
export function gridCell(width: number, height: number, ground = 0): Drawing {
  const d = new Drawing(width, height);
  d.add(
    box(2, 2, width - 4, height - 4, 18, d.vertical(...CELL_GROUND[ground]), 4),
    box(7, 7, width - 14, height - 14, 13, 'none', 0, 'stroke="#fff" stroke-opacity=".2" stroke-width="3"'),
  );
  return d;
}

/** The star of a star cannon. The digit goes on top. */
export function starBadge(band: number, size = 44): Drawing {
  const d = new Drawing(size, size);
  const c = size / 2;
  return d.add(path(star(c, c, c - 2, c * 0.48, 5), d.vertical(...STAR_BAND[band].slice(0, 2)), 4));
}

/** The dark pill behind the amount of a currency. The icon covers its left end. */
export function counter(width: number, height = 46): Drawing {
  const d = new Drawing(width, height);
  return d.add(
    box(2, 2, width - 4, height - 4, height / 2 - 2, '#1B2456', 4),
    box(8, 6, width - 16, 8, 4, '#fff', 0, 'opacity=".14"'),
  );
}

export function redPoint(size = 28): Drawing {
  const d = new Drawing(size, size);
  const c = size / 2;
  return d.add(
    circle(c, c, c - 2, '#fff', 3),
    circle(c, c, c - 5.5, d.radial(0.35, 0.3, '#FF9A8A', '#F0352F', '#C4142A')),
  );
}
