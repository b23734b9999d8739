import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

const NAME = 'redPoint';

/**
 * Shows or hides a red dot on the upper right corner of a node. It tells the player that something is waiting there.
 */
export function showRedDot(node: Node, shown: boolean, x = node.width / 2 - 8, y = node.height / 2 - 8): void {
  const existing = node.children.find((child) => child.name === NAME);
  if (existing) existing.active = shown;
  else if (shown) node.add(new Sprite('ui/point', NAME)).place(x, y);
}
