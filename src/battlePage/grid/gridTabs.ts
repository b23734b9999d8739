import type { BoardTab } from '../../contracts/battlePage.ts';
import { MODES, TABS } from '../../data/mergeGrid.ts';
import type { Node, Point } from '../../engine/node.ts';
import { Tabs } from '../../ui/tabs.ts';
import type { Board } from '../rules/board.ts';
import { countTabs, isTabFull, type TabCounts, tabLock } from '../rules/tabs.ts';

const ORDER: readonly BoardTab[] = [1, 2, 3, 4];
const STEP = 171;
const HEIGHT = -16;

/** The tabs above the grid, with their counts and locks. */
export class GridTabs {
  readonly #row: Node;
  readonly #tabs: Tabs;
  counts: TabCounts = {};

  constructor(row: Node, chosen: (tab: BoardTab) => void) {
    this.#row = row;
    const captions = ORDER.map((tab) => TABS[tab].caption);
    this.#tabs = row.add(new Tabs(captions, { width: 162, height: 58, step: STEP, dark: true, size: 26 }));
    this.#tabs.y = HEIGHT;
    this.#tabs.onChoose = (index) => {
      chosen(ORDER[index]);
      // Don't select the tab here: the grid calls `mark` if the tab can be shown.
      return false;
    };
  }

  mark(tab: BoardTab): void {
    this.#tabs.mark(ORDER.indexOf(tab));
  }

  /** Updates the counts, locks and warnings of the tabs. */
  draw(board: Board, { maxComposeNum, bestStage }: { maxComposeNum: number; bestStage: number }): void {
    this.counts = countTabs(board, maxComposeNum);
    for (const [index, tab] of ORDER.entries()) {
      const count = this.counts[tab];
      const locked = tabLock(board, tab, bestStage) !== undefined;
      this.#tabs.count(index, locked || !count ? '' : count.join('/'));
      this.#tabs.lock(index, locked || !MODES[board.mode].tabs.includes(tab));
      this.#tabs.warn(index, !locked && isTabFull(this.counts, tab, bestStage));
    }
  }

  /** Returns the centre of a tab, relative to the centre of the page. */
  placeOf(tab: BoardTab): Point {
    return { x: (ORDER.indexOf(tab) - (ORDER.length - 1) / 2) * STEP, y: this.#row.y + HEIGHT };
  }
}
