import { decodeNum, encodeNum } from './encoding.ts';

type Fields = Record<string, unknown>;

export const isRecord = (it: unknown): it is Fields => typeof it === 'object' && it !== null && !Array.isArray(it);

/** True for texts such as "MA==". */
export const isEncodedNum = (it: unknown): boolean => typeof it === 'string' && encodeNum(decodeNum(it)) === it;

function asNumber(read: unknown): number | undefined {
  const number = typeof read === 'string' && read.trim() ? Number(read) : read;
  return Number.isFinite(number) ? (number as number) : undefined;
}

function asEncodedNum(read: unknown): string | undefined {
  if (typeof read === 'string') return encodeNum(decodeNum(read));
  return Number.isFinite(read) ? encodeNum(read as number) : undefined;
}

/**
 * What was read from a save, as far as it is of the kind that is expected; the expected value in place of the rest.
 * Fields that are missing stay missing, fields that nobody expects stay as they are, and a list is looked into only
 * when it holds records or lists. Numbers and encoded numbers turn into each other: old saves keep them plain.
 */
export function conform<T>(expected: T, read: unknown): T {
  return (conformed(expected, read) ?? structuredClone(expected)) as T;
}

function conformed(expected: unknown, read: unknown): unknown {
  // A field that starts as null waits for a number or a record.
  if (expected === null) return typeof read === 'string' ? null : read;
  if (Array.isArray(expected)) {
    if (!Array.isArray(read)) return undefined;
    return typeof expected[0] === 'object' ? read.map((item, at) => conform(expected[at] ?? expected[0], item)) : read;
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
  return typeof read === typeof expected ? read : undefined;
}

/** Gives a record the defaults that it lacks, also in place of fields of another kind. */
export function fill<T extends object>(record: T, defaults: { [K in keyof T]?: T[K] }): void {
  Object.assign(record, { ...defaults, ...conform(defaults, record) });
}
