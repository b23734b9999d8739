import { box, circle, Drawing, frame, mirrored, path, stroke } from './drawing.ts';
import { PAINT } from './palette.ts';
import { BUTTON, type ButtonColour } from './widgets.ts';

/** The fill of a progress bar, to lie in its trough with a gap of 5. */
export function barFill(height: number, colour: ButtonColour): Drawing {
  const width = height + 20;
  const d = new Drawing(width, height);
  const [top, bottom] = BUTTON[colour];
  return d.add(
    box(0, 0, width, height, height / 2, d.down(top, bottom)),
    box(height * 0.28, height * 0.14, width - height * 0.56, height * 0.28, height * 0.14, '#fff', 0, 'opacity=".55"'),
  );
}

export function toggle(on: boolean): Drawing {
  const d = new Drawing(104, 56);
  const [top, bottom, wall] = BUTTON[on ? 'green' : 'grey'];
  const x = on ? 76 : 28;
  return d.add(
    box(3, 3, 98, 50, 25, wall, 5),
    box(7, 9, 90, 40, 20, d.down(bottom, top)),
    circle(x, 28, 22, d.ball(0.35, 0.25, '#FFFFFF', '#F4F0FF', '#B9B2DC'), 4.5),
  );
}

/** Turns pages of a list. */
export function arrow(way: 'left' | 'right'): Drawing {
  const d = new Drawing(64, 76);
  const shape = (y: number) =>
    `M12 ${y + 10}Q12 ${y - 2} 23 ${y + 4}L53 ${y + 25}Q60 ${y + 31} 53 ${y + 37}L23 ${y + 58}Q12 ${y + 64} 12 ${y + 52}Z`;
  const pointer =
    path(shape(8), BUTTON.yellow[2], 5) +
    path(shape(3), d.down(...BUTTON.yellow.slice(0, 2)), 5) +
    stroke('M22 15L40 28', '#fff', 5, 0.6);
  return d.add(way === 'right' ? pointer : mirrored(pointer, 32));
}

/** From a value to the next one. */
export function nextValue(): Drawing {
  const d = new Drawing(36, 32);
  return d.add(path('M4 11H17V4L32 16L17 28V21H4Z', d.down('#7FD94A', '#4DB92E'), 3.5));
}

export function check(): Drawing {
  const d = new Drawing(40, 40);
  return d.add(
    circle(20, 20, 17, d.down(...BUTTON.green.slice(0, 2)), 4),
    stroke('M12 20.5L18 27L28.5 14.5', '#fff', 5.5),
  );
}

/** Short messages that rise and fade. */
export function tip(): Drawing {
  const d = new Drawing(120, 72);
  return d.add(
    box(2.5, 2.5, 115, 67, 24, '#1B1A44', 5, 'fill-opacity=".92" stroke-opacity=".92"'),
    frame(8, 8, 104, 56, 19, '#8C9BEA', 3, 0.7),
  );
}

/** The dark capsule that carries a running time. */
export function timeBadge(): Drawing {
  return new Drawing(48, 30).add(box(1.5, 1.5, 45, 27, 13.5, '#1B2050', 3));
}

/** A small capsule to be tinted: levels, counts, tags. */
export function capsule(): Drawing {
  return new Drawing(48, 34).add(box(2, 2, 44, 30, 15, '#fff', 4));
}

/** A blue card on dark ground; grey-blue while it is locked. */
export function blueCard(locked: boolean): Drawing {
  const d = new Drawing(96, 108);
  const face = locked ? d.down('#5766B4', '#42509A') : d.down('#7182E0', '#4A5BB8');
  return d.add(
    box(3, 8, 90, 97, 22, '#1E2F72', 5),
    box(3, 3, 90, 92, 22, face, 5),
    box(16, 8, 64, 7, 3.5, '#fff', 0, `opacity="${locked ? 0.25 : 0.4}"`),
  );
}

/** A coin-like disc for medals. */
export function medallion(paint: readonly string[]): Drawing {
  const d = new Drawing(88, 88);
  return d.add(
    circle(44, 45, 40, paint[2], 4),
    circle(44, 43, 39, d.ball(0.35, 0.25, ...paint)),
    circle(44, 43, 29, 'none', 0, 'stroke="#fff" stroke-width="3.5" stroke-opacity=".45"'),
  );
}

/** What a star cannon stands on, below its stand and around the same point: a jewelled ring. */
export function pedestal(): Drawing {
  const d = new Drawing(128, 128);
  const jewel = (turn: number) =>
    `<g transform="rotate(${turn} 64 75)">${path('M64 23L71 32L64 41L57 32Z', d.down(...PAINT.ice), 3)}</g>`;
  return d.add(
    circle(64, 75, 62, d.glow(PAINT.blue[1], 0.9)),
    circle(64, 75, 50, d.ball(0.3, 0.2, ...PAINT.gold), 4),
    circle(64, 75, 43, d.ball(0.4, 0.3, '#A9E2FF', '#3F6FE0', '#28378C'), 3.5),
    ...[45, 135, 225, 315, 0, 90, 180, 270].map(jewel),
  );
}

/** Signs for round buttons, where the ready-made ones bring a square of their own. */
export const SIGNS = {
  pause: 'M19 16V48M45 16V48',
  play: 'M22 14L50 32L22 50Z',
  speed: 'M12 16L32 32L12 48ZM34 16L54 32L34 48Z',
  chevron: 'M24 12L44 32L24 52',
  plus: 'M32 14V50M14 32H50',
  back: 'M28 12L10 30L28 48M12 30H40Q54 30 54 44V50',
};
export function sign(name: keyof typeof SIGNS): Drawing {
  const closed = SIGNS[name].includes('Z');
  const [width, fill] = closed ? [5, '#fff'] : [11, 'none'];
  return new Drawing(64, 64).add(
    path(SIGNS[name], 'none', width + 8),
    path(SIGNS[name], fill, 0, `stroke="#fff" stroke-width="${width}" stroke-linejoin="round" stroke-linecap="round"`),
  );
}
