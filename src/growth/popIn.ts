import type { Node } from '../engine/node.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import type { MergeLights } from '../ui/mergeLights.ts';

/** Highlights a node after a change: it shrinks to its normal size in front of a flash in `lights`. */
export function popIn(node: Node, lights: MergeLights, scale = 1.3): void {
  stopTweens(node);
  node.scale = scale;
  tween(node).to(0.25, { scale: 1 }, 'backOut').start();
  lights.flash(node.x, node.y);
}
