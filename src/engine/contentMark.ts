declare const __CONTENT_MARK__: string | undefined;

/**
 * Version of this build's pictures and fonts: a hash of the JSON files that list them. The listed file names contain
 * content hashes, so if this mark is the same, all the content is.
 */
export const contentMark = typeof __CONTENT_MARK__ === 'undefined' ? 'unbuilt' : __CONTENT_MARK__;

/**
 * Adds the version to the URL of a list. Lists have the same file name in every build, and browsers may cache them for
 * days.
 */
export const withVersion = (list: string, mark = contentMark): string => `${list}?${mark}`;
