import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** The fingertip in the picture, from its left and lower edges. */
const TIP = { x: 46 / 112, y: 120 / 128 };

const SIZE = 128;

/** While it taps it comes from the right and leaves the middle of a button free. */
const LEAN = 35;

/** A hand that shows what to do, until it is hidden. Its place is the place of its fingertip. */
export class Hand extends Node {
  readonly #picture = new Sprite('ui/hand');

  constructor() {
    super('hand');
    this.#picture.anchorX = TIP.x;
    this.#picture.anchorY = TIP.y;
    this.add(this.#picture);
    this.active = false;
  }

  #begin({ x, y }: Point): void {
    this.hide();
    this.active = true;
    this.place(x, y);
    this.opacity = 255;
    this.#picture.scale = 1;
  }

  tap(at: Point, lean = LEAN): void {
    this.#begin(at);
    this.#picture.angle = lean;
    tween(this.#picture)
      .to(0.35, { scale: 1.12 }, 'sineInOut')
      .to(0.2, { scale: 0.94 }, 'sineIn')
      .wait(0.1)
      .repeat()
      .start();
  }

  /** What it covers while it taps. */
  get area(): Point & { width: number; height: number } {
    const { x, y } = this.#picture.toWorld({ x: 0, y: -SIZE / 2 });
    return { x, y, width: SIZE, height: SIZE };
  }

  /** Several ways are shown in turn. */
  drag(...ways: readonly (readonly [from: Point, to: Point])[]): void {
    this.#begin(ways[0][0]);
    this.#picture.angle = 0;
    const course = tween<Node>(this);
    for (const [from, to] of ways) {
      course
        .set({ x: from.x, y: from.y, opacity: 0 })
        .to(0.2, { opacity: 255 })
        .wait(0.15)
        .to(0.8, { x: to.x, y: to.y }, 'sineInOut')
        .wait(0.2)
        .to(0.2, { opacity: 0 })
        .wait(0.1);
    }
    course.repeat().start();
  }

  hide(): void {
    stopTweens(this);
    stopTweens(this.#picture);
    this.active = false;
  }
}
