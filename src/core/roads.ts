import type { MapGround } from '../battle/core/model.ts';
import type { Cell, RoadRecord } from './records.ts';

/** Grid, starts and end: all that roads depend on besides what stands in their way. */
export type Ground = Pick<MapGround, 'row' | 'col' | 'start1' | 'start2' | 'start3' | 'end'>;

export type IsBlocked = (x: number, y: number) => boolean;

/** Neighbours in the order in which they are looked at: right, up, down, left. */
const NEIGHBOURS = [
  [1, 0],
  [0, -1],
  [0, 1],
  [-1, 0],
] as const;

interface Node extends Cell {
  cost: number;
  /** Cost so far and the least that is still to come. */
  total: number;
  from: Node | undefined;
}

export const sameCell = (a: Cell, b: Cell): boolean => a.x === b.x && a.y === b.y;
const areNeighbours = (a: Cell, b: Cell): boolean => Math.abs(a.x - b.x) + Math.abs(a.y - b.y) === 1;

/** The cells from the one after the start to the end; empty when there is no way. */
function findRoad({ row, col, end }: Ground, start: Cell, isBlocked: IsBlocked): Cell[] {
  const open: Node[] = [{ x: start.x, y: start.y, cost: 0, total: 0, from: undefined }];
  const closed = new Set<number>();
  // Of equally good nodes the newest is followed first. Saved roads and the layouts' own ones rely on that order.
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
    if (goal) return walkBack(goal);
  }
  return [];
}

function walkBack(goal: Node): Cell[] {
  const road: Cell[] = [];
  for (let node: Node | undefined = goal; node?.from; node = node.from) road.unshift({ x: node.x, y: node.y });
  return road;
}

/** The shortest road from each start, each on its own; starts must count as blocked. */
export function findRoads(ground: Ground, isBlocked: IsBlocked): RoadRecord {
  const { start1, start2, start3 } = ground;
  return {
    road1: findRoad(ground, start1, isBlocked),
    ...(start2 && { road2: findRoad(ground, start2, isBlocked) }),
    ...(start3 && { road3: findRoad(ground, start3, isBlocked) }),
  };
}

export interface Course {
  start: Cell;
  cells: readonly Cell[];
}

/** The roads of a record with their starts. */
export function coursesOf(ground: Ground, roads: RoadRecord): Course[] {
  const courses = [{ start: ground.start1, cells: roads.road1 ?? [] }];
  if (ground.start2) courses.push({ start: ground.start2, cells: roads.road2 ?? [] });
  if (ground.start3) courses.push({ start: ground.start3, cells: roads.road3 ?? [] });
  return courses;
}

/** Whether every road leads from beside its start to the end, cell by cell and past everything that blocks. */
export function roadsFit(ground: Ground, roads: RoadRecord, isBlocked: IsBlocked): boolean {
  return coursesOf(ground, roads).every(
    ({ start, cells }) =>
      cells.length > 0 &&
      sameCell(cells.at(-1)!, ground.end) &&
      cells.every((cell, i) => areNeighbours(cell, cells[i - 1] ?? start) && !isBlocked(cell.x, cell.y)),
  );
}

/** The picture of a cell's road. */
export interface RoadPicture {
  /** 0 to 11 within the road's skin. */
  picture: number;
  mirrored: boolean;
}

const LEFT = 1;
const RIGHT = 2;
const UP = 4;
const DOWN = 8;

const picture = (index: number, mirrored = false): RoadPicture => ({ picture: index, mirrored });

/** By the sides that the road joins. */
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
 * The road picture of a start, end or road cell, none for others. Every road that comes in joins the picture;
 * onward it follows the first road only.
 */
export function roadPicture(ground: Ground, roads: RoadRecord, cell: Cell): RoadPicture | undefined {
  let sides = 0;
  let drawn = false;
  for (const { start, cells } of coursesOf(ground, roads)) {
    if (sameCell(start, cell)) return PICTURES[sideToward(cell, cells[0])];
    const at = cells.findIndex((other) => sameCell(other, cell));
    if (at < 0) continue;
    sides |= sideToward(cell, cells[at - 1] ?? start);
    if (!drawn) sides |= sideToward(cell, cells[at + 1]);
    drawn = true;
  }
  return PICTURES[sides];
}
