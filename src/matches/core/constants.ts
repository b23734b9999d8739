export { BOSS_WIDTH, CELL, DEATH_TIME, MONSTER_WIDTH } from '../../data/fieldSizes.ts';

/**
 * Sizes and durations that look like display details but affect the result of a match. Both devices must use the same.
 */

/** Length of the spawn portal animation, at two steps per animation frame. The monster appears halfway through. */
export const PORTAL_FRAMES = 30;
/** Length of the lightning animation, at four steps per animation frame. The lightning hits at its end. */
export const LIGHTNING_FRAMES = 2;
/** Steps for which a monster that reached the palace, a bullet that hit, and one that lost its target stay visible. */
export const ARRIVE_TIME = 60;
export const HIT_TIME = 24;
export const FADE_TIME = 18;

/** Field units per grid unit. The grid is 744 wide (6 cells of 124), the field 620. */
export const SCALE = 620 / 744;

/** Steps per second. */
export const SECOND = 60;
