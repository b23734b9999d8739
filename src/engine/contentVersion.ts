declare const __CONTENT_VERSION__: string | undefined;

/**
 * Version of this build's pictures and fonts: a hash of the JSON files that list them. The listed file names contain
 * hashes of their contents, so builds with the same version have the same pictures and fonts.
 */
export const contentVersion = typeof __CONTENT_VERSION__ === 'undefined' ? 'unbuilt' : __CONTENT_VERSION__;

/**
 * Adds the version to the URL of a JSON file. Its name is the same in every build, and browsers may cache it for days.
 */
export const withVersion = (url: string, version = contentVersion): string => `${url}?${version}`;
