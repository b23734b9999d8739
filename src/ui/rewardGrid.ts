/*
 * Turns reward data into item cells and lays them out in a grid sized by their number.
 */
import { placeInGrid } from '../engine/grid.ts';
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
    // Seven rewards with the defaults give 5 * 116 = 580 by 2 * 126 = 252; an empty list gives 0
    // by 0.
    this.width = Math.min(columns, rewards.length) * step;
    this.height = Math.ceil(rewards.length / columns) * (step + 10);
    for (const { picture, grade, count } of rewards) this.add(new ItemCell(picture, grade, count, size));
    placeInGrid(this.children, columns, step, step + 10);
  }
}
