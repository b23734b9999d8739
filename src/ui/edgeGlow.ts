import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Original size of the glow picture. */
const PICTURE_SIZE = 160;
/** Size of each light, and distance between two of them. */
const LIGHT_SIZE = 300;
const LIGHT_DISTANCE = 140;

/** Returns the point that is reached after `distance` units along the edges, clockwise from the upper left corner. */
function pointOnEdge(distance: number, width: number, height: number): Point {
  const [right, top] = [width / 2, height / 2];
  if (distance < width) return { x: distance - right, y: top };
  if (distance < width + height) return { x: right, y: top + width - distance };
  if (distance < 2 * width + height) return { x: right + width + height - distance, y: -top };
  return { x: -right, y: distance - 2 * width - height - top };
}

/** Coloured light along the edges of a screen or a field. The middle stays clear, so the player can go on playing. */
export class EdgeGlow extends Node {
  readonly #colours: readonly number[];

  constructor(name: string, colours: readonly number[]) {
    super(name);
    this.#colours = colours;
  }

  /** Places the lights along the edges of an area of this size. */
  fit(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    for (const light of [...this.children]) light.destroy();
    const perimeter = 2 * (width + height);
    const count = Math.ceil(perimeter / LIGHT_DISTANCE);
    for (let i = 0; i < count; i++) {
      const light = this.add(new Sprite('fx/flash'));
      const { x, y } = pointOnEdge((i * perimeter) / count, width, height);
      light.place(x, y);
      light.scale = LIGHT_SIZE / PICTURE_SIZE;
      light.tint = this.#colours[Math.floor((i * this.#colours.length) / count)];
    }
  }
}
