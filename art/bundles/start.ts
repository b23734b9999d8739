import { type Bundle, pictures, plain, stretched, tiled } from '../bundle.ts';
import { box, Drawing, path, star } from '../drawing.ts';
import { groundShadow, hit, muzzleFlash, shot } from '../effect.ts';
import { portal } from '../field.ts';
import { logo } from '../logo.ts';
import { monster } from '../monster.ts';
import { SKY } from '../palette.ts';
import { icon } from '../picture.ts';
import { cloud, doorway, land, palaceTower, rampart, rays, sky } from '../scene.ts';
import { barFill } from '../smallWidgets.ts';
import { barTrough, button, roundButton } from '../widgets.ts';
import { cannonLayers } from './cannons.ts';

/** The cannons on the wall. */
const CANNONS = [111, 114, 112, 213, 204];
/** The monsters on the road, with their sizes. */
const MONSTERS = { boss1: 124, 31: 78, 50: 50, '00': 46, 20: 42, boss0: 160, 30: 56, 40: 54, 10: 84, boss2: 116 };
const SHOTS = { red: 'red', ice: 'ice', honey: 'honey', violet: 'violet' } as const;

/** The start screen. */
export const startBundle = (): Bundle => ({
  'start/sky': tiled(sky(8, 256, SKY.morning), 1),
  'start/rays': plain(rays(1000, 1000, { reach: 500 }), 0.4),
  'start/cloud1': plain(cloud(0), 1),
  'start/cloud2': plain(cloud(1), 1),
  'start/cloud3': plain(cloud(2), 1),
  'start/land': plain(land(1100), 1),
  'start/tower': plain(palaceTower(), 1.5),
  // Extra height for phones that keep the lower edge of the screen free.
  'start/wall': tiled(rampart(84, 556)),
  'start/door': plain(doorway(500, 196), 1.5),
  'start/logo': plain(logo(), 1.5),
  'start/gleam': plain(new Drawing(60, 60).add(path(star(30, 30, 30, 6.6, 4), '#fff'))),
  'start/line': tiled(new Drawing(4, 4).add(box(0, 0, 4, 4, 0, '#fff')), 1),
  'start/shadow': plain(groundShadow(), 1),
  'start/portal': plain(portal(), 1),
  'start/muzzle': plain(muzzleFlash(), 1),
  'start/hit': plain(hit(1, 'violet'), 1),
  'start/button': stretched(button(100, 118), [46, 50, 46, 50]),
  'start/bar': stretched(barTrough(76, 52), [26, 25, 26, 25]),
  'start/bar-fill': stretched(barFill(42, 'yellow'), [26, 20, 26, 20]),
  'start/gift': plain(roundButton(84, 'yellow').add(icon('wrapped-gift', 46, 2.5).group('translate(14 12)'))),
  'start/phone': plain(
    roundButton(84, 'yellow').add(icon('mobile-phone-with-arrow', 46, 2.5).group('translate(14 12)')),
  ),
  ...pictures('start/monster/', MONSTERS, (size, key) => plain(monster(key, size), 1.5)),
  ...pictures('start/shot/', SHOTS, (paint) => plain(shot(120, paint))),
  ...Object.assign({}, ...CANNONS.map((id) => cannonLayers('start/', id, id === 112 ? 2.5 : 2))),
});
