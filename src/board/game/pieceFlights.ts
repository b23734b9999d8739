import type { Gain } from '../../core/gains.ts';
import { isGod } from '../../core/kinds.ts';
import { after } from '../../engine/clock.ts';
import type { Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, game, Main } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { type PieceLook, PieceView } from '../../ui/piece.ts';
import { within } from './flyIns.ts';

/** Gods and demons have a tab of their own, the fourth. */
const tabOf = ({ type, lv }: PieceLook): number => (isGod(lv) ? 4 : type);

/** However many there are, the last one leaves after so many seconds. */
const LONGEST = 1.2;

/** A piece jumps out of a list and vanishes in its tab. */
function flyToTab(look: PieceLook, from: Point, landed: () => void): void {
  const { x, y } = composeBoxs.typeTogglePos[tabOf(look) - 1];
  const piece = Main.flights.add(new PieceView());
  piece.show(look);
  piece.place(from.x, from.y);
  GameAudio?.playEff('add');
  tween(piece)
    .by(0.25, { x: within(-50, 50), y: within(150, 180) }, 'quadOut')
    .wait(0.3)
    .to(0.3, { x, y }, 'quadIn')
    // Nothing merges here, and the tones of merges in a row stay their own.
    .call(() => GameAudio?.playEff('movePut'))
    .to(0.2, { scale: 0 })
    .call(() => {
      piece.destroy();
      landed();
    })
    .start();
}

/** Cannons and towers that were given fly to the merge grid one by one. */
export class PieceFlights {
  #left = 0;

  /** `landed` runs when the last one is there; without any, after the wait for what else flies. */
  start(gains: readonly Extract<Gain, { kind: 'cannon' | 'tower' }>[], from: Point, wait: number, landed = () => {}) {
    const looks = gains.flatMap((gain) => Array.from({ length: gain.num }, () => lookOf(gain).piece!));
    let left = looks.length;
    if (left === 0) {
      if (wait > 0) after(wait, landed);
      else landed();
      return;
    }
    this.#left += left;
    game.gifting = true;
    const { x, y } = from;
    const every = Math.min(0.1, LONGEST / looks.length);
    looks.forEach((look, index) => {
      after(wait + every * index, () =>
        flyToTab(look, { x, y }, () => {
          game.gifting = --this.#left > 0;
          composeBoxs.updateHaveBoxType(composeBoxs.nowTypeIndex);
          if (--left === 0) landed();
        }),
      );
    });
  }
}
