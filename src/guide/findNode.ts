import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';

/**
 * Names of nodes on the way to the wanted one, separated by "/", where a number is the index of a child. Or a function
 * that finds the node.
 */
export type Place = string | (() => Node | undefined);

export function findNode(place: Place): Node | undefined {
  if (typeof place === 'function') return place();
  let node: Node | undefined = Main.node;
  for (const name of place.split('/')) node = /^\d+$/.test(name) ? node?.children[Number(name)] : node?.find(name);
  return node;
}
