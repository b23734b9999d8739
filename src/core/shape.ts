import { decodeNum, encodeNum } from './encoding.ts';

type Fields = Record<string, unknown>;

export const isRecord = (it: unknown): it is Fields => typeof it === 'object' && it !== null && !Array.isArray(it);

/** True for texts such as "MA==". */
export const isEncodedNum = (it: unknown): boolean => typeof it === 'string' && encodeNum(decodeNum(it)) === it;

/** No count gets this far, and no date can. */
const FARTHEST = 8.64e15;

function asNumber(read: unknown): number | undefined {
  const number = typeof read === 'string' && read.trim() ? Number(read) : read;
  return typeof number === 'number' && Math.abs(number) <= FARTHEST ? number : undefined;
}

/** True for counts and moments that can be counted with. */
export const isNumber = (it: unknown): it is number => typeof it === 'number' && asNumber(it) === it;

function asEncodedNum(read: unknown): string | undefined {
  if (typeof read === 'string') return encodeNum(decodeNum(read));
  return Number.isFinite(read) ? encodeNum(read as number) : undefined;
}

/** As the records keep dates. */
const isDate = (it: unknown): boolean => typeof it === 'string' && /^\d{4}-\d\d-\d\dT.*Z$/.test(it);

const asDate = (read: unknown): unknown =>
  typeof read === 'string' && Number.isFinite(Date.parse(read)) ? read : undefined;

/**
 * What was read from a save, as far as it is of the kind that is expected; the expected value in place of the rest.
 * Fields that are missing stay missing, and fields that nobody expects stay as they are. Of a list that is longer than
 * expected, the rest is like its first item. Numbers and encoded numbers turn into each other: old saves keep them
 * plain.
 */
export function conform<T>(expected: T, read: unknown): T {
  return (conformed(expected, read) ?? structuredClone(expected)) as T;
}

function conformed(expected: unknown, read: unknown): unknown {
  // Nobody knows yet what it will be.
  if (expected === undefined) return read;
  // A field that starts as null waits for a number or a record.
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

/** Nothing stands in for what no place expects. */
function conformedItem(expected: unknown[], read: unknown, at: number): unknown[] {
  if (at < expected.length) return [conform(expected[at], read)];
  const item = conformed(expected[0], read);
  return item === undefined ? [] : [item];
}

/** Gives a record the defaults that it lacks, however deep, also in place of fields of another kind. */
export function fill<T extends object>(record: T, defaults: { [K in keyof T]?: T[K] }): void {
  Object.assign(record, { ...defaults, ...conform(defaults, record) });
  for (const key of Object.keys(defaults) as (keyof T)[]) {
    const part: unknown = defaults[key];
    if (typeof part === 'object' && part) fill(record[key] as object, part);
  }
}
