import { isOffline } from '../../core/connection.ts';
import { isOpen } from '../../core/features.ts';
import { Global, game, PlayerInfo } from '../../singletons.ts';
import { RunningLight } from '../../ui/runningLight.ts';
import type { Board } from '../rules/board.ts';
import { type FreeClock, freeClock, stepFreeClock } from '../rules/charges.ts';
import type { Draws, Merged } from '../rules/merging.ts';
import { chooseHiddenPair, choosePair, evenDraws, mergePair, type PairWishes } from '../rules/pairs.ts';
import type { Scenery } from './landing.ts';

export interface MergeTable {
  board(): Board;
  readonly world: Draws;
  /** The lists have changed by a merge; one that nobody saw makes no sound. */
  merged(merged: Merged, how?: 'unseen'): void;
}

/** Of the panel, between its round corners. */
const WIDTH = 648;
const LOWER_EDGE = -125.5;

const wishes = (): PairWishes => ({
  stars: PlayerInfo.gameSet.b_star === true,
  online: !isOffline(),
});

/**
 * Now and then a pair merges by itself: one on the tab shown, before the player's eyes, and later one on each hidden
 * tab.
 */
export class FreeMerge {
  readonly #scenery: Scenery;
  readonly #table: MergeTable;
  /** Runs along the panel's lower edge from both corners and meets when the next pair merges. */
  readonly #light = new RunningLight(0x7fe6ff, WIDTH);
  #clock: FreeClock | undefined;

  constructor(scenery: Scenery, table: MergeTable) {
    this.#scenery = scenery;
    this.#table = table;
    scenery.grid.add(this.#light).y = LOWER_EDGE;
  }

  /** Where pairs don't merge by themselves, nothing announces one. */
  set works(works: boolean) {
    this.#light.active = works;
  }

  /** From its stage on. */
  start(): void {
    if (isOpen('automatic')) this.#clock ??= freeClock(Global.stoneBuff.composeTime);
  }

  /** Runes have changed the period. */
  restart(): void {
    if (this.#clock) this.#clock = freeClock(Global.stoneBuff.composeTime, this.#clock.elapsed);
  }

  /** Ten times a second. */
  step(): void {
    const clock = this.#clock;
    if (!clock) return;
    if (stepFreeClock(clock)) this.mergeAll();
    this.#light.share = clock.elapsed / clock.period;
  }

  mergeAll(): void {
    this.#mergeShown();
    if (!isOpen('shadow')) return;
    const board = this.#table.board();
    for (const tab of [1, 2] as const) {
      const pair = tab === board.tab ? undefined : chooseHiddenPair(board, tab, wishes());
      const merged = pair && mergePair(board, pair, evenDraws(this.#table.world));
      if (merged) this.#table.merged(merged, 'unseen');
    }
  }

  #mergeShown(): void {
    const { grid, layer, lights } = this.#scenery;
    // What the player is about to merge is left to him.
    const free = grid.cells.filter(({ autoing, lifted, isWanted }) => !autoing && !lifted && !isWanted);
    const pair = choosePair(
      free.map(({ piece }) => piece),
      wishes(),
    );
    if (!pair) return;
    const [mover, target] = [pair.mover, pair.target].map(({ record }) => grid.cellOf(record)!);
    mover.flyOnto(target, layer, () => {
      // The player may have turned to one of them meanwhile.
      const merged = game.starCannon ? undefined : mergePair(this.#table.board(), pair, this.#table.world);
      if (!merged) {
        mover.flyHome();
        return;
      }
      mover.hide();
      target.grow(lights);
      this.#table.merged(merged);
    });
  }
}
