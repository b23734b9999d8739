/** How a text is drawn. Sizes in design units. */
export interface TextStyle {
  size: number;
  colour: string;
  /** Colour of the outline and of the hard shadow below it; plain text has none. */
  stroke?: string;
  /** Width of the outline and offset of the shadow, as fractions of `size`. */
  strokeWidth?: number;
  shadow?: number;
  bold?: boolean;
  /** Line height as a fraction of `size`. */
  lineHeight?: number;
}

/** Fonts for digits and Latin, then for Chinese, then for any other character in a player's name. */
const DISPLAY_FONTS = '"Lilita One", "ZCOOL KuaiLe", "Noto Sans SC", "PingFang SC", "Microsoft YaHei", sans-serif';
const PLAIN_FONTS = '"Noto Sans SC", "PingFang SC", "Microsoft YaHei", sans-serif';

/** Returns the CSS font. Small texts without an outline use the plain font, which is easier to read. */
export const fontOf = (style: TextStyle): string => {
  const plain = !style.stroke && style.size < 24;
  return `${style.bold ? 700 : plain ? 500 : 400} ${style.size}px ${plain ? PLAIN_FONTS : DISPLAY_FONTS}`;
};

/** A piece of text in one style. */
export interface Run {
  text: string;
  style: TextStyle;
}

const TAGS = /<(\/?)(color|outline|b|c|br)(?:=([^>]*))?\s*\/?>|\n/g;

/**
 * Parses markup: `<color=#F68B03>` closed by `</color>` or `</c>`, `<outline>`, `<b>`, `<br>` and newlines. Returns the
 * runs of each line; unknown tags stay in the text.
 */
export function parseMarkup(text: string, style: TextStyle): Run[][] {
  const lines: Run[][] = [[]];
  /** Styles outside of the open tags, which are restored when these are closed. */
  const outer: TextStyle[] = [];
  let current = style;
  let from = 0;
  const addRun = (part: string) => part && lines[lines.length - 1].push({ text: part, style: current });
  for (const found of text.matchAll(TAGS)) {
    addRun(text.slice(from, found.index));
    from = found.index + found[0].length;
    const [all, closing, tag, value] = found;
    if (all === '\n' || tag === 'br') lines.push([]);
    else if (closing) current = outer.pop() ?? style;
    else {
      outer.push(current);
      if (tag === 'b') current = { ...current, bold: true };
      else if (tag === 'outline') current = { ...current, stroke: value || current.stroke || '#231F45' };
      else if (/^#?[0-9a-zA-Z]+$/.test(value ?? '')) current = { ...current, colour: value! };
    }
  }
  addRun(text.slice(from));
  return lines;
}
