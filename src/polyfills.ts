/**
 * Polyfills for what the game and its libraries use, but phones of a few years ago lack. The browser tests check that
 * nothing else is missing.
 */

type Predicate = (one: unknown, index: number, row: unknown[]) => unknown;

const arrayMethods = {
  at(this: unknown[], index: number): unknown {
    return this[index < 0 ? this.length + index : index];
  },
  findLast(this: unknown[], fits: Predicate): unknown {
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

/** Copies plain objects and arrays only, which is all that the game needs. */
function structuredClone<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((part) => structuredClone(part)) as T;
  return Object.fromEntries(Object.entries(value).map(([name, part]) => [name, structuredClone(part)])) as T;
}

/** Replaces OffscreenCanvas with a normal canvas that is never added to the page. */
class HiddenCanvas {
  constructor(width: number, height: number) {
    // biome-ignore lint/correctness/noConstructorReturn: `new` has to answer with a canvas of the page
    return Object.assign(document.createElement('canvas'), { width, height });
  }
}

/** Adds missing properties to an object. They are not enumerable, so loops over the object skip them. */
function fillIn(owner: object, parts: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(parts)) {
    if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true });
  }
}

fillIn(Array.prototype, arrayMethods);
fillIn(Object, {
  hasOwn: (owner: object, name: PropertyKey) => !!Reflect.getOwnPropertyDescriptor(Object(owner), name),
});
fillIn(globalThis, { structuredClone, OffscreenCanvas: HiddenCanvas });
