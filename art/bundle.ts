import type { Drawing } from './drawing.ts';

/** Left, top, right, bottom. */
export type Borders = [number, number, number, number];

export interface Picture {
  drawing: Drawing;
  /** Pixels a unit. */
  density: number;
  /** What keeps its size when the picture stretches, in units. */
  borders?: Borders;
  /** Repeats the border pixels, so that neighbours meet without a seam and stretched pictures have no soft edge. */
  tile?: boolean;
  /** Not needed at first: it comes behind the others. */
  late?: boolean;
}

/** The pictures of an asset bundle by name. */
export type Bundle = Record<string, Picture>;

export const plain = (drawing: Drawing, density = 2): Picture => ({ drawing, density });
export const tiled = (drawing: Drawing, density = 2): Picture => ({ drawing, density, tile: true });
export const stretched = (drawing: Drawing, borders: Borders, density = 2): Picture => ({ drawing, density, borders });

/** A picture for each entry of a table, named by its key. */
export function group<Key extends string, Entry>(
  name: string,
  table: Readonly<Record<Key, Entry>>,
  draw: (entry: Entry, key: Key) => Picture,
): Bundle {
  const entries = Object.entries(table) as [Key, Entry][];
  return Object.fromEntries(entries.map(([key, entry]) => [`${name}${key}`, draw(entry, key)]));
}

/** 0, 1 ... for pictures that come in several steps. */
export const steps = (count: number): Record<string, number> =>
  Object.fromEntries(Array.from({ length: count }, (_, i) => [i, i]));
