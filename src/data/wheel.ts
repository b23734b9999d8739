import { ITEM } from './itemIds.ts';

/** A prize of the wheel, and how often it comes in percent: the panel prints these very numbers. */
export type WheelSector = { chance: number } & (
  | { kind: 'item'; id: number; num: number }
  | { kind: 'diamond' | 'gem' | 'tower'; num: number }
  /** In tens of the stage's gold units. */
  | { kind: 'gold'; num: number }
  /** A part of the diamond pool. */
  | { kind: 'pool'; share: number }
);

/** Around the plate, the first one above. */
export const wheel: readonly WheelSector[] = [
  { kind: 'pool', share: 0.01, chance: 0.5 },
  { kind: 'item', id: ITEM.fragment, num: 5, chance: 18 },
  { kind: 'tower', num: 1, chance: 0.5 },
  { kind: 'gem', num: 3000, chance: 5 },
  { kind: 'item', id: ITEM.scroll, num: 1, chance: 1 },
  { kind: 'gold', num: 8, chance: 16 },
  { kind: 'item', id: ITEM.matchFragment, num: 2, chance: 15 },
  { kind: 'gem', num: 1000, chance: 19 },
  { kind: 'item', id: ITEM.hammer, num: 2, chance: 9 },
  { kind: 'diamond', num: 100, chance: 16 },
];

export const DIAMOND_POOL = 130_693;

/** What a spin costs: one of these, or so many diamonds. */
export const SPIN_DIAMONDS = 200;

/** Spins a day by VIP level. */
export const wheelLimits: readonly number[] = [100, 150, 200, 250, 300, 350, 400, 500, 600, 800, 1000];
