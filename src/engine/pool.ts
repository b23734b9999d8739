import type { Node } from './node.ts';

/** Nodes that are used again and again. A node that rests in the pool is out of the tree. */
export class Pool<T extends Node> {
  readonly #free: T[] = [];
  readonly #make: () => T;

  constructor(make: () => T, ready = 0) {
    this.#make = make;
    for (let i = 0; i < ready; i++) this.#free.push(make());
  }

  get(parent: Node): T {
    return parent.add(this.#free.pop() ?? this.#make());
  }

  put(node: T): void {
    if (this.#free.includes(node)) return;
    node.remove();
    this.#free.push(node);
  }
}
