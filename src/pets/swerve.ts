import type { Battle } from '../battle/core/model.ts';

/** Cells from a monster where it begins. */
const NEAR = 0.9;
/** Units a step. */
const MOST = 1.6;
/** Share of the way to a new speed in a step. */
const EASE = 0.08;

const within = (value: number, reach: number): number => Math.max(-reach, Math.min(reach, value));

/** Who flies over the field gives way smoothly: whoever walks below stays in sight. */
export class Swerve {
  #x = 0;
  #y = 0;

  step(flyer: { x: number; y: number }, { field, wave: { monstersJs } }: Battle): void {
    const near = NEAR * field.cellSize;
    let x = 0;
    let y = 0;
    for (const monster of monstersJs) {
      if (monster.die) continue;
      const dx = flyer.x - monster.x;
      const dy = flyer.y - monster.y;
      const far = Math.hypot(dx, dy);
      if (far >= near) continue;
      // Right above somebody any side will do.
      x += far > 1 ? (dx / far) * (1 - far / near) : 1;
      y += far > 1 ? (dy / far) * (1 - far / near) : 0;
    }
    const push = MOST / Math.max(0.3, Math.hypot(x, y));
    this.#x += (x * push - this.#x) * EASE;
    this.#y += (y * push - this.#y) * EASE;
    const { row, col } = field.layout;
    flyer.x = within(flyer.x + this.#x, (col / 2) * field.cellSize);
    flyer.y = within(flyer.y + this.#y, (row / 2) * field.cellSize);
  }
}
