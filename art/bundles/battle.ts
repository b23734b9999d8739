import { bossBanner, hitPoints, putMark, rangeCircle } from '../battlePage.ts';
import { bullet, SHOTS } from '../bullet.ts';
import { type Bundle, group, plain, steps, stretched, tiled } from '../bundle.ts';
import {
  CONFETTI,
  confetti,
  flash,
  groundShadow,
  hit,
  laser,
  lightning,
  muzzleFlash,
  ORBS,
  orb,
  puff,
  ring,
  smallStar,
  smoke,
  spark,
} from '../effect.ts';
import { gate, plate, portal, stone, tile } from '../field.ts';
import { MONSTERS, monster } from '../monster.ts';
import { icon } from '../picture.ts';
import { road } from '../road.ts';

export const field = (): Bundle => ({
  ...group('floor/', steps(2), (odd) => tiled(tile(odd === 1))),
  plate: stretched(plate(96, 100), [40, 40, 40, 44]),
  ...group('stone/', steps(2), (kind) => plain(stone(kind))),
  ...group('road/', steps(12), (index) => tiled(road(index))),
  portal: plain(portal()),
  'portal/ring': plain(portal('ring')),
  'portal/swirl': plain(portal('swirl')),
  gate: plain(gate()),
  put: plain(putMark()),
  range: plain(rangeCircle(), 1),
});

/** What a monster suffers from. */
const MARKS = {
  poison: 'test-tube',
  slow: 'snail',
  lock: 'dizzy',
  mabi: 'high-voltage',
  freeze: 'snowflake',
  burn: 'fire',
  fire: 'collision',
  biaoji: 'bullseye',
  xi: 'cyclone',
  focus: 'red-triangle-pointed-down',
};

export const monsters = (): Bundle => ({
  ...group('monster/', MONSTERS, (_, key) => plain(monster(key, key.startsWith('boss') ? 112 : 76))),
  'hp/frame': stretched(hitPoints('frame'), [7, 6, 7, 6]),
  'hp/fill': stretched(hitPoints('fill'), [4, 4, 4, 4]),
  'hp/trail': stretched(hitPoints('trail'), [4, 4, 4, 4]),
  ...group('mark/', MARKS, (name) => plain(icon(name, 32, 2.5))),
});

export const effects = (): Bundle => ({
  ...group('bullet/', SHOTS, (_, id) => plain(bullet(id), 1.5)),
  ...group('lightning/', steps(3), (frame) => plain(lightning(frame), 1)),
  ...group('laser/', steps(2), (frame) => tiled(laser(frame), 1)),
  ...group('orb/', ORBS, (_, kind) => plain(orb(kind), 1.5)),
  ...group('hit/', steps(4), (frame) => plain(hit(frame, 'honey'), 1.5)),
  ...group('hit1/', steps(4), (frame) => plain(hit(frame, 'violet'), 1.5)),
  muzzle: plain(muzzleFlash(), 1.5),
  'fx/cloud': plain(puff()),
  'fx/ring': plain(ring(), 1),
  'fx/star': plain(smallStar()),
  'fx/flash': plain(flash(), 0.5),
  'fx/smoke': plain(smoke(), 1),
  'fx/spark': plain(spark()),
  'fx/shadow': plain(groundShadow(), 1),
  ...group('fx/confetti', CONFETTI, (shape) => plain(confetti(shape))),
  banner: stretched(bossBanner(160), [60, 65, 60, 65]),
});
