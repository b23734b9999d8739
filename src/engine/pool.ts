import type { Node } from './node.ts';

/** Keeps unused nodes for reuse. While a node is in the pool, it has no parent. */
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
