import { makeButton } from '../engine/button.ts';
import type { Node } from '../engine/node.ts';
import { GameAudio, Guide } from '../singletons.ts';

/** A thumb needs this much. */
const LEAST_AREA = 80;

export interface TapOptions {
  /** The face follows the finger. */
  pressed?(down: boolean): void;
  /** None for taps that bring a sound of their own. */
  sound?: string | null;
  /** A tap counts only while this holds. */
  when?(): boolean;
}

/** Makes a node a button of the game: large enough for a thumb, with its sound. */
export function onTap(node: Node, action: () => void, { pressed, sound = 'btn', when }: TapOptions = {}): void {
  if (node.touchPad === 0) {
    node.touchPad = Math.max(0, (LEAST_AREA - Math.min(node.width, node.height) * Math.abs(node.scale)) / 2);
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

/** Lets the next touch anywhere take a node away; that touch still does what it was meant to. */
export function goesWithTouch(node: Node): void {
  node.touchPad = Number.POSITIVE_INFINITY;
  node.touch = {
    start: () => {
      node.active = false;
      return false;
    },
  };
}
