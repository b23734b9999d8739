import type { PageIndex } from '../contracts/shell.ts';
import { PAGE } from '../data/pages.ts';
import type { Node } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';
import { requestAdsOnClose, requestAdsOnOpen } from './ads/screens.ts';

/** Duration of a page change, in seconds. */
const SLIDE_TIME = 0.2;

const NAMES = Object.keys(PAGE) as (keyof typeof PAGE)[];

/**
 * The five pages of the bottom bar. The battle page is never deactivated, only made transparent: its battle continues.
 */
export class Pages {
  readonly #nodes: readonly Node[];
  readonly #width: () => number;
  now: PageIndex = PAGE.battle;
  /** The pages are sliding. */
  acting = false;

  constructor(nodes: readonly Node[], width: () => number) {
    this.#nodes = nodes;
    this.#width = width;
  }

  #show(page: PageIndex, shown: boolean): void {
    const node = this.#nodes[page];
    if (page === PAGE.battle) node.opacity = shown ? 255 : 0;
    else node.active = shown;
  }

  turn(page: PageIndex): void {
    const from = this.now;
    if (page === from || this.acting) return;
    this.acting = true;
    const offset = page > from ? this.#width() : -this.#width();
    const next = this.#nodes[page];
    this.#show(page, true);
    requestAdsOnClose(NAMES[from], this.#nodes[from]);
    requestAdsOnOpen(NAMES[page], next);
    next.x = offset;
    tween(next).to(SLIDE_TIME, { x: 0 }, 'quadOut').start();
    tween(this.#nodes[from])
      .to(SLIDE_TIME, { x: -offset }, 'quadOut')
      .call(() => {
        this.#show(from, false);
        this.acting = false;
        this.now = page;
      })
      .start();
  }
}
