/** Indexes of the game's pages, from left to right. */
export const PAGE = { ranking: 0, research: 1, battle: 2, trials: 3, store: 4 } as const;
