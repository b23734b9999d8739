/** Sizes on the battlefield before it is scaled. */
export const CELL = 124;
export const MONSTER_WIDTH = 74;
export const BOSS_WIDTH = 108;
/** Length of a monster's death animation, in steps. */
export const DEATH_TIME = 24;
/** Distance from a turret's pivot to its muzzle. */
export const MUZZLE = 64;
