import type { CannonKind } from '../../core/cannonKinds.ts';
import type { RoadRecord } from '../../core/records.ts';
import { CANNON, matchGround } from '../../data/matches.ts';
import { Cannon, type Growth, MAX_TIGERS } from './cannon.ts';
import { Cell, groundOf } from './cell.ts';
import { SCALE } from './constants.ts';
import { distance, round } from './deterministicMath.ts';
import type { Point, Spot } from './frame.ts';
import type { Side } from './side.ts';

const HALF_CELL = round(62 * SCALE);

/** Result of dropping a cannon on a cell. */
export type Drop = 'none' | 'move' | 'swap' | 'merge' | 'strengthen';

export function dropOn(held: Cannon, cell: Cell): Drop {
  const { cannon } = cell;
  if (cell.free) return 'move';
  if (!cannon || cannon === held) return 'none';
  if (cannon.id === held.id) {
    if (held.id === CANNON.turtle) return held.turtles === cannon.turtles ? 'merge' : 'none';
    return held.tigers === cannon.tigers ? 'none' : 'swap';
  }
  return held.id === CANNON.tiger && cannon.id !== CANNON.turtle && cannon.tigers < MAX_TIGERS ? 'strengthen' : 'swap';
}

/** The cells of a side's field with its road, and the dragging and merging of cannons. */
export class Grid {
  readonly side: Side;
  /** Indexed by column, then by row. */
  readonly columns: readonly (readonly Cell[])[];
  /** All cells, row by row from the top. */
  readonly cells: readonly Cell[];
  readonly road: RoadRecord;
  /** Waypoints of the monsters from start to end, and the length of that path. */
  readonly waypoints: readonly Point[];
  readonly roadLength: number;
  /** Cell whose cannon is touched or dragged, and the position of the finger. */
  heldCell: Cell | undefined;
  finger: Spot = [0, 0];

  constructor(side: Side, road: RoadRecord) {
    this.side = side;
    this.road = road;
    const { col, row, start1 } = matchGround;
    this.columns = Array.from({ length: col }, (_, x) =>
      Array.from({ length: row }, (_, y) => new Cell(x, y, groundOf({ x, y }, road))),
    );
    this.cells = Array.from({ length: col * row }, (_, index) => this.columns[index % col][Math.floor(index / col)]);
    this.waypoints = [start1, ...road.road1].map(({ x, y }) => ({
      x: this.columns[x][y].px,
      y: this.columns[x][y].py,
    }));
    this.roadLength = this.waypoints
      .slice(1)
      .reduce((sum, { x, y }, index) => sum + distance(x, y, this.waypoints[index].x, this.waypoints[index].y), 0);
  }

  /** Returns the cell at a position. Start, end and stone cells are ignored. */
  cellAt(x: number, y: number): Cell | undefined {
    return this.cells.find(
      ({ ground, gridX, gridY }) =>
        (ground === 'free' || ground === 'road') &&
        round(Math.abs(gridX * SCALE - x)) < HALF_CELL &&
        round(Math.abs(gridY * SCALE - y)) < HALF_CELL,
    );
  }

  placeCannon(cell: Cell, kind: CannonKind, growth?: Growth): void {
    cell.cannon = new Cannon(this.side, cell, kind, growth);
    cell.cannon.updateStats();
  }

  *cannons(): Generator<Cannon> {
    for (const { cannon } of this.cells) if (cannon) yield cannon;
  }

  /** Counts the cannons of a kind. A merged turtle counts as all the turtles in it. */
  count(id: number): number {
    let count = 0;
    for (const { cannon } of this.cells) if (cannon?.id === id) count += id === CANNON.turtle ? 2 ** cannon.turtles : 1;
    return count;
  }

  /** Updates the dragons: each one gets stronger with the number of dragons. */
  refreshDragons(): void {
    for (const { cannon } of this.cells) if (cannon?.id === CANNON.dragon) cannon.updateBaseDamage();
  }

  step(): void {
    for (const { cannon } of this.cells) cannon?.step();
  }

  /* Touch inputs from the frames */

  touch([x, y]: Spot): void {
    const cell = this.cellAt(x, y);
    if (!cell) this.#release();
    else if (cell.cannon) {
      this.#release();
      this.heldCell = cell;
    }
  }

  drag(spot: Spot): void {
    const cannon = this.heldCell?.cannon;
    if (!cannon) return;
    if (!cannon.dragged) cannon.lift();
    this.finger = spot;
  }

  drop([x, y]: Spot): void {
    const { heldCell } = this;
    const cannon = heldCell?.cannon;
    this.heldCell = undefined;
    if (!heldCell || !cannon) return;
    const { events } = this.side.match;
    if (!cannon.dragged) {
      events.cannonTapped(heldCell);
      return;
    }
    const cell = this.cellAt(x, y);
    const drop = cell ? dropOn(cannon, cell) : 'none';
    if (drop === 'none') cannon.putBack();
    else this.#applyDrop(drop, heldCell, cannon, cell!);
  }

  #applyDrop(drop: Drop, from: Cell, cannon: Cannon, cell: Cell): void {
    const { events } = this.side.match;
    const target = cell.cannon;
    if (drop === 'move' || drop === 'swap') {
      from.cannon = target && new Cannon(this.side, from, target, target);
      cell.cannon = new Cannon(this.side, cell, cannon, cannon);
      // Calculate the values only now, because dragons count each other.
      from.cannon?.updateStats();
      cell.cannon.updateStats();
      events.cannonPlaced(this.side);
    } else {
      from.cannon = undefined;
      if (drop === 'merge') target!.turtles++;
      else {
        target!.tigers++;
        target!.updateBaseDamage();
      }
      events.cannonStrengthened(cell);
    }
    this.refreshDragons();
  }

  #release(): void {
    this.heldCell?.cannon?.putBack();
    this.heldCell = undefined;
  }

  /* Queries of the computer opponent */

  /** Returns the free cells at this distance above, below or beside the road. */
  freeCellsNearRoad(away: number): Cell[] {
    const found = new Set<Cell>();
    for (const column of this.columns) {
      for (const { x, y, ground } of column) {
        if (ground !== 'road') continue;
        for (const [dx, dy] of [
          [0, away],
          [0, -away],
          [away, 0],
          [-away, 0],
        ]) {
          const cell = this.columns[x + dx]?.[y + dy];
          if (cell?.free) found.add(cell);
        }
      }
    }
    return [...found];
  }

  /** Counts the road cells that a cannon on this cell could reach. */
  countRoadInReach({ x, y }: Cell): number {
    return this.cells.filter((cell) => cell.ground === 'road' && distance(cell.x, cell.y, x, y) < 3).length;
  }
}
