import type { Node, Point } from '../../engine/node.ts';
import { Pool } from '../../engine/pool.ts';
import { Sprite } from '../../engine/sprite.ts';
import { type Tween, tween } from '../../engine/tween.ts';
import type { FlightTarget } from '../../ui/flightTarget.ts';

/** Creates the animation of one flying picture. `index` is its number within the group. */
export type FlightPath = (sprite: Sprite, index: number, to: Point) => Tween<Sprite>;

/** Returns a random number for animations. It doesn't have to be reproducible. */
export const randomBetween = (from: number, to: number): number => from + (to - from) * Math.random();

const distance = (from: Point, to: Point): number => Math.hypot(to.x - from.x, to.y - from.y);

/**
 * The picture jumps up, rests for a moment and flies to its target. `peak` is its scale during the jump, `scale` the
 * one after it, and `slowness` the time of the flight per 1000 units, in seconds.
 */
const hop =
  (peak: number, scale: number, slowness: number): FlightPath =>
  (sprite, index, to) => {
    const time = (slowness * distance(sprite, to)) / 1000;
    sprite.y += randomBetween(-10, 10);
    sprite.scale = 0;
    return tween(sprite)
      .together(
        tween(sprite).to(0.2, { scale: peak }).to(0.1, { scale }),
        tween(sprite)
          .by(0.3, { x: randomBetween(-50, 50), y: 80 }, 'sineOut')
          .by(0.2, { y: -80 }, 'sineIn'),
      )
      .wait(0.2 + 0.06 * (index + 1))
      .to(time, { x: to.x, y: to.y }, 'sineIn');
  };

/** The pictures spread out, then fly to their target. */
const spread: FlightPath = (sprite, index, to) => {
  const by = { x: randomBetween(-80, 81), y: randomBetween(-54, 54) };
  const time = distance({ x: sprite.x + by.x, y: sprite.y + by.y }, to) / (3000 - 100 * index);
  return tween(sprite).by(0.2, by, 'quadOut').wait(0.15).to(time, { x: to.x, y: to.y }, 'sineIn');
};

export const PATHS = { killGold: hop(0.6, 0.5, 1), drop: hop(0.8, 1, 1.2), reward: spread } as const;

export interface Flight {
  picture: string;
  count: number;
  from: Point;
  target: FlightTarget;
  path: FlightPath;
  /** Called when the first picture arrives. */
  landed(): void;
  hidden?: boolean;
}

/** Lets pictures fly from the place where something was won to the purse or button that holds it. */
export class FlyingPictures {
  readonly #pool = new Pool(() => new Sprite(), 10);

  start(layer: Node, { picture, count, from, target, path, landed, hidden = false }: Flight): void {
    const { x, y } = from;
    for (let index = 0; index < count; index++) {
      const sprite = this.#pool.get(layer);
      sprite.picture = picture;
      sprite.place(x, y);
      sprite.scale = 1;
      sprite.opacity = hidden ? 0 : 255;
      path(sprite, index, target.place())
        .call(() => {
          this.#pool.put(sprite);
          if (index > 0) return;
          target.pulse();
          landed();
        })
        .start();
    }
  }
}
