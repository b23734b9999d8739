import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** From this `worth` on, a place is golden and pulses. */
const GOOD_PLACE = 0.8;
const GOLD = 0xffd93b;

/** A glowing frame around a place where the held piece can go. The better the place, the brighter the frame. */
class PlaceLight extends Sprite {
  constructor(colour = 0xffffff) {
    super('put');
    this.tint = colour;
  }

  /** Shows how good the place is: `worth` ranges from 0, a faint outline, to 1. */
  shine(worth: number): void {
    const brightness = 100 + 155 * worth;
    if (worth >= GOOD_PLACE) this.tint = GOLD;
    stopTweens(this);
    this.opacity = brightness;
    if (worth < GOOD_PLACE) return;
    tween<PlaceLight>(this)
      .to(0.4, { opacity: 0.55 * brightness }, 'sineInOut')
      .to(0.4, { opacity: brightness }, 'sineInOut')
      .repeat()
      .start();
  }
}

/** The light behind a piece that the held one can merge with. */
export class MergePlaceLight extends Node {
  constructor(width: number, height: number) {
    super();
    const halo = this.add(new Sprite('fx/flash'));
    const frame = this.add(new PlaceLight(GOLD));
    halo.tint = GOLD;
    Object.assign(halo, { width: 1.25 * width, height: 1.25 * height });
    // The picture of the frame has a transparent margin.
    Object.assign(frame, { width: 1.15 * width, height: 1.15 * height });
    frame.shine(1);
  }
}

/** A layer with a light on each free place. */
export class PlaceLights extends Node {
  shine({ x, y }: Point, worth: number): PlaceLight {
    const light = this.add(new PlaceLight());
    light.place(x, y);
    light.shine(worth);
    return light;
  }

  clear(): void {
    for (const light of [...this.children]) light.destroy();
  }
}
