import type { Node } from './node.ts';
import type { Touch } from './touch.ts';

/** Distance in design units that a finger may move and still tap. Beyond it, scroll lists take over the touch. */
export const TAP_TOLERANCE = 24;

interface TapHandlers {
  /** Called with true when a finger goes down on the node, and with false when the touch ends. */
  pressed?(down: boolean): void;
  tapped(touch: Touch): void;
}

/** Makes a node react to taps. A touch is a tap if it ends on the node or has hardly moved. */
export function makeButton(node: Node, handlers: TapHandlers): void {
  node.touch = {
    start() {
      handlers.pressed?.(true);
    },
    end(touch) {
      handlers.pressed?.(false);
      const distance = Math.hypot(touch.x - touch.startX, touch.y - touch.startY);
      const hardlyMoved = distance <= TAP_TOLERANCE + node.touchPad;
      if (hardlyMoved || node.contains(node.fromWorld(touch))) handlers.tapped(touch);
    },
    cancel() {
      handlers.pressed?.(false);
    },
  };
}
