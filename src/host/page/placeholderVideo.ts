/**
 * The animation that replaces a rewarded video, 750 x 1334 units, drawn from back to front: a cannon on the palace wall
 * shoots at a chest in the sky until it opens. style.ts animates the parts by their class names.
 */

const INK = '#231F45';

/** Colours from top to bottom, or for balls from the lit point outwards. */
const GRADIENTS: Record<string, string[]> = {
  sky: ['#1E7FC2', '#45BDE6', '#B8F0EC', '#FFF2C0'],
  far: ['#8ADBD6', '#4FB7B0'],
  grass: ['#C4F08A', '#9BDB72', '#6DB84E'],
  stone: ['#FFF9EA', '#E6CD9C'],
  wall: ['#4A5BA8', '#2C3A78', '#1E2860'],
  wood: ['#FFDFA0', '#F79A2B', '#B3560F'],
  dark: ['#5E2A0C', '#3A1530'],
  gold: ['#FFF6BF', '#FFC93C', '#C07A10'],
  steel: ['#F4F8FF', '#A9B7D0', '#5C6A8C'],
  red: ['#FFB3A1', '#F4523F', '#A81F2B'],
  frog: ['#C9F58A', '#6FCB3C', '#2F8A2B'],
  ghost: ['#FFFFFF', '#E6C8FF', '#A55CF2'],
  halo: ['#FFFBE0', '#FFF6D4D0', '#FFFFFF60', '#FFFFFF00'],
};
/** Gradients of round things, and where the light falls on them. All others are lit from above. */
const BALLS: Record<string, string> = {
  steel: 'cx=".35" cy=".2" r=".85"',
  frog: 'cx=".35" cy=".2" r=".85"',
  ghost: 'cx=".35" cy=".2" r=".85"',
  halo: '',
};

const gradients = Object.entries(GRADIENTS).map(([name, colours]) => {
  const stops = colours.map((colour, i) => `<stop offset="${i / (colours.length - 1)}" stop-color="${colour}"/>`);
  const [tag, light] = name in BALLS ? ['radialGradient', BALLS[name]] : ['linearGradient', 'x2="0" y2="1"'];
  return `<${tag} id="play-${name}" ${light}>${stops.join('')}</${tag}>`;
});

const paint = (colour: string) => (colour in GRADIENTS ? `url(#play-${colour})` : colour);
const path = (d: string, fill: string, outline = 0, more = '') =>
  `<path d="${d}" fill="${paint(fill)}"${outline ? ` stroke="${INK}" stroke-width="${outline}"` : ''} ${more}/>`;
const oval = (x: number, y: number, rx: number, ry: number, fill: string, outline = 0, more = '') =>
  path(`M${x - rx} ${y}a${rx} ${ry} 0 1 0 ${2 * rx} 0a${rx} ${ry} 0 1 0 ${-2 * rx} 0Z`, fill, outline, more);
const box = (x: number, y: number, w: number, h: number, r: number, fill: string, outline = 0, more = '') =>
  `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" fill="${paint(fill)}"${
    outline ? ` stroke="${INK}" stroke-width="${outline}"` : ''
  } ${more}/>`;
/** The animated class is on an inner group, because its transforms would replace the position of the outer one. */
const group = (x: number, y: number, scale: number, name: string, ...shapes: string[]) =>
  `<g transform="translate(${x} ${y}) scale(${scale})"><g class="${name}">${shapes.join('')}</g></g>`;
const shine = (d: string, width: number) =>
  path(d, 'none', 0, `stroke="#fff" stroke-width="${width}" stroke-opacity=".6"`);
const times = (count: number, draw: (i: number) => string) => Array.from({ length: count }, (_, i) => draw(i)).join('');

/** Rays around (0, 0). */
function rays(count: number, reach: number, colour: string): string {
  const at = (turn: number) => `${(reach * Math.sin(turn)).toFixed(0)} ${(-reach * Math.cos(turn)).toFixed(0)}`;
  const step = (2 * Math.PI) / count;
  return path(
    times(count, (i) => `M0 0L${at((i - 0.25) * step)}L${at((i + 0.25) * step)}Z`),
    colour,
  );
}

function corners(points: number, outer: number, inner: number): string {
  const at = (i: number) => {
    const [turn, reach] = [(i * Math.PI) / points, i % 2 ? inner : outer];
    return `${(reach * Math.sin(turn)).toFixed(1)} ${(-reach * Math.cos(turn)).toFixed(1)}`;
  };
  return `M${Array.from({ length: 2 * points }, (_, i) => at(i)).join('L')}Z`;
}
const star = (r: number) => path(corners(5, r, r / 2), 'gold', 4);

const cloud = (x: number, y: number, scale: number, name: string) =>
  group(
    x,
    y,
    scale,
    name,
    path(
      'M30 78Q6 78 8 58Q12 42 32 44Q36 14 68 16Q86 -2 112 10Q130 18 132 34Q160 26 172 46Q196 46 194 64Q192 78 172 78Z',
      '#fff',
    ),
  );

const coin =
  oval(0, 4, 22, 20, '#C07A10', 4) +
  oval(0, 0, 22, 20, 'gold', 4) +
  oval(0, 0, 11, 10, 'none', 0, 'stroke="#C07A10" stroke-width="3"');

/** The chest is drawn around (120, 110) and is 240 wide. */
const bands = (top: number, height: number) =>
  box(46, top, 26, height, 5, 'gold', 5) + box(168, top, 26, height, 5, 'gold', 5);
const chestBody =
  box(22, 108, 196, 90, 13, 'wood', 6) +
  box(32, 115, 176, 11, 5.5, '#fff', 0, 'opacity=".4"') +
  bands(106, 93) +
  box(96, 96, 48, 50, 12, 'gold', 6) +
  oval(120, 116, 7, 7, INK) +
  path('M117 118h6v14h-6Z', INK);
const closedLid =
  path('M22 112V84Q22 44 64 44H176Q218 44 218 84V112Z', 'wood', 6) + shine('M40 80Q42 60 66 58H112', 8) + bands(45, 66);
const openLid =
  path('M26 104L12 52Q10 22 44 16Q120 2 196 16Q230 22 228 52L214 104Z', 'wood', 6) +
  path('M40 100L30 56Q28 38 50 34Q120 22 190 34Q212 38 210 56L200 100Z', 'dark', 5) +
  [
    [64, 98],
    [178, 98],
    [96, 84],
    [146, 82],
    [120, 68],
    [120, 98],
  ]
    .map(([x, y]) => `<g transform="translate(${x} ${y})">${coin}</g>`)
    .join('');

const chest = group(
  375,
  520,
  1.5,
  'float',
  `<g transform="translate(-120 -120)"><g class="knocked"><g class="shut">${closedLid}</g><g class="open">${openLid}</g>${chestBody}</g></g>`,
);

/** The cannon is drawn around (0, 0), where it turns, and points upwards. */
const cannon =
  oval(0, 8, 44, 42, '#5C6A8C', 4) +
  oval(0, 0, 44, 42, 'steel', 4) +
  `<g class="recoil">${
    box(-13, -66, 26, 60, 5, 'red', 4) + path('M-22 -70H22L13 -50H-13Z', 'red', 4) + oval(0, -68, 14, 4, INK)
  }${oval(0, 0, 30, 30, 'red', 4)}${path('M-20 -8Q-15 -23 0 -24Q15 -23 20 -8Q0 -18 -20 -8Z', '#fff', 0, 'opacity=".6"')}</g>` +
  `<g transform="translate(0 2) scale(.62)">${star(22)}</g>`;

const eyes = (y: number, apart: number) =>
  [-apart, apart].map((x) => oval(x, y, 9, 11, '#fff', 4) + oval(x, y + 1, 4, 6, INK)).join('');
const smile = (y: number) => path(`M-14 ${y}Q0 ${y + 26} 14 ${y}Z`, '#A81F2B', 4);
const frog =
  [-26, 26].map((x) => oval(x, -34, 17, 17, 'frog', 4)).join('') +
  oval(0, 0, 52, 42, 'frog', 4) +
  eyes(-34, 26) +
  smile(0);
const ghost =
  path('M-44 44V-8Q-44 -54 0 -54Q44 -54 44 -8V44L30 34L15 46L0 34L-15 46L-30 34Z', 'ghost', 4) +
  eyes(-14, 15) +
  smile(6);

const merlons = times(10, (i) => box(-30 + i * 84, 1104, 54, 70, 9, 'stone', 5));
const bricks = times(4, (line) =>
  times(10, (i) => box(-41 + i * 84 + (line % 2) * 42, 1208 + line * 44, 78, 38, 9, '#8FA2F0', 0, 'opacity=".12"')),
);

/** The road from the hill to the wall. `grow` makes it wider. */
const road = (grow: number, colour: string) => {
  const [far, bend, near] = [12 * grow, 34 * grow, 100 * grow];
  return path(
    `M${500 - far} 897C${500 - far} 940 ${330 - bend} 930 ${330 - bend} 975C${330 - bend} 1040 ${390 - near} 1040 ${390 - near} 1180` +
      `H${390 + near}C${390 + near} 1050 ${330 + bend} 1020 ${330 + bend} 975C${330 + bend} 945 ${500 + far} 945 ${500 + far} 897Z`,
    colour,
  );
};

/** Coins and stars that fly out of the chest, each in its own direction. */
const burst = times(10, (i) => `<g class="burst" style="--way:${i * 36 + 10}deg">${i % 2 ? coin : star(18)}</g>`);

export const animation = `<svg class="play" viewBox="0 0 750 1334" preserveAspectRatio="xMidYMax slice" aria-hidden="true"
  stroke-linejoin="round" stroke-linecap="round"><defs>${gradients.join('')}</defs>
${box(-400, -400, 1550, 1734, 0, 'sky')}
${group(375, 520, 1, 'turn', rays(16, 1100, 'rgba(255,255,255,.22)'))}
${cloud(60, 250, 0.8, 'drift')}${cloud(520, 330, 1, 'drift late')}${cloud(90, 700, 1.1, 'drift late')}
${oval(40, 1010, 290, 130, 'far')}${oval(700, 1010, 320, 150, 'far')}
${path('M-400 1000Q180 880 375 890Q570 880 1150 1000V1334H-400Z', 'grass')}
${road(1.26, '#8A5A2B')}${road(1.16, '#D9A55C')}${road(1, '#F7DDA0')}
${merlons}
${group(375, 520, 1, 'halo', oval(0, 0, 330, 330, 'halo'))}
${group(375, 1000, 1, 'shot', star(28))}
${chest}
${group(375, 640, 1, 'hit', path(corners(9, 70, 34), '#fff', 0, 'stroke="#FFCB2E" stroke-width="8"'))}
${group(375, 500, 1, 'bursts', burst)}
${group(150, 1086, 1.1, 'hop', frog)}${group(600, 1084, 1.05, 'hop late', ghost)}
${box(-400, 1160, 1550, 30, 0, 'stone', 5)}${box(-400, 1190, 1550, 200, 0, 'wall', 5)}${bricks}
${group(375, 1112, 1.9, 'cannon', cannon)}
</svg>`;
