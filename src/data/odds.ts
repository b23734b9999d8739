/**
 * Weights for all draws whose odds the player can see. The odds panels display the same numbers. On some channels new
 * accounts can't draw the rarest prizes (`core/accountOdds.ts`). Keys are cannon types: 1 light, 2 shadow.
 */

/** Star cannons of levels 13 to 18, in percent. */
export const starOdds = {
  1: [18.18, 18.18, 18.18, 18.18, 9.1, 18.18],
  2: [10, 20, 20, 10, 20, 20],
};

/** Gods and demons of levels 31 to 36. */
export const godOdds = {
  1: [1, 5, 5, 5, 5, 5],
  2: [3, 3, 1, 3, 3, 3],
};
