import { tickCount } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { Particles } from '../../engine/particles.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';

const STARS = {
  pictures: ['fx/star', 'fx/spark'],
  count: 6,
  speed: [160, 320],
  life: [0.35, 0.6],
  gravity: 500,
  scale: [0.7, 0.2],
  spin: 180,
} as const;

/** Minimum number of ticks between two effects: a held button buys levels faster than effects can play. */
const MIN_INTERVAL = 8;

/** Plays the effect of a level-up: the cannon's picture jumps and emits stars. */
export class LevelUpEffects extends Particles {
  readonly #lights = this.add(new MergeLights());
  #lastTick = Number.NEGATIVE_INFINITY;

  /** Whether the player has just bought a level and may still be holding the button. */
  get playedRecently(): boolean {
    return tickCount() - this.#lastTick < 2 * MIN_INTERVAL;
  }

  /** Plays the effect. `scale` is the normal scale of the picture. A milestone adds a flash. */
  play(picture: Node, scale: number, isMilestone = false): void {
    const { x, y } = this.fromWorld(picture.toWorld());
    if (isMilestone) this.#lights.flash(x, y);
    if (tickCount() - this.#lastTick < MIN_INTERVAL) return;
    this.#lastTick = tickCount();
    GameAudio?.playEff('researchLvUp');
    this.burst(x, y, STARS);
    stopTweens(picture);
    tween(picture)
      .to(0.06, { scale: 1.14 * scale }, 'quadOut')
      .to(0.12, { scale }, 'quadOut')
      .start();
  }
}
