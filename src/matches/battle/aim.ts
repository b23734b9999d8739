import type { Point } from '../../engine/node.ts';
import type { Cannon } from '../core/cannon.ts';
import type { Cell } from '../core/cell.ts';
import { dropOn } from '../core/grid.ts';
import type { MatchField } from './matchField.ts';

/** Distance between the finger and the dragged picture above it, so that the player sees the target. */
export const PICTURE_ABOVE_FINGER = 52;

/** Returns whether the held cannon would merge with the cannon in this cell or strengthen it. */
export const improves = (held: Cannon, cell: Cell): boolean => ['merge', 'strengthen'].includes(dropOn(held, cell));

/**
 * Returns the field position that the player aims at. This is halfway between the finger and the dragged picture,
 * unless one of them is over a cannon that `isPreferred` accepts.
 */
export function aimAt(field: MatchField, { x, y }: Point, isPreferred: (cell: Cell) => boolean): Point {
  const spots = [PICTURE_ABOVE_FINGER / 2, PICTURE_ABOVE_FINGER, 0].map((above) => field.toField({ x, y: y + above }));
  const preferred = spots.find((spot) => {
    const cell = field.side.grid.cellAt(spot.x, spot.y);
    return cell?.cannon && isPreferred(cell);
  });
  return preferred ?? spots[0];
}
