import type { Node } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';

/** Plays the opening animation of a popup. */
export function showAct(node: Node, onDone?: () => void): void {
  node.scale = 0;
  tween(node)
    .to(0.2, { scale: 1.2 })
    .to(0.1, { scale: 1 })
    .call(() => onDone?.())
    .start();
}

/** Plays the closing animation of a popup. The caller deactivates the node when it is done. */
export function hideAct(node: Node, onDone?: () => void): void {
  tween(node)
    .to(0.05, { scale: 1.1 })
    .to(0.1, { scale: 0 })
    .call(() => onDone?.())
    .start();
}
