import type { Node } from '../engine/node.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Shakes a field because something heavy has landed on it. The field must be in the middle of its parent. */
export function shakeField(field: Node): void {
  stopTweens(field);
  tween(field)
    .to(0.04, { x: 5, y: -7 })
    .to(0.05, { x: -5, y: 5 })
    .to(0.05, { x: 3, y: -3 })
    .to(0.05, { x: -2, y: 1 })
    .to(0.05, { x: 0, y: 0 })
    .start();
}
