import { Node } from '../engine/node.ts';
import { type Burst, Particles } from '../engine/particles.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Delay between a monster's arrival and its blow against the gate, in seconds. */
const COLLAPSE_DELAY = 0.7;

const FLASH: Burst = { pictures: ['fx/flash'], count: 1, speed: [0, 0], life: [0.25, 0.25], scale: [0.8, 1.6] };
const RUBBLE: Burst = {
  pictures: ['fx/rubble1', 'fx/rubble1', 'fx/rubble2', 'fx/rubble3'],
  count: 16,
  speed: [160, 460],
  life: [0.6, 1],
  spread: [15, 165],
  gravity: 1100,
  scale: [1, 0.7],
  spin: 400,
};
const DUST: Burst = {
  pictures: ['fx/smoke'],
  count: 12,
  speed: [60, 190],
  life: [0.5, 0.9],
  scale: [0.8, 2],
  tints: [0xf7dda0, 0xd9b98c],
};
const SMOKE: Burst = {
  pictures: ['fx/smoke'],
  count: 1,
  speed: [40, 70],
  life: [1, 1.5],
  spread: [75, 105],
  scale: [0.4, 1.3],
  tints: [0x4a4560],
};

/** The gate that the cannons defend. It collapses when a monster gets through and is rebuilt for the next wave. */
export class Gate extends Node {
  readonly #walls = this.add(new Sprite('gate'));
  readonly #dust = this.add(new Particles());
  /** Called when the gate collapses. */
  collapsed: () => void = () => {};

  constructor() {
    super('gate');
    this.#walls.anchorY = 0.1;
    this.#walls.y = -50;
  }

  collapse(): void {
    stopTweens(this.#walls);
    tween(this.#walls)
      .wait(COLLAPSE_DELAY)
      .call(() => {
        this.#walls.picture = 'ruin';
        for (const burst of [FLASH, DUST, RUBBLE]) this.#dust.burst(0, 0, burst);
        tween(this.#dust)
          .call(() => this.#dust.burst(12, 0, SMOKE))
          .wait(0.15)
          .repeat()
          .start();
        this.collapsed();
      })
      .to(0.06, { scaleX: 1.25, scaleY: 0.7 })
      .to(0.3, { scaleX: 1, scaleY: 1 }, 'backOut')
      .start();
  }

  /** Rebuilds the gate. Does nothing if it hasn't collapsed. */
  rebuild(): void {
    stopTweens(this.#walls);
    if (this.#walls.picture === 'gate') {
      this.#walls.scale = 1;
      return;
    }
    stopTweens(this.#dust);
    this.#walls.picture = 'gate';
    this.#walls.scale = 0.5;
    this.#dust.burst(0, -20, DUST);
    tween(this.#walls).to(0.35, { scale: 1 }, 'backOut').start();
  }
}
