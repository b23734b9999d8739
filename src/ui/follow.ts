import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { PlayerInfo } from '../singletons.ts';

/**
 * Keeps what a node shows as the records say: it reads anew whenever one of them has changed, and shows only what is
 * new. While the node sleeps, nothing happens.
 */
export function follow<T>(node: Node, read: () => T, show: (value: T) => void): void {
  let revision = -1;
  let shown: T | undefined;
  eachTick(node, () => {
    if (revision === PlayerInfo.revision) return;
    revision = PlayerInfo.revision;
    const value = read();
    if (value === shown) return;
    shown = value;
    show(value);
  });
}

/** Gives a button its red point for as long as something waits behind it. */
export const keepPoint = (button: Node & { point: boolean }, waits: () => boolean): void =>
  follow(button, waits, (shown) => {
    button.point = shown;
  });
