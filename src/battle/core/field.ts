import { NumMath } from '../../core/numMath.ts';
import type { BigNum, RoadRecord } from '../../core/records.ts';
import { roadsWithStarts, sameCell } from '../../core/roads.ts';
import { CELL } from './constants.ts';
import type { Battle, Field, MapCell, MapGround } from './model.ts';

/** Maximum width and height of a field on the screen. Larger fields are scaled down. */
export const FIELD_SIZE = 620;
/** How long a sum of stars is cached, in steps. */
const STAR_CACHE_TIME = 300;
/** Skills of the cannons whose stars are summed. */
const STAR_SKILLS = { poison: [2, 10], slow: [6, 7] } as const;

function createCell(field: Field, x: number, y: number): MapCell {
  const { row, col } = field.layout;
  return {
    x,
    y,
    px: (x + 0.5 - col / 2) * field.cellSize,
    py: (row / 2 - y - 0.5) * field.cellSize,
    tile: 'none',
    cantSet: false,
    isRoad: false,
    stoneType: 0,
    type: -1,
    lv: -1,
    id: 0,
    d: undefined,
    star: 0,
    isPao: false,
    isTalou: false,
    damage: undefined,
    baseDamage: undefined,
    interval: 0,
    critRate: 0,
    critical: 0,
    range_ge: 0,
    range: 0,
    skill: 0,
    talent: 0,
    mingzhong: 0,
    chuantou: 0,
    moving: false,
    merging: 0,
    target: undefined,
    aim: 0,
    holdTime: 0,
    gun: undefined,
  };
}

/** Creates the field of a map with its starts, end and stones, but without roads and pieces. */
export function createField(battle: Pick<Battle, 'time'>, layout: MapGround, mapIndex: number): Field {
  const { row, col } = layout;
  const scale = Math.min(1, FIELD_SIZE / (CELL * col), FIELD_SIZE / (CELL * row));
  const starSums = { poison: { stars: 0, until: -1 }, slow: { stars: 0, until: -1 } };
  const field: Field = {
    layout,
    mapIndex,
    scale,
    cellSize: CELL * scale,
    cells: Array.from({ length: col }, () => []),
    list: [],
    roads: undefined,
    roadPos: [[], [], []],
    roadLong: [0, 0, 0],
    getStarNumById(key) {
      const sum = starSums[key];
      if (battle.time >= sum.until) {
        sum.until = battle.time + STAR_CACHE_TIME;
        sum.stars = 0;
        for (const cell of field.list)
          if (STAR_SKILLS[key].some((skill) => skill === cell.skill)) sum.stars += cell.star;
      }
      return sum.stars;
    },
    getHighestDamage() {
      let highest: BigNum = { value: 0, unit: 0 };
      for (const { baseDamage } of field.list)
        if (baseDamage && NumMath.numCompare(baseDamage, highest) === 1) highest = baseDamage;
      return highest;
    },
  };
  for (let y = 0; y < row; y++) {
    for (let x = 0; x < col; x++) {
      const cell = createCell(field, x, y);
      field.cells[x].push(cell);
      field.list.push(cell);
    }
  }
  markFixedTiles(field);
  return field;
}

function markFixedTiles({ layout, cells }: Field): void {
  const mark = (at: { x: number; y: number } | undefined, tile: MapCell['tile'], stoneType = 0) => {
    const cell = at && cells[at.x]?.[at.y];
    if (!cell || cell.cantSet) return;
    cell.tile = tile;
    cell.cantSet = true;
    cell.stoneType = stoneType;
  };
  for (const start of [layout.start1, layout.start2, layout.start3]) mark(start, 'start');
  mark(layout.end, 'end');
  layout.stoneList.forEach((stone, i) => {
    mark(stone, 'stone', layout.stoneType[i]);
  });
}

/** Replaces the roads. Monsters that appear from now on follow them. */
export function setRoads(field: Field, roads: RoadRecord): void {
  field.roads = roads;
  const roadList = roadsWithStarts(field.layout, roads);
  for (const cell of field.list) {
    if (cell.cantSet) continue;
    cell.isRoad = roadList.some(({ cells }) => cells.some((other) => sameCell(other, cell)));
    cell.tile = cell.isRoad ? 'road' : 'none';
  }
  for (let i = 0; i < 3; i++) {
    const { start, cells } = roadList[i] ?? { start: undefined, cells: [] };
    const waypoints = start && cells.length > 0 ? [start, ...cells] : [];
    field.roadPos[i] = waypoints.map(({ x, y }) => ({ x: field.cells[x][y].px, y: field.cells[x][y].py }));
    field.roadLong[i] = cells.length * field.cellSize;
  }
}

/** Returns whether a road can't pass through the cell. */
export const blocksRoad = (cell: MapCell): boolean =>
  cell.tile === 'start' || cell.tile === 'stone' || cell.isPao || cell.isTalou;

/** Returns the cell at a point. Cells that can't hold a piece are ignored, unless `includeBlocked` is set. */
export function cellAt(field: Field, x: number, y: number, includeBlocked = false): MapCell | undefined {
  const half = field.cellSize / 2;
  const cell = field.list.find(({ px, py }) => Math.abs(px - x) < half && Math.abs(py - y) < half);
  return cell && (includeBlocked || !cell.cantSet) ? cell : undefined;
}
