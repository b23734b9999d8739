/** Tuning of the battle that shows in its course. Times in battle steps. */

export { BOSS_WIDTH, CELL, DEATH_TIME, MONSTER_WIDTH, MUZZLE } from '../../data/fieldSizes.ts';

/** From a release order to the monster's appearance. */
export const PORTAL_DELAY = 30;
/** A merged cannon stands still until its animation ends. */
export const MERGE_TIME = 24;
/** A lightning bolt strikes this long after its launch. */
export const LIGHTNING_STRIKE = 8;
/** The hit animation of a bullet. */
export const HIT_TIME = 24;

/** A turret turns around a point this far below the middle of its cell. */
export const TURN_POINT = 12;

/** Chance that the poison of cannon 114 spreads at exactly 7 stars. */
export const SPREAD_AT_7 = 0.5;

/** Counted in ticks, whatever the game speed. */
export const ESCAPE_TICKS = 54;
export const DEFEAT_TICKS = 72;
