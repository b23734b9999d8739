import { random } from '../../core/chance.ts';
import { wheel } from '../../data/wheel.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { SECTOR_ANGLE, type WheelParts } from './wheelLayout.ts';

const SPIN_SECONDS = 4;
/** Number of full turns in a spin: at least `min`, and up to `random` more. */
const TURNS = { min: 12, random: 6 };
/** Maximum distance from the middle of the winning sector, in degrees. */
const MAX_OFFSET = 15;

/**
 * Angle by which the edge of a sector pushes the pointer, in degrees, and the share of it that is left after a tick.
 */
const POINTER_ANGLE = 12;
const POINTER_DAMPING = 0.84;

/** Speeds at which the wheel begins to blur and is fully blurred, in degrees per tick. */
const BLUR = { from: 14, full: 42, opacity: 215 };

/** Prizes with at most this probability have their own sound, in percent. */
const RARE_CHANCE = 1;
const FLASHES = 3;
/** Time for the player to look at the prize, in seconds. */
const RESULT_DELAY = 1.1;

/** Animates the prize wheel: its rotation, blur, pointer, lights and sounds. */
export class WheelAnimation {
  readonly #parts: Pick<WheelParts, 'plate' | 'blur' | 'pointer' | 'bulbs'>;
  readonly #lights = new MergeLights();
  #lastEdge = 0;
  #lastAngle: number;

  constructor({ plate, blur, pointer, bulbs }: WheelParts) {
    this.#parts = { plate, blur, pointer, bulbs };
    this.#lastAngle = plate.angle;
    eachTick(plate, () => {
      this.#movePointer();
      this.#updateBlur();
    });
  }

  /** Pushes the pointer aside whenever the edge of a sector passes, and lets it swing back. */
  #movePointer(): void {
    const { plate, pointer } = this.#parts;
    const edge = Math.floor(plate.angle / SECTOR_ANGLE + 0.5);
    if (edge === this.#lastEdge) {
      if (pointer.angle) pointer.angle = pointer.angle < 0.2 ? 0 : pointer.angle * POINTER_DAMPING;
      return;
    }
    this.#lastEdge = edge;
    // At high speed the pointer only trembles.
    pointer.angle = pointer.angle > POINTER_ANGLE / 2 ? pointer.angle * POINTER_DAMPING : POINTER_ANGLE;
    GameAudio?.playEff('plate');
  }

  #updateBlur(): void {
    const { plate, blur } = this.#parts;
    const share = (Math.abs(plate.angle - this.#lastAngle) - BLUR.from) / (BLUR.full - BLUR.from);
    this.#lastAngle = plate.angle;
    const opacity = BLUR.opacity * Math.min(1, Math.max(0, share));
    if (blur.opacity !== opacity) blur.opacity = opacity;
  }

  /** Spins the wheel until the pointer shows the sector, and highlights its prize. Then calls `done`. */
  spinTo(sector: number, done: () => void): void {
    const { plate, bulbs } = this.#parts;
    const turns = TURNS.min + Math.floor(TURNS.random * random());
    const angle = MAX_OFFSET * (1 - 2 * random()) - 360 * turns - SECTOR_ANGLE * sector;
    plate.angle = ((plate.angle % 360) + 360) % 360;
    this.#lastAngle = plate.angle;
    this.#lastEdge = Math.floor(plate.angle / SECTOR_ANGLE + 0.5);
    bulbs.pattern = 'chase';
    tween(plate.light).to(0.3, { opacity: 0 }).start();
    tween(plate)
      .to(SPIN_SECONDS, { angle }, 'circInOut')
      .call(() => this.#showResult(sector, done))
      .start();
  }

  #showResult(sector: number, done: () => void): void {
    const { plate, bulbs } = this.#parts;
    bulbs.pattern = 'flash';
    GameAudio?.playEff(wheel[sector].chance > RARE_CHANCE ? 'giftOut' : 'shengxing');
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
    after(RESULT_DELAY, () => {
      bulbs.pattern = 'calm';
      // The winning sector stays highlighted until the next spin.
      light.opacity = 255;
      done();
    });
  }
}
