import type { Gain } from '../core/gains.ts';

/** Names of the currencies. Gems are 水晶; the crystals that star cannons can equip are 晶体. */
export const currencyNames = { gold: '金币', diamond: '钻石', gem: '水晶' } as const;

/* Short functions with which the tables describe rewards. */

export type ItemGain = Extract<Gain, { kind: 'item' }>;

export const item = (id: number, num = 1): ItemGain => ({ kind: 'item', id, num });
/** Describes crystals or books, which have a grade. */
export const graded = (id: number, num: number, grade: number): ItemGain => ({ ...item(id, num), lv: `a${grade}` });
/** Describes gold in units. A unit is worth more with every stage. */
export const gold = (units: number): Gain => ({ kind: 'gold', units });
export const diamonds = (num: number): Gain => ({ kind: 'diamond', num });
export const gems = (num: number): Gain => ({ kind: 'gem', num });
export const cannons = (id: number, num: number): Gain => ({ kind: 'cannon', id, num });
export const towers = (num: number): Gain => ({ kind: 'tower', num });
