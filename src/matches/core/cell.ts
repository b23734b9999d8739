import type { RoadRecord, Cell as Square } from '../../core/records.ts';
import { sameCell } from '../../core/roads.ts';
import { matchGround } from '../../data/matches.ts';
import type { Cannon } from './cannon.ts';
import { CELL, SCALE } from './constants.ts';
import { round } from './deterministicMath.ts';

export type Ground = 'free' | 'road' | 'start' | 'end' | 'stone';

/** Returns the type of a cell on a field with this road. */
export function groundOf(square: Square, road: RoadRecord): Ground {
  const { start1, end, stoneList } = matchGround;
  const isHere = (one: Square): boolean => sameCell(one, square);
  if (isHere(start1)) return 'start';
  if (isHere(end)) return 'end';
  if (stoneList.some(isHere)) return 'stone';
  return road.road1.some(isHere) ? 'road' : 'free';
}

/** Width of a cell in field units. */
export const CELL_SIZE = round(CELL * SCALE);

/** Returns the centre of a column or row, relative to the centre of the field and before scaling. */
export const centreOf = (index: number): number => CELL * index + CELL / 2 - 3 * CELL;

/** A cell of the field. Shots remember their cell instead of their cannon, which may be replaced before they hit. */
export class Cell {
  readonly x: number;
  readonly y: number;
  /** Centre of the cell: before scaling (`gridX`, `gridY`) and in field units (`px`, `py`). */
  readonly gridX: number;
  readonly gridY: number;
  readonly px: number;
  readonly py: number;
  readonly ground: Ground;
  cannon: Cannon | undefined;

  constructor(x: number, y: number, ground: Ground) {
    this.x = x;
    this.y = y;
    this.gridX = centreOf(x);
    this.gridY = -centreOf(y);
    this.px = round(this.gridX * SCALE);
    this.py = round(this.gridY * SCALE);
    this.ground = ground;
  }

  /** Whether a cannon can be placed here. */
  get free(): boolean {
    return this.ground === 'free' && !this.cannon;
  }
}
