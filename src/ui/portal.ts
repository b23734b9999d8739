import { resManager } from '../core/resManager.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Turns on a page while its pictures are on their way. */
export function portal(): Node {
  const picture = new Sprite('portal');
  eachTick(picture, () => (picture.angle -= 4));
  return picture;
}

/** Fills a page when its pictures are there. Those that are long in coming show later, each in its place. */
export function openWith(bundles: readonly string[], page: Node, fill: () => void): void {
  const turning = page.add(portal());
  let missing = bundles.length;
  for (const name of bundles) {
    resManager.loadRes(name, () => {
      if (--missing > 0) return;
      turning.destroy();
      fill();
    });
  }
}
