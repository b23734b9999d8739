import { box, circle, Drawing, ellipse, frame, path, star, stroke } from './drawing.ts';
import { INK, PAINT, SURFACE } from './palette.ts';
import { BUTTON } from './widgets.ts';

/** The dark background panel of the merge grid and of other pages. */
export function darkPanel(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  return d.add(box(2.5, 2.5, width - 5, height - 5, 34, d.vertical(SURFACE.panelLit, SURFACE.panel), 5));
}

/** An empty cell of the merge grid. */
export function emptyCell(width: number, height: number): Drawing {
  const d = new Drawing(width, height);
  return d.add(
    box(3, 3, width - 6, height - 6, 17, '#222D68', 0, 'stroke="#1A2354" stroke-width="4"'),
    path(`M9 16V15Q9 6 20 6H${width - 20}Q${width - 9} 6 ${width - 9} 15V16Z`, '#1A2354', 0, 'opacity=".7"'),
  );
}

/** The disc behind a stage number in the stage strip. The current stage has a larger, golden one. */
export function stageDisc(current: boolean): Drawing {
  const size = current ? 64 : 40;
  const d = new Drawing(size, size);
  const fill = current ? d.vertical('#FFE58C', '#FFC24A', '#F79A2B') : d.vertical('#5665BA', '#3D4C9A');
  return d.add(circle(size / 2, size / 2, size / 2 - 3, fill, current ? 5 : 4));
}

/* The build button. All its parts have the same centre, so the page can stack them. */

const RING = { size: 220, radius: 95, width: 12 };
/** Colours of the full ring, clockwise from the bottom. */
const RAINBOW = ['#FF4F4F', '#FF9A30', '#FFE13A', '#6BE04A', '#36C8F0', '#4A74FF', '#A55CF2', '#FF5FB4'];

/** The highlight on the upper edge of the ring. */
function ringGleam(): string {
  const c = RING.size / 2;
  const [x, y] = [67, 72];
  return stroke(`M${c - x} ${c - y}A98.5 98.5 0 0 1 ${c + x} ${c - y}`, '#fff', 4, 0.32);
}

/** The empty ring around the build button. */
export function emptyRing(): Drawing {
  const d = new Drawing(RING.size, RING.size);
  const c = RING.size / 2;
  return d.add(
    circle(c, c + 4, 103, INK),
    circle(c, c, 103, '#2A2F66', 3),
    circle(c, c, 88, INK),
    circle(c, c, 82.5, 'none', 0, 'stroke="#2A2F66" stroke-width="1.5"'),
    ringGleam(),
  );
}

const channelsOf = (colour: string) => [1, 3, 5].map((at) => Number.parseInt(colour.slice(at, at + 2), 16));
const mixColours = (from: string, to: string, share: number) =>
  `rgb(${channelsOf(from).map((value, i) => Math.round(value + (channelsOf(to)[i] - value) * share))})`;

/** The full ring. The page shows a part of it as a progress bar, clockwise from the bottom. */
export function fullRing(): Drawing {
  const d = new Drawing(RING.size, RING.size);
  const c = RING.size / 2;
  const steps = 140;
  const point = (step: number) => {
    const angle = (step / steps) * 2 * Math.PI;
    return `${(c - RING.radius * Math.sin(angle)).toFixed(2)} ${(c + RING.radius * Math.cos(angle)).toFixed(2)}`;
  };
  const arcs = Array.from({ length: steps }, (_, i) => {
    const at = (i / steps) * (RAINBOW.length - 1);
    const colour = mixColours(RAINBOW[Math.floor(at)], RAINBOW[Math.ceil(at)], at % 1);
    const overlap = Math.min(steps, i + 1.3);
    return `<path d="M${point(i)}A${RING.radius} ${RING.radius} 0 0 1 ${point(overlap)}" fill="none" stroke="${colour}" stroke-width="${RING.width}"/>`;
  });
  return d.add(...arcs, ringGleam());
}

export function buildButton(pressed: boolean): Drawing {
  const d = new Drawing(172, 172);
  const wall = BUTTON.green[2];
  const y = pressed ? 89 : 84;
  return d.add(
    circle(86, 86, 84, INK),
    circle(86, 89, 78, wall),
    circle(86, y, 78, d.radial(0.35, 0.28, '#C9F58A', [0.55, '#70D03F'], '#3AA528')),
    ellipse(86, y - 46, 46, 17, '#fff', 0, `opacity="${pressed ? 0.2 : 0.42}"`),
  );
}

/* The parts of a monster's health bar: frame, current value (fill), and what was just lost (trail). */

export function hitPoints(part: 'frame' | 'fill' | 'trail'): Drawing {
  if (part === 'frame') return new Drawing(40, 14).add(box(1.5, 1.5, 37, 11, 5.5, '#3A1630', 3));
  const d = new Drawing(20, 9);
  const colours = part === 'fill' ? ['#FF9B86', '#F0564A', '#DC3540'] : ['#FFF0C0', '#FFD98A'];
  return d.add(box(0, 0, 20, 9, 4, d.vertical(...colours)));
}

/** The slim banner with the stage number on the rim of the field. */
export function stageBanner(width: number): Drawing {
  const d = new Drawing(width, 44);
  return d.add(
    path(`M4 4H${width - 4}L${width - 18} 22L${width - 4} 40H4L18 22Z`, d.vertical('#FFE58C', '#FFC24A', '#F79A2B'), 5),
    stroke(`M22 11H${width - 22}`, '#fff', 4, 0.6),
  );
}

/** The banner behind the announcement of a boss. */
export function bossBanner(width: number): Drawing {
  const d = new Drawing(width, 132);
  const band = (inset: number, y: number) => {
    const [left, right, bottom] = [4 + inset, width - 4 - inset, y + 112 - inset];
    return `M${left} ${y + inset}H${right}L${right - 30 + inset * 0.4} ${y + 56}L${right} ${bottom}H${left}L${left + 30 - inset * 0.4} ${y + 56}Z`;
  };
  return d.add(
    path(band(0, 15), PAINT.blood[2], 5),
    path(band(0, 4), d.vertical('#F0505A', PAINT.blood[1], '#7A1426'), 5),
    path(band(10, 4), 'none', 0, `stroke="${PAINT.gold[1]}" stroke-width="4.5" stroke-linejoin="round"`),
    stroke(`M52 22H${width - 52}`, '#fff', 5, 0.35),
  );
}

/* White pictures, so that they can be tinted. */

/** The circle that shows the range of a cannon. */
export function rangeCircle(): Drawing {
  const d = new Drawing(320, 320);
  const fill = d.radial(0.5, 0.5, [0, '#fff', 0.1], [0.5, '#fff', 0.14], [0.64, '#fff', 0.3]);
  return d.add(
    circle(160, 160, 155, fill),
    circle(160, 160, 155, 'none', 0, 'stroke="#fff" stroke-width="5" stroke-opacity=".85"'),
  );
}

/** The frame around a cell where a dragged cannon can go. */
export function putMark(): Drawing {
  const d = new Drawing(124, 124);
  const corner = 'M14 42V28Q14 14 28 14H42';
  const corners = [0, 90, 180, 270].map(
    (turn) => `<g transform="rotate(${turn} 62 62)">${stroke(corner, '#fff', 8)}</g>`,
  );
  return d.add(
    box(8, 8, 108, 108, 20, '#fff', 0, 'opacity=".26"'),
    frame(14, 14, 96, 96, 14, '#fff', 3, 0.5),
    ...corners,
  );
}

/** The badge for the type of a cannon or tower: light, shadow, god, demon or tower. */
export function typeBadge(type: number): Drawing {
  const d = new Drawing(28, 28);
  const looks = [
    { ground: ['#FFE58C', '#F7A63A'], sign: path(star(14, 14, 8.5, 5.4, 8), '#fff') },
    { ground: ['#B98CFF', '#5A22A6'], sign: path('M17 6.5A8 8 0 1 0 21.5 17A7 7 0 0 1 17 6.5Z', '#fff') },
    { ground: ['#FFF6BF', '#E39A1C'], sign: path('M7 19V10L11 13L14 7.5L17 13L21 10V19Z', '#fff', 1.6) },
    {
      ground: ['#F4523F', '#7A1426'],
      sign: path('M8 6Q8 11 11 12Q14 10.5 17 12Q20 11 20 6Q24 12 20 17Q18 21 14 22Q10 21 8 17Q4 12 8 6Z', '#fff'),
    },
    {
      ground: ['#8BE0A8', '#2F8E7A'],
      sign: path('M8 21V8H11V10.5H12.5V8H15.5V10.5H17V8H20V21H16V17.5Q16 15.5 14 15.5Q12 15.5 12 17.5V21Z', '#fff'),
    },
  ];
  const { ground, sign } = looks[type];
  return d.add(circle(14, 14, 12, d.vertical(...ground), 3), sign);
}
