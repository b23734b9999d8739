import { fromBase64, toBase64 } from './encoding.ts';
import type { BigNum } from './records.ts';

/** Encodes gold for the records, as the Base64 of "unit_value". */
export const encodeGold = (gold: BigNum): string => toBase64(`${gold.unit}_${gold.value}`);

/** Decodes gold. Returns undefined if the text is missing or can't be read. */
export function decodeGold(text: string | undefined): BigNum | undefined {
  if (!text) return undefined;
  try {
    const [unit, value] = fromBase64(text).split('_').map(Number);
    return Number.isFinite(unit) && Number.isFinite(value) ? { unit: unit!, value: value! } : undefined;
  } catch {
    return undefined;
  }
}
