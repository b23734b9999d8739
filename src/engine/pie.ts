import type { Graphics } from 'pixi.js';
import { display } from './display.ts';
import { Sprite } from './sprite.ts';

/**
 * A picture of which only a share is visible, like a pie chart: clockwise from the bottom. Used for gauges around
 * buttons.
 */
export class Pie extends Sprite {
  #mask: Graphics | undefined;
  #share = 1;

  get share(): number {
    return this.#share;
  }
  set share(value: number) {
    const share = Math.min(1, Math.max(0, value));
    // Skip changes that are too small to see: each one needs a new mask.
    if (Math.abs(share - this.#share) < 0.002 && share > 0 && share < 1) return;
    this.#share = share;
    this.#draw();
  }

  #draw(): void {
    if (!this.view || !display) return;
    if (!this.#mask) {
      this.#mask = display.createMask();
      this.insertView(this.#mask, this.children.length);
      this.view.mask = this.#mask;
    }
    const radius = Math.max(this.width, this.height);
    const from = Math.PI / 2;
    this.#mask.clear();
    if (this.#share <= 0) this.#mask.rect(0, 0, 0.001, 0.001).fill(0xffffff);
    else if (this.#share >= 1) this.#mask.circle(0, 0, radius).fill(0xffffff);
    else {
      this.#mask
        .moveTo(0, 0)
        .arc(0, 0, radius, from, from + this.#share * Math.PI * 2)
        .lineTo(0, 0)
        .fill(0xffffff);
    }
  }
}
