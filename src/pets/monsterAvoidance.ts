import type { Battle } from '../battle/core/model.ts';

/** Distance in cells at which a monster starts to push the pet away. */
const NEAR = 0.9;
/** Maximum speed of the evasion, in units per step. */
const MAX_SPEED = 1.6;
/** Share of the difference to the new speed that is applied in each step. */
const SMOOTHING = 0.08;

/** Limits a value to the range from `-limit` to `limit`. */
const clamp = (value: number, limit: number): number => Math.max(-limit, Math.min(limit, value));

/** Smoothly moves a flying pet away from monsters below it, so that it doesn't hide them. */
export class MonsterAvoidance {
  /** Current speed. */
  #x = 0;
  #y = 0;

  step(pet: { x: number; y: number }, { field, wave: { monstersJs } }: Battle): void {
    const near = NEAR * field.cellSize;
    let x = 0;
    let y = 0;
    for (const monster of monstersJs) {
      if (monster.die) continue;
      const dx = pet.x - monster.x;
      const dy = pet.y - monster.y;
      const distance = Math.hypot(dx, dy);
      if (distance >= near) continue;
      // Exactly above a monster there is no direction away from it: move to the right.
      x += distance > 1 ? (dx / distance) * (1 - distance / near) : 1;
      y += distance > 1 ? (dy / distance) * (1 - distance / near) : 0;
    }
    const push = MAX_SPEED / Math.max(0.3, Math.hypot(x, y));
    this.#x += (x * push - this.#x) * SMOOTHING;
    this.#y += (y * push - this.#y) * SMOOTHING;
    const { row, col } = field.layout;
    pet.x = clamp(pet.x + this.#x, (col / 2) * field.cellSize);
    pet.y = clamp(pet.y + this.#y, (row / 2) * field.cellSize);
  }
}
