declare const __RULES_HASH__: string | undefined;

/**
 * Hash of everything that affects the result of a match, set by the build. Devices with different hashes must not play
 * each other: they would get out of sync.
 */
export const rulesHash = typeof __RULES_HASH__ === 'undefined' ? undefined : __RULES_HASH__;
