/** What the start waits for always comes with the game; a content server brings all other bundles. */
export const START_BUNDLES: readonly string[] = ['start', 'game'];
