import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { PlayerInfo } from '../singletons.ts';

/**
 * Keeps a node in sync with the player's records: after every change of a record it calls `read`, and `show` if the
 * result is new. Does nothing while the node is inactive.
 */
export function watchRecords<T>(node: Node, read: () => T, show: (value: T) => void): void {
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

/** Shows a red dot on a button while `isWaiting` returns true. */
export const bindRedDot = (button: Node & { redDot: boolean }, isWaiting: () => boolean): void =>
  watchRecords(button, isWaiting, (shown) => {
    button.redDot = shown;
  });
