import type { Cell, RoadRecord } from '../core/records.ts';
import { sameCell } from '../core/roads.ts';
import { matchGround } from '../data/matches.ts';
import { Sprite } from '../engine/sprite.ts';
import { cellCentre, type GroundLook } from '../ui/field/ground.ts';
import { groundOf } from './core/cell.ts';
import { SCALE } from './core/constants.ts';

const { row, col, end, stoneList, stoneType } = matchGround;
/** All cells, row by row. */
export const matchCells: readonly Cell[] = Array.from({ length: row * col }, (_, index) => ({
  x: index % col,
  y: Math.floor(index / col),
}));

/** Returns the match ground with a player's road, for `Ground` to draw. */
export const groundLook = (road: RoadRecord): GroundLook => ({
  layout: matchGround,
  roads: road,
  scale: SCALE,
  list: matchCells.map((cell) => {
    const ground = groundOf(cell, road);
    return {
      ...cell,
      tile: ground === 'free' ? 'none' : ground,
      stoneType: stoneType[stoneList.findIndex((stone) => sameCell(stone, cell))] ?? 0,
    };
  }),
});

/** Creates the palace at the end of the road. Its position is in unscaled grid coordinates. */
export function palaceGate(): Sprite {
  const gate = new Sprite('gate');
  const { x, y } = cellCentre({ layout: matchGround }, end);
  gate.anchorY = 0.1;
  gate.place(x, y - 50);
  return gate;
}
