import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

/** Size of a spark. At the start of a line, the spark fades in over the same distance. */
const SPARK_SIZE = 34;

/** Two sparks that run along an edge from both ends, and meet in the middle when something is ready. */
export class RunningLight extends Node {
  readonly #lines: readonly Sprite[];
  readonly #sparks: readonly Sprite[];
  readonly #gap: number;
  #share = 0;

  /** `gap` is the width of the space in the middle, where the sparks stop. */
  constructor(colour: number, width: number, gap = 0) {
    super();
    this.#gap = gap;
    const sides = [-1, 1];
    this.#lines = sides.map((side) => {
      const line = this.add(new Sprite('ui/pixel'));
      line.anchorX = side < 0 ? 0 : 1;
      line.height = 3;
      line.tint = colour;
      return line;
    });
    this.#sparks = sides.map(() => {
      const spark = this.add(new Sprite('fx/flash'));
      spark.scale = SPARK_SIZE / (spark.width || 1);
      spark.tint = colour;
      return spark;
    });
    this.width = width;
  }

  /** Progress of the sparks towards the middle, from 0 to 1. */
  get share(): number {
    return this.#share;
  }
  set share(share: number) {
    this.#share = share;
    this.resized();
  }

  protected override resized(): void {
    const distance = Math.max(0, ((this.width - this.#gap) / 2) * this.#share);
    [-1, 1].forEach((side, index) => {
      const edge = (side * this.width) / 2;
      const line = this.#lines[index];
      line.x = edge;
      line.width = distance;
      const spark = this.#sparks[index];
      spark.x = edge - side * distance;
      spark.opacity = 255 * Math.min(1, distance / SPARK_SIZE);
    });
  }
}
