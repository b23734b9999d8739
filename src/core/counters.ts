import { type B64Num, decodeNum, encodeNum } from './encoding.ts';

/** Changes a number that a record keeps as text, and gives the new one. */
export function raise<K extends PropertyKey>(record: { [P in K]?: B64Num }, key: K, by = 1): number {
  const value = decodeNum(record[key]) + by;
  record[key] = encodeNum(value);
  return value;
}
