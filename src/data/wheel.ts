import type { Gain } from '../core/gains.ts';
import { diamonds, gems, gold, item, towers } from './gains.ts';
import { ITEM } from './itemIds.ts';

/** A prize of the wheel with its probability in percent, which the odds panel displays as well. */
export type WheelSector = { chance: number } & ({ gain: Gain } | { share: number });

/** Diamonds of which a `share` is paid. A service can replace this with a pool that all players share. */
export const DIAMOND_POOL = 130_693;

/** Sectors in their order around the wheel, starting at the top. */
export const wheel: readonly WheelSector[] = [
  { share: 0.01, chance: 0.5 },
  { gain: item(ITEM.fragment, 5), chance: 18 },
  { gain: towers(1), chance: 0.5 },
  { gain: gems(3000), chance: 5 },
  { gain: item(ITEM.scroll, 1), chance: 1 },
  { gain: gold(80), chance: 16 },
  { gain: item(ITEM.matchFragment, 2), chance: 15 },
  { gain: gems(1000), chance: 19 },
  { gain: item(ITEM.hammer, 2), chance: 9 },
  { gain: diamonds(100), chance: 16 },
];

/** Price of a spin without a ticket. */
export const SPIN_DIAMONDS = 200;

/** Spins each day, by VIP level. */
export const wheelLimits: readonly number[] = [100, 150, 200, 250, 300, 350, 400, 500, 600, 800, 1000];
