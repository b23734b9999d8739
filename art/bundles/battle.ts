import { bossBanner, hitPoints, putMark, rangeCircle, stageBanner } from '../battlePage.ts';
import { bullet, SHOTS } from '../bullet.ts';
import { type Bundle, numbers, pictures, plain, stretched, tiled } from '../bundle.ts';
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
import { crack, gate, plate, portal, RUBBLE, rubble, ruin, stone, tile } from '../field.ts';
import { MARKS, MONSTERS, mark, monster } from '../monster.ts';
import { icon } from '../picture.ts';
import { road } from '../road.ts';

export const field = (): Bundle => ({
  ...pictures('floor/', numbers(2), (odd) => tiled(tile(odd === 1))),
  plate: stretched(plate(96, 100), [40, 40, 40, 44]),
  ...pictures('stone/', numbers(2), (kind) => plain(stone(kind))),
  ...pictures('road/', numbers(12), (index) => tiled(road(index))),
  portal: plain(portal()),
  gate: plain(gate()),
  ruin: plain(ruin()),
  put: plain(putMark()),
  range: plain(rangeCircle(), 1),
});

export const monsters = (): Bundle => ({
  ...pictures('monster/', MONSTERS, (_, key) => plain(monster(key, key.startsWith('boss') ? 112 : 76))),
  'hp/frame': stretched(hitPoints('frame'), [7, 6, 7, 6]),
  'hp/fill': stretched(hitPoints('fill'), [4, 4, 4, 4]),
  'hp/trail': stretched(hitPoints('trail'), [4, 4, 4, 4]),
  ...pictures('mark/', MARKS, (look) => plain(mark(look))),
  'mark/focus': plain(icon('red-triangle-pointed-down', 32, 2.5)),
});

export const effects = (): Bundle => ({
  ...pictures('bullet/', SHOTS, (_, id) => plain(bullet(id), 1.5)),
  ...pictures('lightning/', numbers(3), (frame) => plain(lightning(frame), 1)),
  ...pictures('laser/', numbers(2), (frame) => tiled(laser(frame), 1)),
  ...pictures('orb/', ORBS, (_, kind) => plain(orb(kind), 1.5)),
  ...pictures('hit/', numbers(4), (frame) => plain(hit(frame, 'honey'), 1)),
  ...pictures('hit1/', numbers(4), (frame) => plain(hit(frame, 'violet'), 1)),
  muzzle: plain(muzzleFlash(), 1),
  'fx/cloud': plain(puff()),
  'fx/ring': plain(ring(), 1),
  'fx/star': plain(smallStar()),
  'fx/flash': plain(flash(), 0.5),
  'fx/smoke': plain(smoke(), 1),
  'fx/spark': plain(spark()),
  'fx/crack': plain(crack(), 1),
  'fx/shadow': plain(groundShadow(), 1),
  ...pictures('fx/confetti', CONFETTI, (shape) => plain(confetti(shape))),
  ...pictures('fx/rubble', RUBBLE, (_, kind) => plain(rubble(kind))),
  banner: stretched(bossBanner(160), [60, 65, 60, 65]),
  'banner/stage': stretched(stageBanner(80), [30, 21, 30, 21]),
});
