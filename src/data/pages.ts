/** The pages of the game, from left to right. */
export const PAGE = { ranking: 0, research: 1, battle: 2, trials: 3, store: 4 } as const;

/** Title and icon of pages that are still to be built. No advice leads there until their line here is gone. */
export const COMING = { store: ['商店', 'icon/store'] } as const;
