import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { PlayerInfo } from '../singletons.ts';
import { showPoint } from './redPoint.ts';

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

/** A red point that stands there as long as something waits. */
export const keepPoint = (node: Node & { point?: boolean }, waits: () => boolean): void =>
  follow(node, waits, (shown) => {
    if ('point' in node) node.point = shown;
    else showPoint(node, shown);
  });
