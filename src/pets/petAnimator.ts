import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Particles } from '../engine/particles.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import type { PetView } from '../ui/petView.ts';

/** Duration of a pose. All times are in ticks. */
const POSE_TIME = 12;
/** Time between two practice attacks. */
const ATTACK_INTERVAL = 240;
const BITE_TIME = 9;
/** Minimum time between two flying foods: a held button feeds faster than the pet can visibly eat. */
const MIN_FOOD_INTERVAL = 6;
/** Duration of one up-and-down movement. */
const HOVER_TIME = 120;

/** Distance above its place from which the pet flies in. */
const FLY_IN_HEIGHT = 460;

const CLOUDS = {
  pictures: ['fx/cloud'],
  count: 12,
  speed: [120, 300],
  life: [0.4, 0.8],
  scale: [1.1, 0.3],
} as const;
const STARS = {
  pictures: ['fx/star', 'fx/spark'],
  count: 14,
  speed: [260, 520],
  life: [0.4, 0.8],
  gravity: 500,
  scale: [0.9, 0.3],
  spin: 240,
} as const;

/** Animates the pet on the pet screen: hovering, practising its attack, eating and transforming. */
export class PetAnimator {
  readonly #pet: PetView;
  readonly #anchor: Node;
  readonly #homeY: number;
  readonly #particles: Particles;
  readonly #flash: Sprite;
  /** Normal scale of the pet. */
  #scale: number;
  #ticks = 3 * POSE_TIME;
  /** Ticks for which the pet still shows its bite. */
  #biteTicks = 0;
  /** Tick at which the last food was fed. */
  #lastFood = 0;

  constructor(pet: PetView) {
    this.#pet = pet;
    this.#anchor = pet.parent!;
    this.#homeY = this.#anchor.y;
    this.#scale = pet.scale;
    this.#flash = this.#anchor.add(new Sprite('fx/flash'), 0);
    this.#flash.opacity = 0;
    this.#particles = this.#anchor.add(new Particles(), 1);
    eachTick(pet, () => this.#animate());
  }

  #animate(): void {
    const pet = this.#pet;
    this.#ticks++;
    pet.y = 6 * Math.sin((2 * Math.PI * this.#ticks) / HOVER_TIME);
    if (this.#biteTicks > 0) {
      this.#biteTicks--;
      pet.pose = 3;
      return;
    }
    // Show the attack, poses 2 to 4, and then the flight, poses 0 and 1.
    const step = Math.floor((this.#ticks % ATTACK_INTERVAL) / POSE_TIME);
    pet.pose = step < 3 ? 2 + step : step % 2;
  }

  flyIn(): void {
    stopTweens(this.#anchor);
    this.#anchor.y = this.#homeY + FLY_IN_HEIGHT;
    tween(this.#anchor).wait(0.1).to(0.3, { y: this.#homeY }, 'backOut').start();
  }

  /** Changes the scale of the pet with a short animation. */
  set scale(scale: number) {
    this.#scale = scale;
    stopTweens(this.#pet);
    tween(this.#pet).to(0.15, { scale }, 'quadOut').start();
  }

  jump(): void {
    const scale = this.#scale;
    stopTweens(this.#pet);
    tween(this.#pet)
      .to(0.08, { scale: 1.08 * scale }, 'quadOut')
      .to(0.14, { scale }, 'quadIn')
      .start();
    this.#particles.burst(0, 0, STARS);
  }

  /** Lets a piece of food fly from its cell into the pet's mouth. */
  eat(item: number, from: Node): void {
    if (this.#ticks - this.#lastFood < MIN_FOOD_INTERVAL) return;
    this.#lastFood = this.#ticks;
    GameAudio?.playEff('add');
    const food = Main.flights.add(new Sprite(`item/${item}`));
    const start = Main.flights.fromWorld(from.toWorld());
    const mouth = Main.flights.fromWorld(this.#pet.toWorld({ x: 0, y: -24 }));
    food.place(start.x, start.y);
    tween(food)
      .to(0.3, { ...mouth, scale: 0.5 }, 'sineIn')
      .call(() => {
        food.destroy();
        this.#biteTicks = BITE_TIME;
      })
      .start();
  }

  /** Plays the transformation. Calls `change` while the pet is invisible, and `done` at the end. */
  transform(change: () => void, done: () => void): void {
    const scale = this.#scale;
    stopTweens(this.#pet);
    tween(this.#pet)
      .to(0.2, { scale: 0 }, 'quadIn')
      .call(() => {
        change();
        GameAudio?.playEff('shengxing');
        this.#particles.burst(0, 0, CLOUDS);
        this.#particles.burst(0, 0, STARS);
        this.#flash.scale = 1.5;
        this.#flash.opacity = 255;
        tween(this.#flash).to(0.5, { scale: 4, opacity: 0 }, 'quadOut').start();
      })
      .to(0.3, { scale: 1.3 * scale }, 'quadOut')
      .to(0.1, { scale }, 'quadIn')
      .wait(0.5)
      .call(done)
      .start();
  }
}
