import { Digits } from '../engine/digits.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { type Burst, Particles } from '../engine/particles.ts';
import { Sprite } from '../engine/sprite.ts';
import { tween } from '../engine/tween.ts';
import { onColour } from '../ui/style.ts';
import { hasGift, isBossStage } from './stages.ts';

const WIDTH = 372;
/** Distance between the centres of two discs. */
const STEP = 86;
/**
 * Position of the current stage. It is left of the centre, because the next stages are more interesting than the last.
 */
const CURRENT = -43;
/** Distance from the centre at which discs start to fade out. */
const EDGE = 129;
/** Longer numbers are scaled down to this width. */
const NUMBER_WIDTH = 40;
/** One disc more than fit into the strip: the last one moves in while the first one moves out. */
const DISCS = 5;

const STARS: Burst = {
  pictures: ['fx/star'],
  count: 8,
  speed: [90, 200],
  life: [0.4, 0.7],
  scale: [0.6, 0.1],
  spin: 200,
};
const CONFETTI: Burst = {
  pictures: ['fx/confetti1', 'fx/confetti2', 'fx/confetti3', 'fx/confetti4'],
  count: 26,
  speed: [140, 420],
  life: [0.7, 1.3],
  spread: [20, 160],
  gravity: 700,
  scale: [0.8, 0.5],
  spin: 400,
};

/** Returns an opacity: 1 up to an edge, falling to 0 at the distance `range` beyond it. */
const fade = (beyond: number, range: number): number => Math.min(1, Math.max(0, 1 - beyond / range));

class StageDisc extends Node {
  readonly #highlight = this.add(new Sprite('ui/stage-on'));
  readonly #number = this.add(new Digits('', onColour(23)));
  readonly #boss = this.add(new Sprite('icon/boss'));
  readonly #gift = this.add(new Sprite('icon/gift'));
  readonly #arrow = this.add(new Label('>', onColour(20, '#9FB0F5')));
  #shown = -1;

  constructor() {
    super();
    this.add(new Sprite('ui/stage'), 0);
    this.#arrow.x = STEP / 2;
    this.#gift.scale = 0.5;
  }

  /** Shows a stage, counted from 1. `weight` is 1 for the current stage and 0 for its neighbours. */
  show(shown: number, bestStage: number, weight: number): void {
    if (shown !== this.#shown) {
      this.#shown = shown;
      const boss = isBossStage(shown);
      this.#boss.opacity = boss ? 255 : 0;
      this.#number.text = boss ? '' : shown;
    }
    this.#gift.opacity = hasGift(shown, bestStage) ? 255 : 0;
    this.#highlight.opacity = 255 * fade(0.65 - weight, 0.3);
    this.#highlight.scale = 0.7 + 0.3 * weight;
    // The arrow is only visible between two visible discs.
    this.#arrow.opacity = 255 * fade(Math.abs(this.x + STEP / 2) - STEP, STEP / 4);
    const fit = NUMBER_WIDTH / Math.max(NUMBER_WIDTH, this.#number.width);
    this.#number.scale = fit * (1 + 0.35 * weight);
    this.#boss.scale = 0.48 + 0.22 * weight;
    this.#gift.place(13 + 11 * weight, -9 - 6 * weight);
  }
}

/**
 * Shows the previous stage, the current one and the next two. While the strip slides, `position` is between two stages.
 */
export class StageStrip extends Node {
  readonly #discs: StageDisc[];
  readonly #particles: Particles;
  /** Current stage, counted from 0. */
  #position = 0;
  bestStage = 0;

  constructor() {
    super('stageStrip');
    const capsule = this.add(new Sprite('ui/stagestrip'));
    capsule.width = WIDTH;
    this.#discs = Array.from({ length: DISCS }, () => this.add(new StageDisc()));
    this.#particles = this.add(new Particles());
  }

  /** Celebrates a new stage with stars, and a new best stage with confetti too. */
  celebrate(isBest: boolean): void {
    tween<Node>(this.#discs[1]).to(0.1, { scale: 1.3 }, 'quadOut').to(0.25, { scale: 1 }, 'backOut').start();
    this.#particles.burst(CURRENT, 0, STARS);
    if (isBest) this.#particles.burst(CURRENT, 0, CONFETTI);
  }

  get position(): number {
    return this.#position;
  }
  set position(position: number) {
    this.#position = position;
    const first = Math.floor(position);
    for (let i = 0; i < DISCS; i++) {
      const disc = this.#discs[i];
      const shown = first + i;
      const x = CURRENT + (shown - 1 - position) * STEP;
      disc.x = x;
      disc.opacity = shown < 1 ? 0 : 255 * fade(Math.abs(x) - EDGE, STEP / 2);
      disc.show(Math.max(1, shown), this.bestStage, Math.max(0, 1 - Math.abs(x - CURRENT) / STEP));
    }
  }
}
