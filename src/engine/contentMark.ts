declare const __CONTENT_MARK__: string | undefined;

/**
 * The build's version, made from its lists of pictures and fonts. These name their files by content: where the mark is
 * the same, everything is.
 */
export const contentMark = typeof __CONTENT_MARK__ === 'undefined' ? 'unbuilt' : __CONTENT_MARK__;

/** Lists keep their names, and browsers keep them for days: each build asks for its own. */
export const marked = (list: string, mark = contentMark): string => `${list}?${mark}`;
