import type { RoadRecord, Cell as Square } from '../../core/records.ts';
import { sameCell } from '../../core/roads.ts';
import { matchGround } from '../../data/matches.ts';
import type { Cannon } from './cannon.ts';
import { CELL, SCALE } from './constants.ts';
import { round } from './exact.ts';

export type Ground = 'free' | 'road' | 'start' | 'end' | 'stone';

/** What a square of the field is once a player's road lies on it. */
export function groundOf(square: Square, road: RoadRecord): Ground {
  const { start1, end, stoneList } = matchGround;
  const lies = (one: Square): boolean => sameCell(one, square);
  if (lies(start1)) return 'start';
  if (lies(end)) return 'end';
  if (stoneList.some(lies)) return 'stone';
  return road.road1.some(lies) ? 'road' : 'free';
}

/** On the field. */
export const CELL_SIZE = round(CELL * SCALE);

/** In the middle of a cell, from the middle of the field. */
export const placeOf = (index: number): number => CELL * index + CELL / 2 - 3 * CELL;

/** A square of the field. Whoever fires from it may be gone when the shot arrives. */
export class Cell {
  readonly x: number;
  readonly y: number;
  /** Before and on the field. */
  readonly gridX: number;
  readonly gridY: number;
  readonly px: number;
  readonly py: number;
  readonly ground: Ground;
  cannon: Cannon | undefined;

  constructor(x: number, y: number, ground: Ground) {
    this.x = x;
    this.y = y;
    this.gridX = placeOf(x);
    this.gridY = -placeOf(y);
    this.px = round(this.gridX * SCALE);
    this.py = round(this.gridY * SCALE);
    this.ground = ground;
  }

  /** A cannon could stand here. */
  get free(): boolean {
    return this.ground === 'free' && !this.cannon;
  }
}
