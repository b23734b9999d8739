/** Bundles that the start needs. They always ship with the game; a content server only provides the others. */
export const START_BUNDLES: readonly string[] = ['start', 'game'];
