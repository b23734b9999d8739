/** Tuning of the battle that shows in its course. Times in battle steps. */

/** Size of a cell before the field's scale. */
export const CELL = 124;

/** From a release order to the monster's appearance. */
export const PORTAL_DELAY = 30;
/** A merged cannon stands still until its animation ends. */
export const MERGE_TIME = 24;
/** A lightning bolt strikes this long after its launch. */
export const LIGHTNING_STRIKE = 8;
/** The hit animation of a bullet. */
export const HIT_TIME = 24;
/** The death animation of a monster. */
export const DEATH_TIME = 24;

/** Widths before the field's scale. */
export const MONSTER_WIDTH = 74;
export const BOSS_WIDTH = 108;

/** A turret turns around a point this far below the middle of its cell; its muzzle is so far from there. */
export const TURN_POINT = 12;
export const MUZZLE = 64;

/** Chance that the poison of cannon 114 spreads at exactly 7 stars. */
export const SPREAD_AT_7 = 0.5;

/** Counted in ticks, whatever the game speed. */
export const ESCAPE_TICKS = 54;
export const DEFEAT_TICKS = 72;
