/**
 * Weights of every draw whose odds are shown to the player: the odds panels print these very numbers. Some channels keep
 * the rarest from young accounts, and say so there (`core/youth.ts`).
 * By line: 1 light, 2 shadow.
 */

/** Star cannons 13 to 18, in percent. */
export const starOdds = {
  1: [18.18, 18.18, 18.18, 18.18, 9.1, 18.18],
  2: [10, 20, 20, 10, 20, 20],
};

/** Gods and demons 31 to 36. */
export const godOdds = {
  1: [1, 5, 5, 5, 5, 5],
  2: [3, 3, 1, 3, 3, 3],
};
