import type { Node } from '../src/engine/node.ts';
import { Button } from '../src/ui/button.ts';

/** Returns all visible buttons in a node, including the node itself, from back to front. */
export function buttonsIn(node: Node): Button[] {
  if (!node.active) return [];
  return [...(node instanceof Button ? [node] : []), ...node.children.flatMap(buttonsIn)];
}
