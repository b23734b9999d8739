import type { Drawing } from './drawing.ts';

/** Left, top, right and bottom. */
export type Borders = [number, number, number, number];

export interface Picture {
  drawing: Drawing;
  /** Pixels per unit. */
  density: number;
  /** For nine-slice pictures: the width of the borders, which keep their size, in units. */
  borders?: Borders;
  /** Repeats the border pixels. Neighbours then meet without a seam, and stretched pictures have no soft edges. */
  tile?: boolean;
  /** Loads after the other pictures, because it isn't needed at first. */
  late?: boolean;
}

/** The pictures of an asset bundle by name. */
export type Bundle = Record<string, Picture>;

export const plain = (drawing: Drawing, density = 2): Picture => ({ drawing, density });
/** For pictures that touch their neighbours, or that are stretched as a whole. */
export const tiled = (drawing: Drawing, density = 2): Picture => ({ drawing, density, tile: true });
/** For nine-slice pictures, whose borders keep their size. */
export const stretched = (drawing: Drawing, borders: Borders, density = 2): Picture => ({ drawing, density, borders });

/** Creates a picture for each entry of a table. Its name is `prefix` followed by the key. */
export function pictures<Key extends string, Entry>(
  prefix: string,
  table: Readonly<Record<Key, Entry>>,
  draw: (entry: Entry, key: Key) => Picture,
): Bundle {
  const entries = Object.entries(table) as [Key, Entry][];
  return Object.fromEntries(entries.map(([key, entry]) => [`${prefix}${key}`, draw(entry, key)]));
}

/** Returns a table with the entries 0, 1, and so on. Use it with `pictures` for numbered pictures. */
export const numbers = (count: number): Record<string, number> =>
  Object.fromEntries(Array.from({ length: count }, (_, i) => [i, i]));
