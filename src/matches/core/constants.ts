export { BOSS_WIDTH, CELL, DEATH_TIME, MONSTER_WIDTH } from '../../data/fieldSizes.ts';

/** Numbers that pictures have in the battle, but that change a match. Both phones must have the same. */

/** Frames of the spawn portal; its monster comes out halfway. */
export const PORTAL_FRAMES = 30;
/** Frames of a lightning bolt, four steps each. */
export const LIGHTNING_FRAMES = 2;
/** A hit monster, one that has arrived, and a spent bullet are still seen for a while. */
export const ARRIVE_TIME = 60;
export const HIT_TIME = 24;
export const FADE_TIME = 18;

/** The grid is 620 wide. */
export const SCALE = 620 / 744;

/** Frames of a second. */
export const SECOND = 60;
