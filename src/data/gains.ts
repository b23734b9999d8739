import type { Gain } from '../core/gains.ts';

/** What lies in a purse of its own. */
export const currencyNames = { gold: '金币', diamond: '钻石', gem: '水晶' } as const;

/* The words in which tables write what can be gained. */

export type ItemGain = Extract<Gain, { kind: 'item' }>;

export const item = (id: number, num = 1): ItemGain => ({ kind: 'item', id, num });
/** Crystals and books. */
export const graded = (id: number, num: number, grade: number): ItemGain => ({ ...item(id, num), lv: `a${grade}` });
/** As many units as the stage makes of them: gold is worth more with each. */
export const gold = (units: number): Gain => ({ kind: 'gold', units });
export const diamonds = (num: number): Gain => ({ kind: 'diamond', num });
export const gems = (num: number): Gain => ({ kind: 'gem', num });
export const cannons = (id: number, num: number): Gain => ({ kind: 'cannon', id, num });
export const towers = (num: number): Gain => ({ kind: 'tower', num });
