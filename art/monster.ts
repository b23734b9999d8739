import { circle, Drawing } from './drawing.ts';
import { PAINT, type PaintName } from './palette.ts';
import { picture } from './picture.ts';

/**
 * Icons of the monsters. The first digit is the look, the second one the speed: 1 is fast. Three monsters are bosses.
 */
export const MONSTERS: Record<string, string> = {
  '00': 'frog',
  10: 'crab',
  20: 'ghost',
  21: 'fox',
  30: 'jack-o-lantern',
  31: 'wolf',
  40: 'penguin',
  41: 'tropical-fish',
  50: 'alien',
  51: 'alien-monster',
  60: 'skull',
  61: 'smiling-face-with-horns',
  boss0: 'ogre',
  boss1: 't-rex',
  boss2: 'goblin',
};

/** Icons that look to the left. They are flipped, because monsters look to the right. */
const FACES_LEFT = ['t-rex', 'tropical-fish'];

/** A monster in a square of this size, with additional space for its outline. */
export function monster(key: string, size: number, outline = 3.5): Drawing {
  const box = size + outline * 4;
  const name = MONSTERS[key];
  return new Drawing(box, box).add(picture(name, box / 2, box / 2, size, { outline, flip: FACES_LEFT.includes(name) }));
}

/** Icon and background colour for each status of a monster. */
export const MARKS: Record<string, [sign: string, ground: PaintName]> = {
  poison: ['test-tube', 'violet'],
  slow: ['snail', 'lime'],
  stun: ['dizzy', 'night'],
  paralysis: ['high-voltage', 'blue'],
  freeze: ['snowflake', 'white'],
  burn: ['fire', 'night'],
  fire: ['collision', 'night'],
  target: ['bullseye', 'white'],
  claw: ['cyclone', 'yellow'],
};

/** The mark for a status. It is small, but readable on any background. */
export function mark([sign, ground]: (typeof MARKS)[string]): Drawing {
  const d = new Drawing(40, 40);
  return d.add(
    circle(20, 20, 17.5, d.vertical(...PAINT[ground].slice(0, 2)), 4),
    picture(sign, 20, 20, 25, { outline: 0.8 }),
  );
}
