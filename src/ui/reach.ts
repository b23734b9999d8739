import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';
import { GameWindow } from './gameWindow.ts';

/** Whether a finger would find a button now: nothing has opened above it, and nothing is closing. */
export function inReach(button: Node & { enabled?: boolean }): boolean {
  if (!button.live || button.enabled === false) return false;
  let node: Node | undefined = button;
  while (node && !(node instanceof GameWindow)) node = node.parent;
  if (!node) return !Main.covered;
  const above = node.parent!.children.findLast((one) => one instanceof GameWindow);
  return node === above && !node.busy;
}
