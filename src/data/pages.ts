/** The pages of the game, from left to right. */
export const PAGE = { ranking: 0, research: 1, battle: 2, trials: 3, store: 4 } as const;

/** What is still to be built. Nothing leads there or sells for it until its line here is gone. */
export const COMING = { matches: true } as const;
