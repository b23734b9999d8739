import { fontOf, type Run, type TextStyle } from './textStyle.ts';

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

let measuringContext: Context | undefined;

function getMeasuringContext(): Context | undefined {
  if (!measuringContext && typeof OffscreenCanvas !== 'undefined')
    measuringContext = new OffscreenCanvas(1, 1).getContext('2d') ?? undefined;
  return measuringContext;
}

/**
 * Returns the width of a text. Without a canvas it is estimated: a Chinese character is as wide as the font size, any
 * other about half as wide.
 */
function widthOf(text: string, style: TextStyle): number {
  const context = getMeasuringContext();
  if (!context) {
    let width = 0;
    for (const letter of text) width += letter.codePointAt(0)! > 0x2e80 ? style.size : style.size * 0.55;
    return width;
  }
  context.font = fontOf(style);
  return context.measureText(text).width;
}

/** Closing punctuation, which must not begin a line. Chinese text can break between any other characters. */
const CLOSING = new Set('，。！？；：、）》」』”’,.!?;:)%');
/** Text that can't be broken: a Latin word, a number or a single character, with the opening punctuation before it. */
const WORD = /[（《「『“‘(]*(?:[A-Za-z0-9.,%+\-:/]+|.)/gu;

/** Breaks lines that are wider than `width`; 0 means no limit. */
export function wrap(lines: Run[][], width: number): Run[][] {
  if (!(width > 0)) return lines;
  const wrapped: Run[][] = [];
  for (const line of lines) {
    let current: Run[] = [];
    let used = 0;
    for (const run of line) {
      let text = '';
      for (const [word] of run.text.matchAll(WORD)) {
        const length = widthOf(word, run.style);
        if (used + length > width && used > 0 && !CLOSING.has(word)) {
          if (text) current.push({ text, style: run.style });
          wrapped.push(current);
          current = [];
          text = '';
          used = 0;
          if (word === ' ') continue;
        }
        text += word;
        used += length;
      }
      if (text) current.push({ text, style: run.style });
    }
    wrapped.push(current);
  }
  return wrapped;
}

/** A measured text, ready to be painted. */
export interface Block {
  lines: Run[][];
  widths: number[];
  width: number;
  height: number;
  lineHeight: number;
  /** Distance from the middle of a line down to its baseline, on which letters of all sizes stand. */
  baseline: number;
  /** Space on each side for outline and shadow. */
  pad: number;
}

export function measureBlock(lines: Run[][], style: TextStyle): Block {
  const widths = lines.map((line) => line.reduce((sum, run) => sum + widthOf(run.text, run.style), 0));
  const lineHeight = style.size * (style.lineHeight ?? 1.25);
  const pad = style.stroke ? style.size * ((style.strokeWidth ?? 0.2) / 2 + (style.shadow ?? 0.07)) + 1 : 2;
  return {
    lines,
    widths,
    width: Math.max(0, ...widths),
    height: lineHeight * lines.length,
    lineHeight,
    baseline: style.size * 0.36,
    pad,
  };
}

const ALIGN = { left: 0, center: 0.5, right: 1 } as const;
export type Align = keyof typeof ALIGN;

/** Paints a block on a new canvas with `density` pixels per design unit. The canvas is larger by `pad` on each side. */
export function paintBlock(block: Block, width: number, align: Align, density: number): OffscreenCanvas {
  const canvas = new OffscreenCanvas(
    Math.max(1, Math.ceil((width + block.pad * 2) * density)),
    Math.max(1, Math.ceil((block.height + block.pad * 2) * density)),
  );
  const context = canvas.getContext('2d')!;
  context.scale(density, density);
  drawBlock(context, block, width, align);
  return canvas;
}

/** Paints a block at the current origin of a canvas context. */
export function drawBlock(context: Context, block: Block, width: number, align: Align): void {
  const { lines, widths, lineHeight, baseline, pad } = block;
  context.lineJoin = 'round';
  context.textBaseline = 'alphabetic';
  const forEachRun = (draw: (run: Run, x: number, y: number) => void) => {
    lines.forEach((line, row) => {
      let x = pad + (width - widths[row]) * ALIGN[align];
      line.forEach((run, i) => {
        context.font = fontOf(run.style);
        draw(run, x, pad + lineHeight * (row + 0.5) + baseline);
        // Measuring is as slow as drawing, so skip it for the last run.
        if (i < line.length - 1) x += widthOf(run.text, run.style);
      });
    });
  };
  // Draw all shadows and outlines first, so that they don't cover neighbouring letters.
  forEachRun(({ text, style }, x, y) => {
    if (!style.stroke) return;
    context.strokeStyle = style.stroke;
    context.lineWidth = style.size * (style.strokeWidth ?? 0.2);
    const shadow = style.size * (style.shadow ?? 0.07);
    if (shadow > 0) context.strokeText(text, x, y + shadow);
    context.strokeText(text, x, y);
  });
  forEachRun(({ text, style }, x, y) => {
    context.fillStyle = style.colour;
    context.fillText(text, x, y);
  });
}
