/*
 * Draws a white rectangle over the node's area as the PixiJS mask of its view, and redraws it when
 * size or anchor changes.
 */
import type { Graphics } from 'pixi.js';
import { display } from './display.ts';
import { Node } from './node.ts';

/** A node that clips its children to its own area. */
export class Mask extends Node {
  override readonly clips = true;
  #mask: Graphics | undefined;

  constructor(name = '', width = 0, height = 0) {
    super(name);
    this.width = width;
    this.height = height;
  }

  protected override resized(): void {
    if (!this.view || !display || !(this.width > 0 && this.height > 0)) return;
    if (!this.#mask) {
      this.#mask = display.createMask();
      this.view.addChild(this.#mask);
      this.view.mask = this.#mask;
    }
    // PixiJS's y axis points down, so this is the top edge: height 100 and `anchorY` 0.25 give
    // -75.
    this.#mask
      .clear()
      .rect(-this.anchorX * this.width, (this.anchorY - 1) * this.height, this.width, this.height)
      .fill(0xffffff);
  }
}
