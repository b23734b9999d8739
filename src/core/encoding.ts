/** Encoding of saved values. Numbers are stored as the Base64 of their decimal text. */

const encoder = new TextEncoder();
const decoder = new TextDecoder();

const isAscii = (text: string): boolean => !/[^\0-\x7f]/.test(text);

/**
 * Encodes the UTF-8 bytes of a text as Base64. ASCII texts take a fast path: records are long, saved often and rarely
 * contain anything else.
 */
export function toBase64(text: string): string {
  if (isAscii(text)) return btoa(text);
  const bytes = encoder.encode(text);
  let raw = '';
  for (let at = 0; at < bytes.length; at += 0x8000) raw += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  return btoa(raw);
}

/** Decodes a Base64 text. Throws if it is invalid. */
export function fromBase64(text: string): string {
  return decoder.decode(Uint8Array.from(atob(text), (char) => char.charCodeAt(0)));
}

/** Decodes a player name, which is stored URI-encoded. Returns an empty text if it can't be read. */
export function decodedName(name: unknown): string {
  try {
    return typeof name === 'string' ? decodeURIComponent(name) : '';
  } catch {
    return '';
  }
}

/** A number as the Base64 of its decimal text: "MA==" is 0. */
export type B64Num = string;

export const ZERO: B64Num = 'MA==';
export const ONE: B64Num = 'MQ==';

export const encodeNum = (value: number): B64Num => btoa(String(value));

/** Replaces NaN and infinite numbers by 0. */
export const finiteOrZero = (value: number): number => (Number.isFinite(value) ? value : 0);

/** Decodes a number. A missing or unreadable text gives 0. */
export function decodeNum(text: B64Num | undefined | null): number {
  if (!text) return 0;
  if (text === ZERO) return 0;
  if (text === ONE) return 1;
  try {
    return finiteOrZero(Number(atob(text)));
  } catch {
    return 0;
  }
}

/** A number with a tag of three characters in front, such as "lv_3", as Base64. */
export type B64TagNum = string;

export const encodeTagNum = (tag: string, value: number): B64TagNum => btoa(`${tag}_${value}`);

/** Decodes a number with a tag. The first three characters are dropped without a check. */
export function decodeTagNum(text: B64TagNum | undefined | null): number {
  if (!text) return 0;
  try {
    return finiteOrZero(Number(atob(text).slice(3)));
  } catch {
    return 0;
  }
}
