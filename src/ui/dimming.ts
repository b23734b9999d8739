import { Sprite } from '../engine/sprite.ts';

/** Creates a dark overlay that covers the page beneath and blocks touches to it. */
export function dimming(darkness = 170): Sprite {
  const dim = new Sprite('ui/pixel', 'dim');
  dim.width = 3000;
  dim.height = 3000;
  dim.tint = 0x0b1030;
  dim.opacity = darkness;
  dim.touch = {};
  return dim;
}
