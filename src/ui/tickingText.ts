/*
 * Keeps one child node per run of the text, `Digits` for numbers and `Label` for the rest. The
 * `text` setter splits the new text, reuses the nodes if the kinds of runs still match, and lines
 * them up around the centre.
 */
import { Digits } from '../engine/digits.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import type { TextStyle } from '../engine/textStyle.ts';

/** Splits a text into numbers and the words between them. */
const RUNS = /[\d:∞]+|[^\d:∞]+/g;

/** A text with numbers that change every second. Only the numbers are updated, which costs almost nothing. */
export class TickingText extends Node {
  readonly #style: TextStyle;
  #runs: (Label | Digits)[] = [];
  #text = '';

  constructor(style: TextStyle) {
    super();
    this.#style = style;
  }

  get text(): string {
    return this.#text;
  }
  set text(text: string) {
    if (text === this.#text) return;
    this.#text = text;
    const runs = text.match(RUNS) ?? [];
    const isNumber = (run: string) => /[\d:∞]/.test(run);
    const same =
      runs.length === this.#runs.length && runs.every((run, i) => isNumber(run) === this.#runs[i] instanceof Digits);
    // Going from 'Lv 9' to 'Lv 10' keeps both nodes; 'Lv' alone has one run less, so all are
    // rebuilt.
    if (!same) {
      for (const run of this.#runs) run.destroy();
      this.#runs = runs.map((run) =>
        this.add(isNumber(run) ? new Digits('', this.#style) : new Label('', this.#style)),
      );
    }
    runs.forEach((run, i) => {
      if (this.#runs[i].text !== run) this.#runs[i].text = run;
    });
    // Measured after the update, since a new text can change a run's width.
    const width = this.#runs.reduce((sum, run) => sum + run.width, 0);
    let x = -width / 2;
    for (const run of this.#runs) {
      run.x = x + run.width / 2;
      x += run.width;
    }
    this.width = width;
  }
}
