import type { MapGround } from '../battle/core/model.ts';
import type { Cell, RoadRecord } from './records.ts';

/** Grid size, start cells and end cell of a battlefield. Together with the obstacles they determine the roads. */
export type Ground = Pick<MapGround, 'row' | 'col' | 'start1' | 'start2' | 'start3' | 'end'>;

export type IsBlocked = (x: number, y: number) => boolean;

/** Offsets of the neighbouring cells in search order: right, up, down, left. */
const NEIGHBOURS = [
  [1, 0],
  [0, -1],
  [0, 1],
  [-1, 0],
] as const;

interface Node extends Cell {
  cost: number;
  /** Cost so far plus the shortest possible distance to the end. */
  total: number;
  from: Node | undefined;
}

export const sameCell = (a: Cell, b: Cell): boolean => a.x === b.x && a.y === b.y;
const areNeighbours = (a: Cell, b: Cell): boolean => Math.abs(a.x - b.x) + Math.abs(a.y - b.y) === 1;

/** Finds the shortest road with A*. Returns the cells after the start, or an empty list if there is no road. */
function findRoad({ row, col, end }: Ground, start: Cell, isBlocked: IsBlocked): Cell[] {
  const open: Node[] = [{ x: start.x, y: start.y, cost: 0, total: 0, from: undefined }];
  const closed = new Set<number>();
  // The newest of equally good nodes goes first. Saved roads and the roads of the map layouts depend on this order.
  for (let here = open.pop(); here; here = open.pop()) {
    closed.add(here.y * col + here.x);
    for (const [dx, dy] of NEIGHBOURS) {
      const x = here.x + dx;
      const y = here.y + dy;
      if (x < 0 || y < 0 || x >= col || y >= row || closed.has(y * col + x) || isBlocked(x, y)) continue;
      const cost = here.cost + 1;
      const total = cost + Math.abs(x - end.x) + Math.abs(y - end.y);
      const known = open.find((node) => node.x === x && node.y === y);
      if (!known) open.push({ x, y, cost, total, from: here });
      else if (cost < known.cost) Object.assign(known, { cost, total, from: here });
    }
    open.sort((a, b) => b.total - a.total);
    const goal = open.find((node) => sameCell(node, end));
    if (goal) return pathTo(goal);
  }
  return [];
}

function pathTo(goal: Node): Cell[] {
  const road: Cell[] = [];
  for (let node: Node | undefined = goal; node?.from; node = node.from) road.unshift({ x: node.x, y: node.y });
  return road;
}

/** Finds the shortest road from each start to the end. `isBlocked` has to return true for the start cells. */
export function findRoads(ground: Ground, isBlocked: IsBlocked): RoadRecord {
  const { start1, start2, start3 } = ground;
  return {
    road1: findRoad(ground, start1, isBlocked),
    ...(start2 && { road2: findRoad(ground, start2, isBlocked) }),
    ...(start3 && { road3: findRoad(ground, start3, isBlocked) }),
  };
}

/** A road with its start cell. */
interface RoadFromStart {
  start: Cell;
  cells: readonly Cell[];
}

/** Returns the roads of a record together with their start cells. */
export function roadsWithStarts(ground: Ground, roads: RoadRecord): RoadFromStart[] {
  const result = [{ start: ground.start1, cells: roads.road1 ?? [] }];
  if (ground.start2) result.push({ start: ground.start2, cells: roads.road2 ?? [] });
  if (ground.start3) result.push({ start: ground.start3, cells: roads.road3 ?? [] });
  return result;
}

/** Returns whether every road begins beside its start, reaches the end without gaps and avoids all blocked cells. */
export function areRoadsValid(ground: Ground, roads: RoadRecord, isBlocked: IsBlocked): boolean {
  return roadsWithStarts(ground, roads).every(
    ({ start, cells }) =>
      cells.length > 0 &&
      sameCell(cells.at(-1)!, ground.end) &&
      cells.every((cell, i) => areNeighbours(cell, cells[i - 1] ?? start) && !isBlocked(cell.x, cell.y)),
  );
}

/** The road tile that is drawn on a cell. */
interface RoadPicture {
  /** Index of the tile within the road skin, from 0 to 11. */
  picture: number;
  mirrored: boolean;
}

const LEFT = 1;
const RIGHT = 2;
const UP = 4;
const DOWN = 8;

const picture = (index: number, mirrored = false): RoadPicture => ({ picture: index, mirrored });

/** Road tiles by the sides of the cell that they connect. */
const PICTURES: Record<number, RoadPicture> = {
  [RIGHT]: picture(0),
  [LEFT]: picture(5),
  [DOWN]: picture(6),
  [UP]: picture(7),
  [LEFT | RIGHT]: picture(2),
  [UP | DOWN]: picture(3),
  [LEFT | DOWN]: picture(1),
  [RIGHT | DOWN]: picture(1, true),
  [LEFT | UP]: picture(4),
  [RIGHT | UP]: picture(4, true),
  [LEFT | RIGHT | UP]: picture(10),
  [LEFT | RIGHT | DOWN]: picture(8),
  [RIGHT | UP | DOWN]: picture(9),
  [LEFT | UP | DOWN]: picture(9, true),
  [LEFT | RIGHT | UP | DOWN]: picture(11),
};

function sideToward(here: Cell, there: Cell | undefined): number {
  if (!there) return 0;
  if (there.x !== here.x) return there.x < here.x ? LEFT : RIGHT;
  if (there.y !== here.y) return there.y < here.y ? UP : DOWN;
  return 0;
}

/**
 * Returns the road tile for a start, end or road cell, and undefined for other cells. Where roads meet, the tile
 * connects every incoming road, but only the first road's way out.
 */
export function roadPicture(ground: Ground, roads: RoadRecord, cell: Cell): RoadPicture | undefined {
  let sides = 0;
  let hasWayOut = false;
  for (const { start, cells } of roadsWithStarts(ground, roads)) {
    if (sameCell(start, cell)) return PICTURES[sideToward(cell, cells[0])];
    const index = cells.findIndex((other) => sameCell(other, cell));
    if (index < 0) continue;
    sides |= sideToward(cell, cells[index - 1] ?? start);
    if (!hasWayOut) sides |= sideToward(cell, cells[index + 1]);
    hasWayOut = true;
  }
  return PICTURES[sides];
}
