import type { Point } from '../../engine/node.ts';
import type { Cannon } from '../core/cannon.ts';
import type { Cell } from '../core/cell.ts';
import { dropOn } from '../core/grid.ts';
import type { MatchField } from './matchField.ts';

/** What is held floats so far above the finger that one sees where it goes. */
export const FLOAT = 52;

/** The held cannon would merge with the one there, or strengthen it. */
export const growsOn = (held: Cannon, cell: Cell): boolean => ['merge', 'strengthen'].includes(dropOn(held, cell));

/**
 * What the player means, as on his own field: the cell between finger and picture, unless one of the two is over a cannon
 * that is wanted.
 */
export function aimAt(field: MatchField, { x, y }: Point, wants: (cell: Cell) => boolean): Point {
  const spots = [FLOAT / 2, FLOAT, 0].map((above) => field.spotOf({ x, y: y + above }));
  const wanted = spots.find((spot) => {
    const cell = field.side.grid.at(spot.x, spot.y);
    return cell?.cannon && wants(cell);
  });
  return wanted ?? spots[0];
}
