import { isOffline } from '../../core/connection.ts';
import { isOpen } from '../../core/features.ts';
import { Global, game, PlayerInfo } from '../../singletons.ts';
import { RunningLight } from '../../ui/runningLight.ts';
import type { Board } from '../rules/board.ts';
import { type FreeClock, freeClock, stepFreeClock } from '../rules/charges.ts';
import type { Merged, RandomSource } from '../rules/merging.ts';
import { chooseHiddenPair, choosePair, evenDraws, mergePair, type PairOptions } from '../rules/pairs.ts';
import type { GridViews } from './dropAnimation.ts';

/** What `FreeMerge` needs from its owner. */
export interface MergeOwner {
  board(): Board;
  readonly context: RandomSource;
  /** Called after each merge. An unseen one, on a hidden tab, makes no sound. */
  merged(merged: Merged, how?: 'unseen'): void;
}

/** Width of the panel without its round corners. */
const WIDTH = 648;
const LOWER_EDGE = -125.5;

const pairOptions = (): PairOptions => ({
  stars: PlayerInfo.gameSet.b_star === true,
  online: !isOffline(),
});

/**
 * Free merges: at regular intervals, one pair merges on the current tab, with an animation, and one on each hidden tab.
 */
export class FreeMerge {
  readonly #views: GridViews;
  readonly #owner: MergeOwner;
  /** Light at the lower edge of the panel that shows the progress towards the next merge. */
  readonly #light = new RunningLight(0x7fe6ff, WIDTH);
  #clock: FreeClock | undefined;

  constructor(views: GridViews, owner: MergeOwner) {
    this.#views = views;
    this.#owner = owner;
    views.grid.add(this.#light).y = LOWER_EDGE;
  }

  /** Whether free merges are possible in the current mode. If not, the progress light is hidden. */
  set enabled(enabled: boolean) {
    this.#light.active = enabled;
  }

  /** Starts the timer if the feature is unlocked. */
  start(): void {
    if (isOpen('automatic')) this.#clock ??= freeClock(Global.stoneBuff.composeTime);
  }

  /** Updates the interval after runes have changed it. */
  restart(): void {
    if (this.#clock) this.#clock = freeClock(Global.stoneBuff.composeTime, this.#clock.elapsed);
  }

  /** Called ten times a second. */
  step(): void {
    const clock = this.#clock;
    if (!clock) return;
    if (stepFreeClock(clock)) this.mergeAll();
    this.#light.share = clock.elapsed / clock.period;
  }

  mergeAll(): void {
    this.#mergeShown();
    if (!isOpen('shadow')) return;
    const board = this.#owner.board();
    for (const tab of [1, 2] as const) {
      const pair = tab === board.tab ? undefined : chooseHiddenPair(board, tab, pairOptions());
      const merged = pair && mergePair(board, pair, evenDraws(this.#owner.context));
      if (merged) this.#owner.merged(merged, 'unseen');
    }
  }

  #mergeShown(): void {
    const { grid, layer, lights } = this.#views;
    // Ignore pieces that the player is about to merge.
    const candidates = grid.cells.filter(
      ({ inAutoMerge, lifted, isMergeTarget }) => !inAutoMerge && !lifted && !isMergeTarget,
    );
    const pair = choosePair(
      candidates.map(({ piece }) => piece),
      pairOptions(),
    );
    if (!pair) return;
    const [mover, target] = [pair.mover, pair.target].map(({ record }) => grid.cellOf(record)!);
    mover.flyOnto(target, layer, () => {
      // Don't merge if the player has opened the window of a star cannon in the meantime.
      const merged = game.starCannon ? undefined : mergePair(this.#owner.board(), pair, this.#owner.context);
      if (!merged) {
        mover.flyHome();
        return;
      }
      mover.hide();
      target.showMerged(lights);
      this.#owner.merged(merged);
    });
  }
}
