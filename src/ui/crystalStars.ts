import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';

const GRADES_PER_TIER = 5;

/** Returns the tier that a crystal's grade belongs to. */
export const tierOf = (grade: number): number => Math.floor(grade / GRADES_PER_TIER);

/** One to five stars for the grade of a crystal within its tier. Each tier has its own star colour. */
export class CrystalStars extends Node {
  readonly #stars: readonly Sprite[];

  /** `size` is the size of the cell that shows the stars. */
  constructor(size: number) {
    super();
    this.#stars = Array.from({ length: GRADES_PER_TIER }, () => {
      const star = this.add(new Sprite());
      star.scale = size / 220;
      return star;
    });
    this.width = size;
  }

  show(grade: number): void {
    const stars = (grade % GRADES_PER_TIER) + 1;
    this.#stars.forEach((star, index) => {
      star.active = index < stars;
      star.picture = `ui/star-${tierOf(grade)}`;
      star.x = (index - (stars - 1) / 2) * this.width * 0.165;
    });
  }
}
