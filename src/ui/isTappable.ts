import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';
import { GameWindow } from './gameWindow.ts';

/**
 * Returns whether a tap would reach a button now: the button is visible and enabled, no other window covers it, and its
 * own window isn't busy.
 */
export function isTappable(button: Node & { enabled?: boolean }): boolean {
  if (!button.live || button.enabled === false) return false;
  let node: Node | undefined = button;
  while (node && !(node instanceof GameWindow)) node = node.parent;
  if (!node) return !Main.covered;
  const above = node.parent!.children.findLast((child) => child instanceof GameWindow);
  return node === above && !node.busy;
}
