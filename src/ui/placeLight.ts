import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { stopTweens, tween } from '../engine/tween.ts';

/** From here on a place is golden and beats. */
const GOOD = 0.8;
const GOLD = 0xffd93b;

/** A frame of light around a place that would take what the player holds: the better the place, the brighter. */
export class PlaceLight extends Sprite {
  constructor(colour = 0xffffff) {
    super('put');
    this.tint = colour;
  }

  /** From 0, a faint outline, to 1. */
  shine(worth: number): void {
    const bright = 100 + 155 * worth;
    if (worth >= GOOD) this.tint = GOLD;
    stopTweens(this);
    this.opacity = bright;
    if (worth < GOOD) return;
    tween<PlaceLight>(this)
      .to(0.4, { opacity: 0.55 * bright }, 'sineInOut')
      .to(0.4, { opacity: bright }, 'sineInOut')
      .repeat()
      .start();
  }
}

/** The best place of all, behind a piece that the held one would merge with. */
export class MergePlace extends Node {
  constructor(width: number, height: number) {
    super();
    const halo = this.add(new Sprite('fx/flash'));
    const frame = this.add(new PlaceLight(GOLD));
    halo.tint = GOLD;
    Object.assign(halo, { width: 1.25 * width, height: 1.25 * height });
    // The picture has a margin.
    Object.assign(frame, { width: 1.15 * width, height: 1.15 * height });
    frame.shine(1);
  }
}

/** A layer for the lights of free places. */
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
