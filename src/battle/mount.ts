import type { Node } from '../engine/node.ts';

/** Nodes of the battle page that belong to the battle. */
export interface BattlePlaces {
  /** Behind the field: its plate. */
  mapBgNode: Node;
  /** The field with everything that walks and flies on it; its origin is the middle of the field. */
  mapNode: Node;
  /** Middle of the stage strip. */
  stripNode: Node;
  /** Above the whole page: banner and defeat flash. */
  flyNode: Node;
}

/** Brings the battle onto its page. */
export function mountBattle(_places: BattlePlaces): void {}
