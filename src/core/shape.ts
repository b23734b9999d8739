import { decodeNum, encodeNum } from './encoding.ts';

type Fields = Record<string, unknown>;

export const isRecord = (it: unknown): it is Fields => typeof it === 'object' && it !== null && !Array.isArray(it);

/** Returns whether a value is an encoded number, such as "MA==". */
export const isEncodedNum = (it: unknown): boolean => typeof it === 'string' && encodeNum(decodeNum(it)) === it;

/** The largest timestamp that JavaScript dates support, in ms. No counter gets this far. */
const FARTHEST = 8.64e15;

function asNumber(read: unknown): number | undefined {
  const number = typeof read === 'string' && read.trim() ? Number(read) : read;
  return typeof number === 'number' && Math.abs(number) <= FARTHEST ? number : undefined;
}

/** Returns whether a value can be used as a count or a timestamp. */
export const isNumber = (it: unknown): it is number => typeof it === 'number' && asNumber(it) === it;

function asEncodedNum(read: unknown): string | undefined {
  if (typeof read === 'string') return encodeNum(decodeNum(read));
  return Number.isFinite(read) ? encodeNum(read as number) : undefined;
}

/** Returns whether a value is a date as the records store it. */
const isDate = (it: unknown): boolean => typeof it === 'string' && /^\d{4}-\d\d-\d\dT.*Z$/.test(it);

const asDate = (read: unknown): unknown =>
  typeof read === 'string' && Number.isFinite(Date.parse(read)) ? read : undefined;

/**
 * Repairs a value read from a save, using `expected` as a model. Parts of the wrong type are replaced by the expected
 * value. Missing fields stay missing, and unknown fields are kept. Items beyond the length of an expected list have to
 * match its first item. Plain and encoded numbers are converted into each other, because old saves contain plain ones.
 */
export function conform<T>(expected: T, read: unknown): T {
  return (conformed(expected, read) ?? structuredClone(expected)) as T;
}

function conformed(expected: unknown, read: unknown): unknown {
  // The default is undefined, so any type is possible.
  if (expected === undefined) return read;
  // The default is null, so the field may hold a number or a record.
  if (expected === null) return typeof read === 'string' ? null : read;
  if (Array.isArray(expected)) {
    if (!Array.isArray(read)) return undefined;
    return expected.length > 0 ? read.flatMap((item, at) => conformedItem(expected, item, at)) : read;
  }
  if (isRecord(expected)) {
    if (!isRecord(read)) return undefined;
    const fields = Object.entries(read);
    return Object.fromEntries(
      fields.map(([key, value]) => [key, Object.hasOwn(expected, key) ? conform(expected[key], value) : value]),
    );
  }
  if (typeof expected === 'number') return asNumber(read);
  if (isEncodedNum(expected)) return asEncodedNum(read);
  if (isDate(expected)) return asDate(read);
  return typeof read === typeof expected ? read : undefined;
}

/** Returns the item in a list. The list is empty for an invalid item beyond the expected length. */
function conformedItem(expected: unknown[], read: unknown, at: number): unknown[] {
  if (at < expected.length) return [conform(expected[at], read)];
  const item = conformed(expected[0], read);
  return item === undefined ? [] : [item];
}

/** Adds missing defaults to a record at every depth, and replaces fields of the wrong type. */
export function fill<T extends object>(record: T, defaults: { [K in keyof T]?: T[K] }): void {
  Object.assign(record, { ...defaults, ...conform(defaults, record) });
  for (const key of Object.keys(defaults) as (keyof T)[]) {
    const part: unknown = defaults[key];
    if (typeof part === 'object' && part) fill(record[key] as object, part);
  }
}
