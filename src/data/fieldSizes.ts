/** Sizes on a field before it is scaled. */
export const CELL = 124;
export const MONSTER_WIDTH = 74;
export const BOSS_WIDTH = 108;
/** The death animation of a monster, in steps. */
export const DEATH_TIME = 24;
/** From the point around which a turret turns to its muzzle. */
export const MUZZLE = 64;
