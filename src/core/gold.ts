import { fromBase64, toBase64 } from './encoding.ts';
import type { BigNum } from './records.ts';

/** Gold as the records keep it: the text "unit_value" in Base64. */
export const encodeGold = (gold: BigNum): string => toBase64(`${gold.unit}_${gold.value}`);

/** Nothing for a missing or unreadable text. */
export function decodeGold(text: string | undefined): BigNum | undefined {
  if (!text) return undefined;
  try {
    const [unit, value] = fromBase64(text).split('_').map(Number);
    return Number.isFinite(unit) && Number.isFinite(value) ? { unit: unit!, value: value! } : undefined;
  } catch {
    return undefined;
  }
}
