import { Node } from '../engine/node.ts';
import { type Grade, ItemCell } from './itemCell.ts';

export interface Reward {
  picture: string;
  grade?: Grade;
  count?: string;
}

/** Rewards in rows; the last row stands in the middle. */
export class RewardGrid extends Node {
  constructor(rewards: readonly Reward[], columns = 5, step = 116, size = 100) {
    super();
    const rows = Math.ceil(rewards.length / columns);
    this.width = Math.min(columns, rewards.length) * step;
    this.height = rows * (step + 10);
    rewards.forEach(({ picture, grade, count }, index) => {
      const row = Math.floor(index / columns);
      const inRow = Math.min(columns, rewards.length - row * columns);
      const cell = this.add(new ItemCell(picture, grade, count, size));
      cell.place(((index % columns) - (inRow - 1) / 2) * step, ((rows - 1) / 2 - row) * (step + 10));
    });
  }
}
