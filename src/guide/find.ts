import type { Node } from '../engine/node.ts';
import { Main } from '../singletons.ts';

/** Names of nodes on the way to one, where a number counts children, or whatever else finds it. */
export type Place = string | (() => Node | undefined);

export function find(place: Place): Node | undefined {
  if (typeof place === 'function') return place();
  let node: Node | undefined = Main.node;
  for (const name of place.split('/')) node = /^\d+$/.test(name) ? node?.children[Number(name)] : node?.find(name);
  return node;
}
