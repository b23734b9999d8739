import { expect, test } from 'vitest';
import { findStarCannon, putPiece, removePiece } from '../../src/battle/core/fieldPieces.ts';
import { bestMap, keepsRoadsOpen, recalculateRoads, switchToLargerMap } from '../../src/battle/core/ownField.ts';
import type { GridRecord, MapRecord } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import { type PlayOptions, piece, startPlay } from './fixture.ts';

const describePieces = (mapBox: readonly MapRecord[]) => mapBox.map(({ type, lv, x, y }) => `${type}:${lv}@${x}${y}`);
const grid = (...levels: number[]): GridRecord[] => levels.map((lv) => ({ lv }));
const levels = (list: readonly GridRecord[]) => list.map(({ lv }) => lv);

const { mapIndex: _, ...straight } = mapList[0]!.initialPath;
/** A longer road, which leaves space for all recommended cells. */
const detour = mapList[1]!.initialPath;

interface Opening extends PlayOptions {
  name: string;
  /** Expected road; by default that of the layout. */
  road?: typeof detour.road1;
  placed: string[];
}

const openings: Opening[] = [
  { name: 'a new player', placed: [] },
  {
    name: 'a saved road is kept though there is a shorter one',
    mapIndex: 1,
    mapPathData: { ...detour },
    pieces: [piece(1, 1, 1, 1)],
    road: detour.road1,
    placed: ['1:1@11'],
  },
  {
    name: 'a road saved before roads knew their map',
    pieces: [piece(1, 1, 2, 1)],
    mapPathData: straight,
    placed: ['1:1@21'],
  },
  {
    name: 'a road that was saved for another map is replaced',
    mapIndex: 1,
    mapPathData: { ...detour, mapIndex: 0 },
    pieces: [piece(1, 1, 1, 1), piece(1, 1, 2, 1), piece(2, 1, 1, 3), piece(2, 1, 2, 3)],
    road: detour.road1,
    placed: ['1:1@11', '1:1@21', '2:1@13', '2:1@23'],
  },
  {
    name: 'a road under a cannon is replaced',
    mapIndex: 2,
    pieces: [piece(1, 2, 2, 1)],
    mapPathData: { ...mapList[2]!.initialPath },
    road: [1, 2, 3, 4].map((x) => ({ x, y: 2 })),
    placed: ['1:2@21'],
  },
  {
    name: 'a cannon on a stone: all cannons move to the recommended cells',
    pieces: [piece(1, 5, 0, 1)],
    mapPathData: straight,
    placed: ['1:5@21'],
  },
  {
    name: 'cannons that block every way: they move to the recommended cells',
    pieces: [piece(1, 4, 1, 2), piece(1, 5, 0, 2)],
    mapPathData: straight,
    placed: ['1:4@21', '1:5@02'],
  },
  { name: 'a piece outside the map is kept, but not shown', pieces: [piece(1, 1, 7, 7)], placed: ['1:1@77'] },
];

test.each(openings)('opening the battlefield: $name', ({ name: __, road, placed: expected, ...options }) => {
  const { battle, records } = startPlay(options);
  const own = mapList[options.mapIndex ?? 0]!.initialPath;
  expect(battle.field.roads?.road1).toEqual(road ?? own.road1);
  expect(records.mapPathData).toEqual({ road1: road ?? own.road1, mapIndex: options.mapIndex ?? 0 });
  expect(describePieces(records.boxData.mapBox)).toEqual(expected);
  const standing = battle.field.list.filter(({ type }) => type > 0);
  expect(standing.map(({ type, lv, x, y }) => `${type}:${lv}@${x}${y}`).sort()).toEqual(
    expected.filter((text) => !text.endsWith('@77')).sort(),
  );
});

test('automatic placement uses the recommended cells of each type and returns all other pieces to the grid', () => {
  const { battle, records } = startPlay({
    mapIndex: 1,
    bestStage: 25,
    pieces: [piece(1, 3, 1, 1), piece(1, 4, 2, 1), piece(1, 5, 1, 3), piece(2, 6, 2, 3)],
    boxData: { haveBoxType1: grid(1), haveBoxType2: grid(7, 8) },
  });
  records.boxData.mapBox.push({ type: 3, lv: 2, x: 0, y: 2, d: { t: 1 } });
  bestMap(battle, records);
  expect(describePieces(records.boxData.mapBox)).toEqual(['1:3@11', '1:4@21', '2:6@13', '1:5@23']);
  expect(levels(records.boxData.haveBoxType1)).toEqual([1]);
  expect(levels(records.boxData.haveBoxType2)).toEqual([7, 8]);
  expect(records.boxData.haveBoxType3).toEqual([{ lv: 2, d: { t: 1 } }]);

  bestMap(battle, records, true);
  expect(records.boxData.mapBox).toEqual([]);
  expect(levels(records.boxData.haveBoxType1)).toEqual([5, 4, 3, 1]);
  expect(battle.field.list.every(({ type }) => type === -1)).toBe(true);
});

test.each([
  { name: 'no shadow cannons before stage 26', bestStage: 24, light: [1], shadow: [2, 3], expected: ['1:1'] },
  {
    name: 'light and shadow cannons in turn',
    bestStage: 25,
    light: [1],
    shadow: [2, 3],
    expected: ['1:1', '2:2', '2:3'],
  },
  { name: 'each god only once', bestStage: 25, light: [31, 31, 32], shadow: [], expected: ['1:31', '1:32'] },
])('automatic placement fills free cells from the grid: $name', ({ bestStage, light, shadow, expected }) => {
  const { battle, records } = startPlay({ mapIndex: 2, bestStage });
  Object.assign(records.boxData, { haveBoxType1: grid(...light), haveBoxType2: grid(...shadow) });
  bestMap(battle, records);
  expect(describePieces(records.boxData.mapBox).map((text) => text.split('@')[0])).toEqual(expected);
});

test('the first larger map keeps the placement, later ones place all cannons again', () => {
  const { battle, records } = startPlay({ pieces: [piece(1, 5, 2, 1)], bestStage: 15 });
  expect(switchToLargerMap(battle, records, 0)).toBe(false);
  expect(switchToLargerMap(battle, records, 1)).toBe(true);
  expect(describePieces(records.boxData.mapBox)).toEqual(['1:5@21']);
  expect(battle.field.layout).toBe(mapList[1]);
  switchToLargerMap(battle, records, 3);
  const { x, y } = mapList[3]!.initialBoxs[0]!;
  expect(describePieces(records.boxData.mapBox)).toEqual([`1:5@${x}${y}`]);
  expect(records.mapPathData).toEqual(mapList[3]!.initialPath);
});

test('roads move out of the way of cannons that are placed in the formation editor', () => {
  const { battle, records } = startPlay({ mapIndex: 2 });
  const cell = (x: number, y: number) => battle.field.cells[x]![y]!;
  expect(cell(2, 2).isRoad).toBe(true);
  putPiece(battle, cell(2, 2), { type: 1, lv: 1 });
  expect(recalculateRoads(battle, records)).toBe(false);
  expect(cell(2, 2).isRoad).toBe(false);
  expect(records.mapPathData?.road1).toHaveLength(6);

  putPiece(battle, cell(1, 1), { type: 1, lv: 1 });
  putPiece(battle, cell(1, 3), { type: 1, lv: 1 });
  expect(keepsRoadsOpen(battle.field, cell(1, 2))).toBe(false);
  expect(keepsRoadsOpen(battle.field, cell(1, 2), cell(1, 1))).toBe(true);
});

test('a god strengthens the other cannons only while it is on the field', () => {
  const { battle } = startPlay({ mapIndex: 2, pieces: [piece(1, 1, 2, 2), piece(1, 34, 4, 1, 7)] });
  const cannon = battle.field.cells[2]![2]!;
  expect([cannon.damage, battle.gods.lightTalent]).toEqual([{ value: 1300, unit: 0 }, 3]);
  removePiece(battle, findStarCannon(battle.field, 401)!);
  expect([cannon.damage, battle.gods.lightTalent]).toEqual([{ value: 13, unit: 0 }, 1]);
});
