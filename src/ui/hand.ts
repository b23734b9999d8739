import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** Position of the fingertip in the picture, as shares of its width and height from the lower left corner. */
const TIP = { x: 46 / 112, y: 120 / 128 };

/** Width and height of the area that the hand covers. */
const SIZE = 128;

/** Rotation of the tapping hand in degrees, so that it doesn't cover the middle of the button. */
const TAP_ANGLE = 35;

/** An animated hand that shows the player what to do. Its position is that of its fingertip. */
export class Hand extends Node {
  readonly #picture = new Sprite('ui/hand');

  constructor() {
    super('hand');
    this.#picture.anchorX = TIP.x;
    this.#picture.anchorY = TIP.y;
    this.add(this.#picture);
    this.active = false;
  }

  #appear({ x, y }: Point): void {
    this.hide();
    this.active = true;
    this.place(x, y);
    this.opacity = 255;
    this.#picture.scale = 1;
  }

  /** Shows a tap at a point, again and again. */
  tap(at: Point, angle = TAP_ANGLE): void {
    this.#appear(at);
    this.#picture.angle = angle;
    tween(this.#picture)
      .to(0.35, { scale: 1.12 }, 'sineInOut')
      .to(0.2, { scale: 0.94 }, 'sineIn')
      .wait(0.1)
      .repeat()
      .start();
  }

  /** The area that the tapping hand covers, in screen coordinates. */
  get area(): Point & { width: number; height: number } {
    const { x, y } = this.#picture.toWorld({ x: 0, y: -SIZE / 2 });
    return { x, y, width: SIZE, height: SIZE };
  }

  /** Shows one or more drag gestures, again and again. */
  drag(...gestures: readonly (readonly [from: Point, to: Point])[]): void {
    this.#appear(gestures[0][0]);
    this.#picture.angle = 0;
    const animation = tween<Node>(this);
    for (const [from, to] of gestures) {
      animation
        .set({ x: from.x, y: from.y, opacity: 0 })
        .to(0.2, { opacity: 255 })
        .wait(0.15)
        .to(0.8, { x: to.x, y: to.y }, 'sineInOut')
        .wait(0.2)
        .to(0.2, { opacity: 0 })
        .wait(0.1);
    }
    animation.repeat().start();
  }

  hide(): void {
    stopTweens(this);
    stopTweens(this.#picture);
    this.active = false;
  }
}
