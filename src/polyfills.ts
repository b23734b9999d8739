/**
 * Polyfills for features that the game and its libraries use, but the oldest supported browsers lack. The browser tests
 * check that nothing else is missing.
 */

type Predicate = (value: unknown, index: number, array: unknown[]) => unknown;

const arrayMethods = {
  at(this: unknown[], index: number): unknown {
    return this[index < 0 ? this.length + index : index];
  },
  findLast(this: unknown[], matches: Predicate): unknown {
    for (let index = this.length - 1; index >= 0; index--) if (matches(this[index], index, this)) return this[index];
    return undefined;
  },
  toSorted(this: unknown[], compare?: (a: unknown, b: unknown) => number): unknown[] {
    return [...this].sort(compare);
  },
  with(this: unknown[], index: number, value: unknown): unknown[] {
    const copy = [...this];
    copy[index < 0 ? copy.length + index : index] = value;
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
    // biome-ignore lint/correctness/noConstructorReturn: `new` has to return a canvas element
    return Object.assign(document.createElement('canvas'), { width, height });
  }
}

/** Adds missing properties to an object. They are not enumerable, so loops over the object skip them. */
function addMissing(target: object, features: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(features)) {
    if (!(name in target)) Object.defineProperty(target, name, { value, writable: true, configurable: true });
  }
}

addMissing(Array.prototype, arrayMethods);
addMissing(Object, {
  hasOwn: (owner: object, name: PropertyKey) => !!Reflect.getOwnPropertyDescriptor(Object(owner), name),
});
addMissing(globalThis, { structuredClone, OffscreenCanvas: HiddenCanvas });
