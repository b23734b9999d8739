import { barrel, barrels, lightTurret } from './cannonLight.ts';
import { BEAST, DEMON, GOD, LIGHT, type Medal, SHADOW, STAR_LIGHT, STAR_SHADOW } from './cannonLooks.ts';
import { blades, focusHead, orb, shadowTurret } from './cannonShadow.ts';
import { circle, Drawing, ellipse, pair, path, star } from './drawing.ts';
import { INK, PAINT, type Paint } from './palette.ts';
import { picture } from './picture.ts';

/*
 * A cannon is 128 x 128, turns around (64, 76) and shoots upwards. Three layers:
 *   stand   stays still, lit from the top left
 *   turret  turns with the barrel, so its light is even on both sides
 *   emblem  stays upright on top (star cannons, beasts, gods and demons)
 */
export const LAYERS = ['stand', 'turret', 'emblem'] as const;
export type Layer = (typeof LAYERS)[number];
type Layers = Partial<Record<Layer, (d: Drawing) => void>>;

/** Returns the outline of a stand whose centre is at this height. */
type Outline = (y: number) => string;

/** Draws a stand as seen from above: shadow, side, bright top and dark middle. */
function stand(d: Drawing, outline: Outline, paint: Paint, middle: string): void {
  d.add(
    ellipse(67, 86, 48, 42, d.glow('#0B1030', 0.8)),
    path(outline(82), paint[2], 4),
    path(outline(76), d.radial(0.28, 0.18, ...paint), 4),
    middle,
  );
}

const roundOutline =
  (r: number): Outline =>
  (y) =>
    `M${64 - r} ${y}a${r} ${r} 0 1 0 ${r * 2} 0a${r} ${r} 0 1 0 ${-r * 2} 0Z`;
const starOutline =
  (r: number, inner: number, points: number): Outline =>
  (y) =>
    star(64, y, r, inner, points);
const hollow = (r: number) => circle(64, 76, r, INK, 0, 'opacity=".4"');

/** The wings of star cannons and gods. */
function feathers(d: Drawing, paint: Paint): string {
  const fill = d.horizontal(paint[1], paint[0], '#fff');
  const shapes = [
    'M80 92Q104 108 116 102Q110 116 82 110Z',
    'M82 80Q108 92 125 82Q119 102 86 100Z',
    'M80 64Q112 72 126 50Q128 86 86 88Z',
  ];
  return pair(shapes.map((shape) => path(shape, fill, 3.5)).join(''));
}

/** An icon in a ring. */
function medal(d: Drawing, name: string, size: number, rim: Paint): void {
  const r = size * 0.64;
  d.add(
    circle(64, 80, r, d.radial(0.35, 0.25, ...rim), 4),
    circle(64, 80, r - 5, d.radial(0.5, 0.4, '#5B4BA6', PAINT.night[2])),
    picture(name, 64, 80, size, { outline: 2 }),
  );
}

/** The look of a cannon changes every three levels. */
const tierOf = (level: number) => Math.floor((level - 1) / 3);

const light = (level: number): Layers => ({
  stand: (d) => stand(d, roundOutline(39 + tierOf(level)), tierOf(level) === 3 ? PAINT.gold : PAINT.steel, hollow(32)),
  turret: (d) => lightTurret(d, LIGHT[level - 1], tierOf(level)),
});

const shadow = (level: number): Layers => ({
  stand: (d) => {
    const tier = tierOf(level);
    const middle = path(star(64, 76, 34, 25, 4), PAINT.night[2]);
    stand(d, starOutline(44 + tier, 32 + tier, 4), PAINT[SHADOW[level - 1].paint], middle);
  },
  turret: (d) => shadowTurret(d, SHADOW[level - 1]),
});

const starLight = (level: number): Layers => {
  const look = STAR_LIGHT[level - 13];
  const paint = PAINT[look.paint];
  return {
    stand: (d) => stand(d, starOutline(45, 38, 12), PAINT.gold, hollow(33)),
    turret: (d) => d.add(feathers(d, paint), barrels(d, look, paint)),
    emblem: (d) => medal(d, look.emblem, 42, PAINT.gold),
  };
};

const starShadow = (level: number): Layers => {
  const look = STAR_SHADOW[level - 13];
  const paint = PAINT[look.paint];
  return {
    stand: (d) => stand(d, starOutline(46, 32, 8), paint, hollow(29)),
    turret: (d) => d.add(blades(d, 3, paint), focusHead(d, look.focus, paint)),
    emblem: (d) => medal(d, look.emblem, 42, PAINT.violet),
  };
};

/** Guardian beasts: an animal on an eight-sided stand, with one short barrel. */
const beast = ({ paint, plate, emblem }: (typeof BEAST)[number]): Layers => ({
  stand: (d) => stand(d, starOutline(46, 43, 8), PAINT[plate], hollow(36)),
  turret: (d) => d.add(barrel(d, [64, 4, 36], 'rim', PAINT[paint])),
  emblem: (d) => d.add(picture(emblem, 64, 76, 78, { outline: 4 })),
});

/** Gods and demons are the largest cannons. Gods are white and gold, demons are black and dark red. */
const god = ({ paint, emblem }: Medal): Layers => ({
  stand: (d) => stand(d, starOutline(46, 40, 16), PAINT.white, hollow(32)),
  turret: (d) =>
    d.add(
      feathers(d, PAINT.gold),
      barrels(d, { outer: [26, 18, 20] }, PAINT.gold),
      barrels(d, { middle: [4, 34], muzzle: 'brake' }, PAINT[paint]),
    ),
  emblem: (d) => medal(d, emblem, 50, PAINT.gold),
});

const demon = ({ paint, emblem }: Medal): Layers => ({
  stand: (d) => stand(d, starOutline(46, 34, 9), PAINT.blood, hollow(32)),
  turret: (d) => {
    const horn = path('M78 66Q122 52 110 3Q94 16 90 34Q86 50 70 58Z', d.vertical(...PAINT.blood), 4);
    d.add(blades(d, 3, PAINT.blood), pair(horn), orb(d, 64, 28, 18, PAINT[paint]));
  },
  emblem: (d) => medal(d, emblem, 50, PAINT[paint]),
});

function layersOf(id: number): Layers {
  const level = id % 100;
  const isLight = id < 200;
  if (level <= 12) return isLight ? light(level) : shadow(level);
  if (level <= 18) return isLight ? starLight(level) : starShadow(level);
  if (level <= 22) return beast(BEAST[id]);
  return isLight ? god(GOD[level - 31]) : demon(DEMON[level - 31]);
}

/** Ids of all cannons: 100 x line + level. */
export const CANNONS = [1, 2].flatMap((line) =>
  [...Array(18).keys(), 20, 21, 30, 31, 32, 33, 34, 35].map((level) => line * 100 + level + 1),
);

/** Draws the given layers of a cannon. Returns undefined if the cannon has none of them. */
export function cannon(id: number, layers: readonly Layer[] = LAYERS): Drawing | undefined {
  const parts = layersOf(id);
  if (!layers.some((layer) => parts[layer])) return undefined;
  const d = new Drawing(128, 128);
  for (const layer of layers) parts[layer]?.(d);
  return d;
}
