/** Timings and sizes of the battle. Times are in battle steps, unless noted otherwise. */

export { BOSS_WIDTH, CELL, DEATH_TIME, MONSTER_WIDTH, MUZZLE } from '../../data/fieldSizes.ts';

/** Delay between the release of a monster and its appearance. */
export const PORTAL_DELAY = 30;
/** Duration of the merge animation. The cannon does nothing until it ends. */
export const MERGE_TIME = 24;
/** Delay between the launch of a lightning bolt and its damage. */
export const LIGHTNING_DELAY = 8;
/** Duration of a bullet's hit animation. */
export const HIT_TIME = 24;

/** Distance of a turret's pivot below the centre of its cell, before the field's scale. */
export const PIVOT_DEPTH = 12;

/** Skill of cannon 231: monsters that die under its effect increase its damage until the end of the wave. */
export const DEATH_BREATH = 19;

/** Duration of an escape and of the defeat flash, in ticks: the game speed doesn't change them. */
export const ESCAPE_TICKS = 54;
export const DEFEAT_TICKS = 72;
