/** Rounds to two decimals, halves upward. Both devices of a match have to compute the same numbers. */
export const pvpXZ2 = (value: number): number => Math.round(100 * value) / 100;

/** Only used through `Global`, by code outside the game, like `copy` below. */
export const copyObj = <T extends object>(object: T): T => ({ ...object });

export const copy = <T extends object>(list: readonly T[]): T[] => list.map(copyObj);
