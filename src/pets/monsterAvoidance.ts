import type { Battle } from '../battle/core/model.ts';

/** Distance in cells at which a monster starts to push the pet away. */
const NEAR = 0.9;
/** Maximum speed of the evasion, in units per step. */
const MAX_SPEED = 1.6;
/** Share of the difference to the new speed that is applied in each step. */
const SMOOTHING = 0.08;

const clamp = (value: number, reach: number): number => Math.max(-reach, Math.min(reach, value));

/** Smoothly moves a flying pet away from monsters below it, so that it doesn't hide them. */
export class MonsterAvoidance {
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
      // Exactly above a monster there is no direction away from it: move to the right.
      x += far > 1 ? (dx / far) * (1 - far / near) : 1;
      y += far > 1 ? (dy / far) * (1 - far / near) : 0;
    }
    const push = MAX_SPEED / Math.max(0.3, Math.hypot(x, y));
    this.#x += (x * push - this.#x) * SMOOTHING;
    this.#y += (y * push - this.#y) * SMOOTHING;
    const { row, col } = field.layout;
    flyer.x = clamp(flyer.x + this.#x, (col / 2) * field.cellSize);
    flyer.y = clamp(flyer.y + this.#y, (row / 2) * field.cellSize);
  }
}
