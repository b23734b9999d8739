import { isGod } from '../../core/cannonKinds.ts';
import type { Gain } from '../../core/gains.ts';
import { after } from '../../engine/clock.ts';
import type { Point } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, game, Main } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { type PieceLook, PieceView } from '../../ui/pieceView.ts';
import { randomBetween } from './flyingPictures.ts';

/** Returns the tab of a piece. Gods and demons are on the fourth one. */
const tabOf = ({ type, lv }: PieceLook): number => (isGod(lv) ? 4 : type);

/** Maximum time until the last piece starts to fly, in seconds. */
const MAX_DURATION = 1.2;

/** Lets a piece jump up and fly into its tab. */
function flyToTab(look: PieceLook, from: Point, landed: () => void): void {
  const { x, y } = composeBoxs.typeTogglePos[tabOf(look) - 1];
  const piece = Main.flights.add(new PieceView());
  piece.show(look);
  piece.place(from.x, from.y);
  GameAudio?.playEff('add');
  tween(piece)
    .by(0.25, { x: randomBetween(-50, 50), y: randomBetween(150, 180) }, 'quadOut')
    .wait(0.3)
    .to(0.3, { x, y }, 'quadIn')
    // Not the merge sound, because nothing merges here.
    .call(() => GameAudio?.playEff('movePut'))
    .to(0.2, { scale: 0 })
    .call(() => {
      piece.destroy();
      landed();
    })
    .start();
}

/** Lets received cannons and towers fly to the merge grid one by one. */
export class PieceFlights {
  #left = 0;

  /** Calls `landed` when the last piece has arrived. Without pieces it is called after `wait` seconds. */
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
    const interval = Math.min(0.1, MAX_DURATION / looks.length);
    looks.forEach((look, index) => {
      after(wait + interval * index, () =>
        flyToTab(look, { x, y }, () => {
          game.gifting = --this.#left > 0;
          composeBoxs.updateHaveBoxType(composeBoxs.nowTypeIndex);
          if (--left === 0) landed();
        }),
      );
    });
  }
}
