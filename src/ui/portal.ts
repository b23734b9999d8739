import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Turns on a page while its pictures are on their way. */
export function portal(): Node {
  const picture = new Sprite('portal');
  eachTick(picture, () => (picture.angle -= 4));
  return picture;
}
