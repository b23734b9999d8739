/**
 * What the game and its libraries use, and phones of a few years ago lack. Nothing else that is newer may be needed; the
 * browser tests see to it.
 */

type Fits = (one: unknown, index: number, row: unknown[]) => unknown;

const row = {
  at(this: unknown[], index: number): unknown {
    return this[index < 0 ? this.length + index : index];
  },
  findLast(this: unknown[], fits: Fits): unknown {
    for (let index = this.length - 1; index >= 0; index--) if (fits(this[index], index, this)) return this[index];
    return undefined;
  },
  toSorted(this: unknown[], order?: (a: unknown, b: unknown) => number): unknown[] {
    return [...this].sort(order);
  },
  with(this: unknown[], index: number, one: unknown): unknown[] {
    const copy = [...this];
    copy[index < 0 ? copy.length + index : index] = one;
    return copy;
  },
};

/** For plain records, which is all that the game copies. */
function structuredClone<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((part) => structuredClone(part)) as T;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, structuredClone(part)])) as T;
}

/** A canvas that never enters the page does the same. */
class HiddenCanvas {
  constructor(width: number, height: number) {
    // biome-ignore lint/correctness/noConstructorReturn: `new` has to answer with a canvas of the page
    return Object.assign(document.createElement('canvas'), { width, height });
  }
}

/** Loops over an object's names don't meet what was filled in. */
function fillIn(owner: object, parts: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(parts)) {
    if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
  }
}

fillIn(Array.prototype, row);
fillIn(Object, {
  hasOwn: (owner: object, name: PropertyKey) => !!Reflect.getOwnPropertyDescriptor(Object(owner), name),
});
fillIn(globalThis, { structuredClone, OffscreenCanvas: HiddenCanvas });
