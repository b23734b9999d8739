import { type B64Num, decodeNum, encodeNum } from './encoding.ts';

/** Adds to a number that a record stores as encoded text. Returns the new value. */
export function increment<K extends PropertyKey>(record: { [P in K]?: B64Num }, key: K, by = 1): number {
  const value = decodeNum(record[key]) + by;
  record[key] = encodeNum(value);
  return value;
}
