import { makeButton } from '../engine/button.ts';
import type { Node } from '../engine/node.ts';
import { GameAudio, Guide } from '../singletons.ts';

/** Minimum size of the touch area, so that a thumb can hit it. */
const MIN_TOUCH_SIZE = 80;

interface TapOptions {
  /** Changes the look of the node while a finger presses it. */
  pressed?(down: boolean): void;
  /** Null if the action plays its own sound. */
  sound?: string | null;
  /** Taps are ignored while this returns false. */
  when?(): boolean;
}

/** Makes a node a button, with a sound and a touch area that is large enough for a thumb. */
export function onTap(node: Node, action: () => void, { pressed, sound = 'btn', when }: TapOptions = {}): void {
  if (node.touchPad === 0) {
    node.touchPad = Math.max(0, (MIN_TOUCH_SIZE - Math.min(node.width, node.height) * Math.abs(node.scale)) / 2);
  }
  makeButton(node, {
    pressed: pressed ?? ((down) => (node.scale *= down ? 0.94 : 1 / 0.94)),
    tapped() {
      if (when && !when()) return;
      Guide?.tapped(node);
      if (sound) GameAudio?.playEff(sound);
      action();
    },
  });
}

/** Hides a node at the next touch anywhere. The touch still reaches what is beneath. */
export function hideOnNextTouch(node: Node): void {
  node.touchPad = Number.POSITIVE_INFINITY;
  node.touch = {
    start: () => {
      node.active = false;
      return false;
    },
  };
}
