import { resManager } from '../core/resManager.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Creates a turning portal, which shows that a page is still loading. */
export function loadingIndicator(): Node {
  const picture = new Sprite('portal');
  eachTick(picture, () => (picture.angle -= 4));
  return picture;
}

/**
 * Shows a loading animation until the bundles have arrived, then calls `fill`. It doesn't wait for slow ones: their
 * pictures appear later.
 */
export function fillWhenLoaded(bundles: readonly string[], page: Node, fill: () => void): void {
  const indicator = page.add(loadingIndicator());
  let missing = bundles.length;
  for (const name of bundles) {
    resManager.loadRes(name, () => {
      if (--missing > 0) return;
      indicator.destroy();
      fill();
    });
  }
}
