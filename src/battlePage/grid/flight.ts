import type { Node } from '../../engine/node.ts';
import { type EaseName, type Tween, tween } from '../../engine/tween.ts';

/** Target of a flying picture, in the coordinates of its layer. */
export interface Goal {
  x: number;
  y: number;
  scale: number;
}

class Flight {
  readonly #node: Node;
  readonly #from: Goal;
  readonly #goal: () => Goal;
  #share = 0;

  constructor(node: Node, goal: () => Goal) {
    this.#node = node;
    this.#from = { x: node.x, y: node.y, scale: node.scale };
    this.#goal = goal;
  }

  get share(): number {
    return this.#share;
  }
  set share(share: number) {
    this.#share = share;
    const [from, to] = [this.#from, this.#goal()];
    this.#node.place(from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share);
    this.#node.scale = from.scale + (to.scale - from.scale) * share;
  }
}

/** Lets a picture fly to a target, which may move during the flight. */
export const flyTo = (
  node: Node,
  goal: () => Goal,
  seconds: number,
  landed: () => void,
  ease: EaseName = 'quadOut',
): Tween<Flight> => tween(new Flight(node, goal)).to(seconds, { share: 1 }, ease).call(landed).start();
