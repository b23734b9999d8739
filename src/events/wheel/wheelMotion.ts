import { random } from '../../core/chance.ts';
import { wheel } from '../../data/wheel.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { STEP, type WheelParts } from './wheelLayout.ts';

const SECONDS = 4;
const TURNS = { least: 12, more: 6 };
/** Maximum distance from the middle of the winning sector, in degrees. */
const STRAY = 15;

/** Angle by which the edge of a sector pushes the pointer, and the share of it that is left after one tick. */
const PUSH = 12;
const SPRING = 0.84;

/** Speeds at which the wheel begins to blur and is fully blurred, in degrees per tick. */
const BLUR = { from: 14, full: 42, opacity: 215 };

/** Prizes up to this probability have their own sound, in percent. */
const RARE = 1;
const FLASHES = 3;
/** Time for the player to look at the prize, in seconds. */
const PAUSE = 1.1;

/** Animates the prize wheel: its rotation, blur, pointer, lights and sounds. */
export class WheelAnimation {
  readonly #parts: Pick<WheelParts, 'plate' | 'blur' | 'pointer' | 'bulbs'>;
  readonly #lights = new MergeLights();
  #edge = 0;
  #angle: number;

  constructor({ plate, blur, pointer, bulbs }: WheelParts) {
    this.#parts = { plate, blur, pointer, bulbs };
    this.#angle = plate.angle;
    eachTick(plate, () => {
      this.#knock();
      this.#blur();
    });
  }

  /** Pushes the pointer aside whenever the edge of a sector passes, and lets it swing back. */
  #knock(): void {
    const { plate, pointer } = this.#parts;
    const edge = Math.floor(plate.angle / STEP + 0.5);
    if (edge === this.#edge) {
      if (pointer.angle) pointer.angle = pointer.angle < 0.2 ? 0 : pointer.angle * SPRING;
      return;
    }
    this.#edge = edge;
    // At high speed the pointer only trembles.
    pointer.angle = pointer.angle > PUSH / 2 ? pointer.angle * SPRING : PUSH;
    GameAudio?.playEff('plate');
  }

  #blur(): void {
    const { plate, blur } = this.#parts;
    const share = (Math.abs(plate.angle - this.#angle) - BLUR.from) / (BLUR.full - BLUR.from);
    this.#angle = plate.angle;
    const opacity = BLUR.opacity * Math.min(1, Math.max(0, share));
    if (blur.opacity !== opacity) blur.opacity = opacity;
  }

  turnTo(sector: number, done: () => void): void {
    const { plate, bulbs } = this.#parts;
    const turns = TURNS.least + Math.floor(TURNS.more * random());
    const angle = STRAY * (1 - 2 * random()) - 360 * turns - STEP * sector;
    plate.angle = ((plate.angle % 360) + 360) % 360;
    this.#angle = plate.angle;
    this.#edge = Math.floor(plate.angle / STEP + 0.5);
    bulbs.mood = 'chase';
    tween(plate.light).to(0.3, { opacity: 0 }).start();
    tween(plate)
      .to(SECONDS, { angle }, 'circInOut')
      .call(() => this.#celebrate(sector, done))
      .start();
  }

  #celebrate(sector: number, done: () => void): void {
    const { plate, bulbs } = this.#parts;
    bulbs.mood = 'feast';
    GameAudio?.playEff(wheel[sector].chance > RARE ? 'giftOut' : 'shengxing');
    const prize = plate.prizes[sector];
    const { picture } = prize;
    const { light } = plate;
    light.angle = prize.angle;
    const size = picture.scale;
    tween(picture)
      .call(() => this.#lights.flash(picture.x, picture.y, prize))
      .to(0.1, { scale: 1.4 * size }, 'quadOut')
      .to(0.2, { scale: size }, 'sineInOut')
      .repeat(FLASHES)
      .start();
    tween(light).to(0.08, { opacity: 255 }).to(0.22, { opacity: 60 }).repeat(FLASHES).start();
    after(PAUSE, () => {
      bulbs.mood = 'calm';
      // The winning sector stays highlighted until the next spin.
      light.opacity = 255;
      done();
    });
  }
}
