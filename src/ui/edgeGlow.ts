import { Node, type Point } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Original size of the glow picture. */
const PICTURE = 160;
/** Size of each light, and distance between two of them. */
const SIZE = 300;
const STEP = 140;

/** Returns the point that lies `way` units along the edges, clockwise from the upper left corner. */
function onEdge(way: number, width: number, height: number): Point {
  const [right, top] = [width / 2, height / 2];
  if (way < width) return { x: way - right, y: top };
  if (way < width + height) return { x: right, y: top + width - way };
  if (way < 2 * width + height) return { x: right + width + height - way, y: -top };
  return { x: -right, y: way - 2 * width - height - top };
}

/** Coloured light along the edges of a screen or a field. The middle stays clear, so the player can go on playing. */
export class EdgeGlow extends Node {
  readonly #colours: readonly number[];

  constructor(name: string, colours: readonly number[]) {
    super(name);
    this.#colours = colours;
  }

  fit(width: number, height: number): void {
    if (width === this.width && height === this.height) return;
    this.width = width;
    this.height = height;
    for (const light of [...this.children]) light.destroy();
    const whole = 2 * (width + height);
    const count = Math.ceil(whole / STEP);
    for (let i = 0; i < count; i++) {
      const light = this.add(new Sprite('fx/flash'));
      const { x, y } = onEdge((i * whole) / count, width, height);
      light.place(x, y);
      light.scale = SIZE / PICTURE;
      light.tint = this.#colours[Math.floor((i * this.#colours.length) / count)];
    }
  }
}
