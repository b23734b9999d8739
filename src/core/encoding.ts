/** How the records hold their numbers: as Base64 texts of decimal texts. */

const bytesOf = new TextEncoder();
const textOf = new TextDecoder();

const isAscii = (text: string): boolean => !/[^\0-\x7f]/.test(text);

/** Standard Base64 of the UTF-8 bytes of a text. Records are long and written often, and hardly ever hold more than ASCII. */
export function toBase64(text: string): string {
  if (isAscii(text)) return btoa(text);
  const bytes = bytesOf.encode(text);
  let raw = '';
  for (let at = 0; at < bytes.length; at += 0x8000) raw += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  return btoa(raw);
}

/** Throws where the text is no Base64. */
export function fromBase64(text: string): string {
  return textOf.decode(Uint8Array.from(atob(text), (char) => char.charCodeAt(0)));
}

/** Names are kept like parts of an address; what can't be read is none. */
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

const finite = (value: number): number => (Number.isFinite(value) ? value : 0);

/** A missing or unreadable text counts as 0. */
export function decodeNum(text: B64Num | undefined | null): number {
  if (!text) return 0;
  if (text === ZERO) return 0;
  if (text === ONE) return 1;
  try {
    return finite(Number(atob(text)));
  } catch {
    return 0;
  }
}

/** A number behind a tag of three characters, such as "lv_3". */
export type B64TagNum = string;

export const encodeTagNum = (tag: string, value: number): B64TagNum => btoa(`${tag}_${value}`);

/** Reading drops the first three characters, whatever they are. */
export function decodeTagNum(text: B64TagNum | undefined | null): number {
  if (!text) return 0;
  try {
    return finite(Number(atob(text).slice(3)));
  } catch {
    return 0;
  }
}
