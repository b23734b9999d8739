import type { Node } from './node.ts';
import type { Touch } from './touch.ts';

/** A finger that moves further than this no longer taps. */
export const TAP_REACH = 24;

export interface Press {
  /** The finger went down on it, or left it. */
  pressed?(down: boolean): void;
  tapped(touch: Touch): void;
}

/** Makes a node answer taps: those that end on it and hardly moved. */
export function makeButton(node: Node, press: Press): void {
  node.touch = {
    start() {
      press.pressed?.(true);
    },
    end(touch) {
      press.pressed?.(false);
      const far = Math.hypot(touch.x - touch.startX, touch.y - touch.startY) > TAP_REACH + node.touchPad;
      if (!far || node.contains(node.fromWorld(touch))) press.tapped(touch);
    },
    cancel() {
      press.pressed?.(false);
    },
  };
}
