import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Particles } from '../engine/particles.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';
import { GameAudio, Main } from '../singletons.ts';
import type { PetView } from '../ui/petView.ts';

/** Duration of a pose. All times are in ticks. */
const POSE = 12;
/** Time between two practice attacks. */
const ATTACKS = 240;
const BITE = 9;
/** Minimum time between two flying foods: a held button feeds faster than the pet can visibly eat. */
const GULP = 6;
/** Duration of one up-and-down movement. */
const BOB = 120;

/** Distance above its place from which the pet flies in. */
const HEIGHT = 460;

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
  readonly #place: Node;
  readonly #home: number;
  readonly #dust: Particles;
  readonly #flash: Sprite;
  #size: number;
  #ticks = 3 * POSE;
  #bite = 0;
  #fed = 0;

  constructor(pet: PetView) {
    this.#pet = pet;
    this.#place = pet.parent!;
    this.#home = this.#place.y;
    this.#size = pet.scale;
    this.#flash = this.#place.add(new Sprite('fx/flash'), 0);
    this.#flash.opacity = 0;
    this.#dust = this.#place.add(new Particles(), 1);
    eachTick(pet, () => this.#live());
  }

  #live(): void {
    const pet = this.#pet;
    this.#ticks++;
    pet.y = 6 * Math.sin((2 * Math.PI * this.#ticks) / BOB);
    const pose = Math.floor((this.#ticks % ATTACKS) / POSE);
    pet.pose = this.#bite > 0 ? 3 : pose < 3 ? 2 + pose : pose % 2;
    if (this.#bite > 0) this.#bite--;
  }

  flyIn(): void {
    stopTweens(this.#place);
    this.#place.y = this.#home + HEIGHT;
    tween(this.#place).wait(0.1).to(0.3, { y: this.#home }, 'backOut').start();
  }

  /** Changes the scale of the pet with a short animation. */
  set size(size: number) {
    this.#size = size;
    stopTweens(this.#pet);
    tween(this.#pet).to(0.15, { scale: size }, 'quadOut').start();
  }

  jump(): void {
    const size = this.#size;
    stopTweens(this.#pet);
    tween(this.#pet)
      .to(0.08, { scale: 1.08 * size }, 'quadOut')
      .to(0.14, { scale: size }, 'quadIn')
      .start();
    this.#dust.burst(0, 0, STARS);
  }

  /** Lets a piece of food fly from its cell into the pet's mouth. */
  eat(item: number, from: Node): void {
    if (this.#ticks - this.#fed < GULP) return;
    this.#fed = this.#ticks;
    GameAudio?.playEff('add');
    const food = Main.flights.add(new Sprite(`item/${item}`));
    const start = Main.flights.fromWorld(from.toWorld());
    const mouth = Main.flights.fromWorld(this.#pet.toWorld({ x: 0, y: -24 }));
    food.place(start.x, start.y);
    tween(food)
      .to(0.3, { ...mouth, scale: 0.5 }, 'sineIn')
      .call(() => {
        food.destroy();
        this.#bite = BITE;
      })
      .start();
  }

  /** Plays the transformation. Calls `change` while the pet is invisible, and `done` at the end. */
  turn(change: () => void, done: () => void): void {
    const size = this.#size;
    stopTweens(this.#pet);
    tween(this.#pet)
      .to(0.2, { scale: 0 }, 'quadIn')
      .call(() => {
        change();
        GameAudio?.playEff('shengxing');
        this.#dust.burst(0, 0, CLOUDS);
        this.#dust.burst(0, 0, STARS);
        this.#flash.scale = 1.5;
        this.#flash.opacity = 255;
        tween(this.#flash).to(0.5, { scale: 4, opacity: 0 }, 'quadOut').start();
      })
      .to(0.3, { scale: 1.3 * size }, 'quadOut')
      .to(0.1, { scale: size }, 'quadIn')
      .wait(0.5)
      .call(done)
      .start();
  }
}
